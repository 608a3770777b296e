import type { AspectRatio, PlaneSize } from "#player/base";

/** The size of a picture with square pixels: one side grows, none shrinks. */
export function displaySizeBySar(width: number, height: number, sar?: AspectRatio): PlaneSize {
  if (!sar || sar.width === sar.height) return { width, height };
  return sar.width > sar.height
    ? { width: Math.round((width * sar.width) / sar.height), height }
    : { width, height: Math.round((height * sar.height) / sar.width) };
}

/** Whether width and height change places. */
export function isSideways(rotation = 0): boolean {
  return Math.abs(rotation % 180) === 90;
}
