import type { TimeRangeModel } from "#draft";
import { EPSILON } from "../vocabulary/tolerances.ts";
import { logger } from "./log.ts";
import { isNumberEqual } from "./numbers.ts";

/** One span of a medium as a user of the media pool plays it. */
export interface MediaPlaySegment {
  /** Timeline seconds where the span begins. */
  start: number;
  /** Source seconds played at `start`. */
  clippedStart: number;
  /** Timeline seconds. */
  duration: number;
  /** 0 to 1. */
  volume: number;
  /** Source seconds per timeline second. */
  speed: number;
}

export function isMediaPlaySegmentEqual(a: MediaPlaySegment, b: MediaPlaySegment): boolean {
  return (
    isNumberEqual(a.start, b.start) &&
    isNumberEqual(a.clippedStart, b.clippedStart) &&
    isNumberEqual(a.duration, b.duration) &&
    isNumberEqual(a.volume, b.volume) &&
    isNumberEqual(a.speed, b.speed)
  );
}

export function isPtsInRangeLeftInclusiveRightExclusive(
  time: number,
  lower: number,
  upper: number,
): boolean {
  return lower <= time && time < upper;
}

/** Ranges that touch overlap; ranges that are empty or lack an end overlap nothing. */
export function isTimeRangeOverlap(a: TimeRangeModel, b: TimeRangeModel): boolean {
  const { startTime: aStart, endTime: aEnd } = a;
  const { startTime: bStart, endTime: bEnd } = b;
  const ranges = () => `a: ${JSON.stringify(a)} b: ${JSON.stringify(b)}`;
  if (aStart === undefined || aEnd === undefined || bStart === undefined || bEnd === undefined) {
    logger.w("[isOverlap]", `undefined properties ${ranges()}`);
    return false;
  }
  if (aEnd < aStart + EPSILON || bEnd < bStart + EPSILON) {
    logger.w("[isOverlap]", `invalid time range ${ranges()}`);
    return false;
  }
  return !(aStart > bEnd + EPSILON || aEnd < bStart - EPSILON);
}
