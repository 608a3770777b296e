import type { ClipInterval } from "../options/long-to-short-config.ts";

/** In milliseconds. */
export const SHORTEST_INTERVAL = 5000;

/** Where the interval ends up when one of its ends is moved: no nearer to the other than allowed. */
export function moveInterval(
  [lastBegin]: ClipInterval,
  [begin, end]: ClipInterval,
  duration: number,
  shortest = SHORTEST_INTERVAL,
): ClipInterval {
  if (end - begin >= shortest) return [begin, end];
  const isEndMoved = begin === lastBegin;
  if (isEndMoved) return end < shortest ? [0, shortest] : [end - shortest, end];
  return begin + shortest > duration ? [duration - shortest, duration] : [begin, begin + shortest];
}
