/**
 * Elements that wait for their time at once, whatever their sources. A new one reads the header of its film,
 * which disturbs what plays: 8 MB for three hours.
 */
const MOST_WAITING = 3;
/** What is due so soon gets one in any case. */
const DUE_SECONDS = 0.5;

/** Whether the span that is due next may take an element, or waits until one before it has begun. */
export function mayTakeElement(waiting: number, secondsToStart: number): boolean {
  return waiting < MOST_WAITING || secondsToStart < DUE_SECONDS;
}
