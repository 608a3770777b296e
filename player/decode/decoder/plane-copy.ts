/*
 * Detaches a picture from the memory it was read from, so that its planes can outlive that memory
 * or have their buffers transferred. `copyPlanes` runs each plane through `copyPlane` with its own
 * size.
 */
import type { YuvFrame, YuvPlane } from "#player/pipeline";

/** The same picture with planes that own their buffers and have no gaps between their rows. */
export function copyPlanes(frame: YuvFrame): YuvFrame {
  const { width, height, chromaWidth, chromaHeight } = frame.format;
  return {
    ...frame,
    y: copyPlane(frame.y, width, height),
    u: copyPlane(frame.u, chromaWidth, chromaHeight),
    v: copyPlane(frame.v, chromaWidth, chromaHeight),
  };
}

function copyPlane({ bytes, stride, bits }: YuvPlane, width: number, rows: number): YuvPlane {
  const rowBytes = width * (bits > 8 ? 2 : 1);
  // Without gaps one copy of the whole array is enough. Otherwise each row is cut to its samples:
  // 320 samples of 10 bits take 640 bytes, whatever the stride.
  if (stride <= rowBytes) return { bytes: new Uint8Array(bytes), stride, bits };
  const packed = new Uint8Array(rowBytes * rows);
  for (let row = 0; row < rows; row++) {
    const start = row * stride;
    packed.set(bytes.subarray(start, start + rowBytes), row * rowBytes);
  }
  return { bytes: packed, stride: rowBytes, bits };
}
