/** A new element reads the header of its film, which disturbs what plays: 8 MB for three hours. */
const MOST_ELEMENTS = 4;
/** What is due so soon gets one in any case. */
const DUE_SECONDS = 0.5;

/** Whether a span may take one more element of its source, or waits for that of an earlier span. */
export function mayTakeElement(heldOfSource: number, secondsToStart: number): boolean {
  return heldOfSource < MOST_ELEMENTS || secondsToStart < DUE_SECONDS;
}
