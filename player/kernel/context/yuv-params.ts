import type { YuvFormat } from "#player/pipeline";

/** How the pictures lie in a file of raw ones. */
export interface YuvParams extends YuvFormat {
  fps: number;
  /** Bits of a sample. */
  bpp: number;
  /** Bytes of a picture. */
  dataSize: number;
}
