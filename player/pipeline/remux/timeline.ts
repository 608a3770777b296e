import { EngineConstants } from "#player/base";
import type { TrackTimes } from "../contracts.ts";

const { MPEG_TIMESCALE } = EngineConstants;
/** MPEG-TS time stamps have 33 bits. */
const MPEG_CLOCK_RANGE = 2 ** 33;

/**
 * How source times become output times, and how far the output has come. In seconds; all but the
 * first two on the output timeline.
 */
export interface Timeline {
  /** The source time at which the output timeline begins. */
  initPTS?: number;
  initDTS?: number;
  /** Where the next contiguous segments start. */
  nextVideoDTS?: number;
  nextAudioPTS?: number;
  /** Of the last samples put out. */
  readonly lastPTS: TrackTimes;
}

/**
 * Seconds in units of a track. Times go back and forth between the two; rounding to 1/1024 of a
 * unit takes away what that leaves behind, so that segments meet exactly.
 */
export function toUnits(seconds: number, timescale: number): number {
  return settle(seconds * timescale);
}

function settle(time: number): number {
  return Math.round(time * 1024) / 1024;
}

/**
 * A source time on the output timeline, in the same units. The MPEG clock runs over every 26.5
 * hours: the answer is the time that lies next to the reference.
 */
export function toOutputTime(
  time: number,
  initPTS: number,
  timescale: number,
  reference: number,
): number {
  const rebased = time - initPTS * timescale;
  const range = (MPEG_CLOCK_RANGE * timescale) / MPEG_TIMESCALE;
  return settle(rebased + Math.round((reference - rebased) / range) * range);
}
