import type { Logger } from "#logging";
import { failureMessage } from "#player/base";

export const TAG = "raw-demuxer";

/** What the header of a slice says about its picture. */
export interface Slice {
  /** Later slices of a picture join the one that starts it. */
  startsPicture: boolean;
  /** All pictures before it are shown before it; from here on, pictures are counted anew. */
  startsGroup: boolean;
  key: boolean;
  /** Picture order count. */
  poc: number;
  /** The same from the first picture of the group, which others may be shown before. */
  orderCount: number;
  /** Pictures that may be decoded before one that is shown earlier. */
  maxReordering: number;
}

/**
 * The high part of a picture order count of which the slice gives the low one, below `range`: that
 * which puts it next to the picture before. Rec. ITU-T H.264, 8.2.1.1, and H.265, 8.3.1.
 */
export function findPocMsb(
  lsb: number,
  range: number,
  previous: { msb: number; lsb: number },
): number {
  const distance = lsb - previous.lsb;
  if (distance <= -range / 2) return previous.msb + range;
  if (distance > range / 2) return previous.msb - range;
  return previous.msb;
}

/** Damage may hold codes that fit no number; such a slice is left out. */
export function unlessDamaged<Result>(
  logger: Logger,
  read: () => Result | undefined,
): Result | undefined {
  try {
    return read();
  } catch (failure) {
    if (!(failure instanceof RangeError)) throw failure;
    logger.w(TAG, `damaged slice header: ${failureMessage(failure)}`);
    return undefined;
  }
}
