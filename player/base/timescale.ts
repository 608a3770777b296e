import { EngineConstants } from "./constants.ts";

const { MPEG_TIMESCALE, MS_PER_SECOND, UINT32_RANGE } = EngineConstants;

export function toTimescale(
  value: number,
  targetScale: number,
  sourceScale = 1,
  round = false,
): number {
  const converted = (value * targetScale) / sourceScale;
  return round ? Math.round(converted) : converted;
}

export function msToTimescale(value: number, scale: number, round = false): number {
  return toTimescale(value, scale, MS_PER_SECOND, round);
}

export function timescaleToMs(value: number, scale: number, round = false): number {
  return toTimescale(value, MS_PER_SECOND, scale, round);
}

export function mpegTicksToMs(value: number, round = false): number {
  return timescaleToMs(value, MPEG_TIMESCALE, round);
}

export function toMpegTicks(value: number, sourceScale = 1): number {
  return toTimescale(value, MPEG_TIMESCALE, sourceScale);
}

/** Whether the 33 bits of an MPEG time stamp ran over between the two. */
export function isPtsWrap(previous: number, current: number): boolean {
  return previous > UINT32_RANGE && current < 60 * MPEG_TIMESCALE;
}
