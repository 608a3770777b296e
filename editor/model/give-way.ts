/** Milliseconds of work after which the page gets its turn: of a frame's sixteen it needs most itself. */
const LONGEST_TURN = 5;
let turnEnd = 0;

/**
 * Awaited between the pieces of long work, so that the page goes on drawing and listening. A timer would do
 * the same, but rests for a second in a hidden page.
 */
export async function giveWay(): Promise<void> {
  if (performance.now() < turnEnd) return;
  await new Promise((resolve) => {
    const { port1, port2 } = new MessageChannel();
    port1.onmessage = resolve;
    port2.postMessage(undefined);
    port2.close();
  });
  turnEnd = performance.now() + LONGEST_TURN;
}
