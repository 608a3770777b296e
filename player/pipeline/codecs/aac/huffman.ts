import type { BitReader } from "#player/base";
import { type Codebook, scaleFactorCodebook, spectrumCodebooks } from "./codebooks.ts";

const ESCAPE_CODEBOOK = 11;
const ESCAPE_VALUE = 16;

/** How the index of a codeword in the table spells its values: digits to a base, less an offset. */
const digits: readonly { base: number; offset: number }[] = [
  { base: 3, offset: 1 },
  { base: 3, offset: 1 },
  { base: 3, offset: 0 },
  { base: 3, offset: 0 },
  { base: 9, offset: 4 },
  { base: 9, offset: 4 },
  { base: 8, offset: 0 },
  { base: 8, offset: 0 },
  { base: 13, offset: 0 },
  { base: 13, offset: 0 },
  { base: 17, offset: 0 },
];

/** Spectral lines that one codeword stands for. */
export function linesPerCodeword(codebook: number): 2 | 4 {
  return codebook <= 4 ? 4 : 2;
}

/** Answers the table index of the next codeword. */
function readSymbol(reader: BitReader, { counts, symbols }: Codebook): number {
  let code = 0;
  let first = 0;
  let index = 0;
  for (const count of counts) {
    code = (code << 1) | reader.readBits(1);
    if (code - first < count) return symbols[index + code - first];
    index += count;
    first = (first + count) << 1;
  }
  throw new Error("invalid codeword");
}

/** Codewords of ISO/IEC 14496-3, 4.6.3. */
export const AacHuffman = {
  decodeScaleFactor(reader: BitReader): number {
    return readSymbol(reader, scaleFactorCodebook);
  },

  /** Reads one codeword of codebook 1 to 11, with its signs and escapes, into two or four values. */
  decodeSpectralData(reader: BitReader, codebook: number, values: Int32Array, offset = 0): void {
    let index = readSymbol(reader, spectrumCodebooks[codebook - 1]);
    const { base, offset: lowest } = digits[codebook - 1];
    const end = offset + linesPerCodeword(codebook);
    for (let i = end - 1; i >= offset; i--) {
      values[i] = (index % base) - lowest;
      index = Math.floor(index / base);
    }
    if (lowest > 0) return;
    for (let i = offset; i < end; i++) {
      if (values[i] !== 0 && reader.readFlag()) values[i] = -values[i];
    }
    if (codebook !== ESCAPE_CODEBOOK) return;
    for (let i = offset; i < end; i++) {
      if (Math.abs(values[i]) === ESCAPE_VALUE)
        values[i] = Math.sign(values[i]) * readEscape(reader);
    }
  },
};

function readEscape(reader: BitReader): number {
  let length = 4;
  while (reader.readFlag()) length++;
  return 2 ** length + reader.readBits(length);
}
