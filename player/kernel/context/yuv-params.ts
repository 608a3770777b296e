import { PixelFormat, planeSizes } from "#player/base";
import type { YuvFormat } from "#player/pipeline";

/** How the pictures lie in a file of raw ones. */
export interface YuvParams extends YuvFormat {
  fps: number;
  /** Bits of a sample. */
  bpp: number;
  /** Bytes of a picture. */
  dataSize: number;
}

const formats: Record<string, PixelFormat> = {
  420: PixelFormat.AV_PIX_FMT_YUV420P,
  422: PixelFormat.AV_PIX_FMT_YUV422P,
  444: PixelFormat.AV_PIX_FMT_YUV444P,
  mono: PixelFormat.AV_PIX_FMT_MONO,
};

/**
 * Such files say nothing about themselves, but for their names: "_1920x1080_30_10_422" is the size,
 * the frame rate, the bits of a sample and the chroma format. What is missing at the end is usual.
 */
export function parseYuvParams(name: string): YuvParams | undefined {
  const found = /_(\d+)x(\d+)(?:_(\d+))?(?:_(\d+))?(?:_(420|422|444|mono))?/.exec(name);
  if (!found) return undefined;
  const [, width, height, fps = 25, bits = 8, format = "420"] = found;
  const size = { width: Number(width), height: Number(height) };
  const chroma = formats[format] ?? PixelFormat.AV_PIX_FMT_YUV420P;
  const [, half = { width: 0, height: 0 }] = planeSizes(size.width, size.height, chroma);
  // The last column of an odd picture has its own colours.
  const chromaWidth = Math.ceil(half.width);
  const chromaHeight = Math.ceil(half.height);
  const bpp = Number(bits);
  const samples = size.width * size.height + 2 * chromaWidth * chromaHeight;
  return {
    ...size,
    chroma,
    chromaWidth,
    chromaHeight,
    cropLeft: 0,
    cropTop: 0,
    cropWidth: size.width,
    cropHeight: size.height,
    displayWidth: size.width,
    displayHeight: size.height,
    pts: 0,
    fps: Number(fps),
    bpp,
    dataSize: samples * (bpp > 8 ? 2 : 1),
  };
}
