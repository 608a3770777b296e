import { PixelFormat } from "#player/base";
import type { YuvFrame, YuvPlane } from "#player/pipeline";

/** Samples of 8 bits in the limited range of BT.601: red, green above blue, white. */
const quadrants = [
  [
    [81, 90, 240],
    [145, 54, 34],
  ],
  [
    [41, 240, 110],
    [235, 128, 128],
  ],
];

/** A picture of four colours in 4:2:0: red, green, and beneath them blue, white. */
export function createQuadrants(width: number, height: number, bits = 8, pts = 0): YuvFrame {
  const chromaWidth = Math.ceil(width / 2);
  const chromaHeight = Math.ceil(height / 2);
  const plane = (component: number, columns: number, rows: number): YuvPlane => {
    const samples = Array.from({ length: columns * rows }, (_, index) => {
      const row = Math.floor(index / columns) * 2 < rows ? 0 : 1;
      const column = (index % columns) * 2 < columns ? 0 : 1;
      return quadrants[row][column][component];
    });
    if (bits === 8) return { bytes: Uint8Array.from(samples), stride: columns, bits };
    const deep = Uint16Array.from(samples, (sample) => sample << (bits - 8));
    return { bytes: new Uint8Array(deep.buffer), stride: columns * 2, bits };
  };
  return {
    format: {
      width,
      height,
      chroma: PixelFormat.AV_PIX_FMT_YUV420P,
      chromaWidth,
      chromaHeight,
      cropLeft: 0,
      cropTop: 0,
      cropWidth: width,
      cropHeight: height,
      displayWidth: 0,
      displayHeight: 0,
      pts,
    },
    y: plane(0, width, height),
    u: plane(1, chromaWidth, chromaHeight),
    v: plane(2, chromaWidth, chromaHeight),
  };
}
