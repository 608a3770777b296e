import type { ClipInterval } from "../material/clip-interval.ts";

/** In seconds. */
export interface ClipLength {
  min: number;
  max: number;
}

const CLIP_LENGTH_RANGES: readonly ClipLength[] = [
  { min: 10, max: 20 },
  { min: 20, max: 30 },
  { min: 30, max: 45 },
  { min: 45, max: 60 },
  { min: 60, max: 90 },
  { min: 90, max: 120 },
  { min: 120, max: 150 },
];

/** The lengths that more than one clip of the interval may have. */
export function clipLengthsFor(interval: ClipInterval | undefined): readonly ClipLength[] {
  if (!interval) return [];
  const seconds = (interval[1] - interval[0]) / 1000;
  return CLIP_LENGTH_RANGES.filter(({ max }) => 2 * max < seconds);
}

export function suggestClipLength(interval: ClipInterval | undefined): ClipLength | undefined {
  const lengths = clipLengthsFor(interval);
  return lengths[Math.floor(lengths.length / 2)];
}
