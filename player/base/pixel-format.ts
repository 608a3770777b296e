export enum PixelFormat {
  AV_PIX_FMT_MONO = 0,
  AV_PIX_FMT_YUV420P = 1,
  AV_PIX_FMT_YUV422P = 2,
  AV_PIX_FMT_YUV444P = 3,
}

export interface PlaneSize {
  width: number;
  height: number;
}

/** The sizes of a picture's planes, luma first. Halves of odd sizes are not rounded. */
export function planeSizes(width: number, height: number, pixelFormat: PixelFormat): PlaneSize[] {
  const luma = { width, height };
  if (pixelFormat === PixelFormat.AV_PIX_FMT_MONO) return [luma];
  const chroma = {
    width: pixelFormat === PixelFormat.AV_PIX_FMT_YUV444P ? width : width / 2,
    height: pixelFormat === PixelFormat.AV_PIX_FMT_YUV420P ? height / 2 : height,
  };
  return [luma, chroma, { ...chroma }];
}
