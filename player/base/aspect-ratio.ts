import type { BitReader } from "./bits.ts";
import type { PlaneSize } from "./pixel-format.ts";

export interface AspectRatio {
  width: number;
  height: number;
}

const EXTENDED_SAR = 255;

/** Rec. ITU-T H.264 Table E-1, which is also that of H.265, by aspect_ratio_idc. */
const sampleAspectRatios: readonly (readonly [width: number, height: number] | undefined)[] = [
  undefined,
  [1, 1],
  [12, 11],
  [10, 11],
  [16, 11],
  [40, 33],
  [24, 11],
  [20, 11],
  [32, 11],
  [80, 33],
  [18, 11],
  [15, 11],
  [64, 33],
  [160, 99],
  [4, 3],
  [3, 2],
  [2, 1],
];

/**
 * Reads aspect_ratio_idc and what belongs to it. Answers nothing for a ratio that is not
 * specified, and for one with a zero member: the caller keeps 1:1.
 */
export function readSampleAspectRatio(reader: BitReader): AspectRatio | undefined {
  const idc = reader.readBits(8);
  if (idc === EXTENDED_SAR) {
    const width = reader.readBits(16);
    const height = reader.readBits(16);
    return width > 0 && height > 0 ? { width, height } : undefined;
  }
  const ratio = sampleAspectRatios[idc];
  return ratio && { width: ratio[0], height: ratio[1] };
}

/** The size of a picture with square pixels: one side grows, none shrinks. */
export function displaySizeBySar(width: number, height: number, sar?: AspectRatio): PlaneSize {
  if (!sar || sar.width === sar.height) return { width, height };
  return sar.width > sar.height
    ? { width: Math.round((width * sar.width) / sar.height), height }
    : { width, height: Math.round((height * sar.height) / sar.width) };
}

/** Whether a turned picture has changed width and height with each other. */
export function isSideways(rotation: number): boolean {
  return Math.abs(rotation % 180) === 90;
}
