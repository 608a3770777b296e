/** Begin and end in milliseconds of the film. */
export type ClipInterval = readonly [begin: number, end: number];

/** In milliseconds. */
export const MIN_INTERVAL = 5000;

/** Where the interval ends up when one of its ends is moved: no nearer to the other than allowed. */
export function moveInterval(
  [lastBegin]: ClipInterval,
  [begin, end]: ClipInterval,
  duration: number,
  minInterval = MIN_INTERVAL,
): ClipInterval {
  if (end - begin >= minInterval) return [begin, end];
  const isEndMoved = begin === lastBegin;
  if (isEndMoved) {
    const nearestBegin = Math.max(0, end - minInterval);
    return [nearestBegin, Math.max(end, minInterval)];
  }
  const nearestEnd = Math.min(duration, begin + minInterval);
  return [nearestEnd - minInterval, nearestEnd];
}
