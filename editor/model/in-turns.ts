/** Milliseconds of work after which the page gets its turn: of a frame's sixteen it needs most itself. */
const LONGEST_TURN = 5;

/** Works that have given way to the page; each is called to go on. */
const waiting = new Set<() => void>();
let isWindowClosing = false;

/**
 * Begins long work, and gives the function that is awaited between its pieces, so that the page goes on
 * drawing and listening. A timer would do the same, but rests for a second in a hidden page.
 */
export function inTurns(): () => Promise<void> {
  let turnEnd = performance.now() + LONGEST_TURN;
  return async () => {
    if (isWindowClosing || performance.now() < turnEnd) return;
    await new Promise<void>((resolve) => {
      const { port1, port2 } = new MessageChannel();
      const goOn = () => {
        waiting.delete(goOn);
        resolve();
      };
      waiting.add(goOn);
      port1.onmessage = goOn;
      port2.postMessage(undefined);
      port2.close();
    });
    turnEnd = performance.now() + LONGEST_TURN;
  };
}

/**
 * Told when the window may close. While the user is asked whether it does, the page has no turn: all work is
 * done before.
 */
export function finishTurns(): void {
  isWindowClosing = true;
  for (const goOn of waiting) goOn();
  // When the user has chosen to stay.
  setTimeout(() => {
    isWindowClosing = false;
  });
}
