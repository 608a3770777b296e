import type { SpriteSheet } from "../../model/track-model.ts";

/** One of the small pictures side by side along a film. */
export interface Thumbnail {
  /** Its place in the row. */
  slot: number;
  /** Address of the sheet, and the picture's place in it. */
  url: string;
  column: number;
}

/** Pixels in which a film of some seconds is shown. */
export interface Stretch {
  duration: number;
  /** Pixels for each second. */
  scale: number;
  /** Of the pictures, in pixels. */
  height: number;
}

export function thumbnailWidth({ unitWidth, unitHeight }: SpriteSheet, height: number): number {
  return (unitWidth / unitHeight) * height;
}

/** The pictures between two places of a film, which are pixels from its beginning. */
export function thumbnailsBetween(
  sheets: readonly SpriteSheet[],
  { duration, scale, height }: Stretch,
  from: number,
  to: number,
): Thumbnail[] {
  const [sheet] = sheets;
  const width = sheet ? thumbnailWidth(sheet, height) : 0;
  if (!(width > 0 && to > from)) return [];
  const length = duration * scale;
  const pictures = sheets.length * sheet.column;
  const first = Math.max(Math.floor(from / width), 0);
  const last = Math.min(Math.ceil(to / width), Math.ceil(length / width));
  return Array.from({ length: Math.max(last - first, 0) }, (_, index) => {
    const slot = first + index;
    const middle = (slot + 0.5) * width;
    const picture = Math.min(Math.floor((middle / length) * pictures), pictures - 1);
    const { url } = sheets[Math.floor(picture / sheet.column)];
    return { slot, url, column: picture % sheet.column };
  });
}
