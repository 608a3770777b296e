/** Milliseconds of work after which the page gets its turn: of a frame's sixteen it needs most itself. */
const LONGEST_TURN = 5;

/**
 * Begins long work, and gives the function that is awaited between its pieces, so that the page goes on
 * drawing and listening. Short work is done at once, also while the window closes. A timer would do the same,
 * but rests for a second in a hidden page.
 */
export function inTurns(): () => Promise<void> {
  let turnEnd = performance.now() + LONGEST_TURN;
  return async () => {
    if (performance.now() < turnEnd) return;
    await new Promise((resolve) => {
      const { port1, port2 } = new MessageChannel();
      port1.onmessage = resolve;
      port2.postMessage(undefined);
      port2.close();
    });
    turnEnd = performance.now() + LONGEST_TURN;
  };
}
