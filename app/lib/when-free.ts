import { isUserBusy } from "./is-user-busy.ts";

/** Milliseconds between two looks at what the user does. */
const GLANCE = 100;

/**
 * For what opens by itself: calls `open` once the user has been free for so many milliseconds on end. Answers
 * what calls it off.
 */
export function whenFree(
  milliseconds: number,
  open: () => void,
  isBusy: () => boolean = isUserBusy,
): () => void {
  let freeSince = performance.now();
  const timer = setInterval(() => {
    const now = performance.now();
    if (isBusy()) freeSince = now;
    else if (now - freeSince >= milliseconds) {
      clearInterval(timer);
      open();
    }
  }, GLANCE);
  return () => clearInterval(timer);
}
