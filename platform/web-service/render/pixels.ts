import type { Size } from "#draft";

export interface Pixels extends Size {
  /** Red, green, blue and opacity of each pixel, a byte each. */
  data: Uint8ClampedArray;
}

/** A decoded picture. It may be reduced: its own size is the one it has in its file. */
export interface DecodedPicture extends Size {
  pixels: Pixels;
}
