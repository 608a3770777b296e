import type { ColorMatrix } from "../contracts.ts";

/** Luma values that are computed without a pause. */
const PASS = 64;

/**
 * Fills in the colours of all samples of 8 bits: that of Y, U and V lies in row Y / 16 · 256 + V and
 * column Y mod 16 · 256 + U. `readMap` is asked again after every pause.
 */
export async function buildMap8bit(
  matrix: ColorMatrix,
  readMap: () => Uint8Array<ArrayBuffer> | undefined,
): Promise<boolean> {
  for (let first = 0; first < 256; first += PASS) {
    if (first > 0) await new Promise((resolve) => setTimeout(resolve, 0));
    const map = readMap();
    if (!map) return false;
    const pixels = new Uint32Array(map.buffer, map.byteOffset, map.length / 4);
    for (let luma = first; luma < first + PASS; luma++) fillLuma(pixels, luma, matrix);
  }
  return true;
}

function fillLuma(pixels: Uint32Array, luma: number, matrix: ColorMatrix): void {
  const [offset, , , ry, ru, rv, gy, gu, gv, by, bu, bv] = matrix;
  const y = luma - (offset === 0 ? 0 : 16);
  for (let v = -128; v < 128; v++) {
    const red = ry * y + rv * v;
    const green = gy * y + gv * v;
    const blue = by * y + bv * v;
    let position = ((luma >> 4) * 256 + v + 128) * 4096 + (luma & 15) * 256;
    for (let u = -128; u < 128; u++) {
      const g = toByte(green + gu * u) << 8;
      const b = toByte(blue + bu * u) << 16;
      // Red comes first in memory, and numbers are little-endian.
      pixels[position++] = 0xff000000 | b | g | toByte(red + ru * u);
    }
  }
}

function toByte(value: number): number {
  if (value <= 0) return 0;
  return value >= 255 ? 255 : value | 0;
}
