/** Starts a stopwatch; the answer stops it, notes the time and gives it in milliseconds. */
export function startTimer(label: string): () => number {
  const start = performance.now();
  return () => {
    const time = performance.now() - start;
    console.debug(`[fence] [${label}] took ${time.toFixed(2)}ms`);
    return time;
  };
}
