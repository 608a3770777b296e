import { errorToString, logger } from "../util/log.ts";
import { clamp, isNumberEqual } from "../util/numbers.ts";
import { isPtsInRangeLeftInclusiveRightExclusive, type MediaPlaySegment } from "../util/ranges.ts";
import { AV_OUT_OF_SYNC_TOLERANCE_SECONDS } from "../vocabulary/tolerances.ts";

/** Browsers refuse to play slower or faster. */
const SLOWEST_RATE = 1 / 16;
const FASTEST_RATE = 16;

/** The source seconds that a span shows at a timeline time. */
export function sourceTime({ start, clippedStart, speed }: MediaPlaySegment, time: number): number {
  return clippedStart + (time - start) * speed;
}

/**
 * Brings an element to a source time, within its length; one that is still without data will start
 * there. Every seek costs a decode from the last key frame, so a right time isn't written again.
 */
export function setElementTime(media: HTMLMediaElement, seconds: number): void {
  const time = Math.max(0, Math.min(seconds, media.duration || seconds));
  if (!isNumberEqual(media.currentTime, time)) media.currentTime = time;
}

/** Sets the source seconds that an element plays each second. */
export function setElementSpeed(media: HTMLMediaElement, speed: number): void {
  const rate = clamp(speed, SLOWEST_RATE, FASTEST_RATE);
  if (isNumberEqual(media.playbackRate, rate)) return;
  media.playbackRate = rate;
  // An element goes back to its default rate when it gets its source, which may be later.
  media.defaultPlaybackRate = rate;
}

/** Brings an element to where a span has it at a timeline time, at the speed of the span. */
export function placeElement(
  media: HTMLMediaElement,
  segment: MediaPlaySegment,
  time: number,
): void {
  setElementSpeed(media, segment.speed);
  setElementTime(media, sourceTime(segment, time));
}

/**
 * Starts the element of an asset. One at its end stays there: the browser would begin again from the
 * start. One that can't be played stays silent: its failure has been logged.
 */
export function playElement(media: HTMLMediaElement, refId: string): void {
  if (media.currentTime >= media.duration || media.error) return;
  media.play().catch((error) => logger.w("[playElement]", refId, errorToString(error)));
}

/** Whether an element is so far from its expected time that it must be repositioned. */
export function isOutOfSync(media: HTMLMediaElement, expected: number): boolean {
  return !isPtsInRangeLeftInclusiveRightExclusive(
    media.currentTime,
    expected - AV_OUT_OF_SYNC_TOLERANCE_SECONDS,
    expected + AV_OUT_OF_SYNC_TOLERANCE_SECONDS,
  );
}
