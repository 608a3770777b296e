/** Elements that wait for their time at once, whatever their sources. */
const MOST_WAITING = 3;
/** What is due so soon gets one in any case. */
const DUE_SECONDS = 0.5;

/**
 * Whether the span that is due next may take an element, or waits until one before it has begun.
 * @param isReading whether an element still reads the header of its film. That of three hours has 8 MB, and
 *   seven that are read at once all come as late as the last.
 */
export function mayTakeElement(
  waiting: number,
  isReading: boolean,
  secondsToStart: number,
): boolean {
  return secondsToStart < DUE_SECONDS || (waiting < MOST_WAITING && !isReading);
}
