/**
 * Reads the bits of a byte array, most significant first, with the variable-length codes of the
 * video standards. Bits past the end are zero and the position may lie there, so a parser of
 * damaged data needs no checks of its own, but any loop whose length the data gives needs a bound.
 */
export class BitReader {
  byteIndex = 0;
  /** 0 for the most significant bit of the byte, to 7. */
  bitIndex = 0;

  constructor(readonly data: Uint8Array) {}

  bitsLeft(): number {
    return 8 * (this.data.length - this.byteIndex) - this.bitIndex;
  }

  /** The next 0 to 32 bits as an unsigned number. */
  readBits(count: number): number {
    if (count > 32) throw new RangeError("len must be less 32");
    let value = 0;
    let missing = count;
    while (missing > 0) {
      const byte = this.byteIndex < this.data.length ? this.data[this.byteIndex] : 0;
      const available = 8 - this.bitIndex;
      const taken = Math.min(missing, available);
      const bits = (byte >> (available - taken)) & ((1 << taken) - 1);
      value = (value << taken) | bits;
      missing -= taken;
      this.bitIndex += taken;
      if (this.bitIndex === 8) {
        this.bitIndex = 0;
        this.byteIndex++;
      }
    }
    return value >>> 0;
  }

  readFlag(): boolean {
    return this.readBits(1) === 1;
  }

  /** Moves on, but never to the end: the last bit of the data stays unread, unless it was read. */
  skipBits(count: number): void {
    if (count <= 0) return; // Damaged data may say so.
    const left = this.bitsLeft();
    if (left > count) {
      const bit = this.bitIndex + count;
      this.byteIndex += Math.floor(bit / 8);
      this.bitIndex = bit % 8;
    } else if (left > 0) {
      this.byteIndex = this.data.length - 1;
      this.bitIndex = 7;
    }
  }

  byteAlign(): void {
    if (this.bitIndex === 0) return;
    this.bitIndex = 0;
    this.byteIndex++;
  }

  /** Unsigned exp-Golomb code, ue(v). Gives -1 when only zero bits are left. */
  readUe(): number {
    return this.readBits(this.countLeadingZeros() + 1) - 1;
  }

  /** Signed exp-Golomb code, se(v). */
  readSe(): number {
    const code = this.readUe();
    return code % 2 === 0 ? 0 - code / 2 : (code + 1) / 2;
  }

  /** uvlc() of AV1. */
  readUvlc(): number {
    const zeros = this.countLeadingZeros();
    this.readBits(1);
    return zeros >= 32 ? 2 ** 32 - 1 : this.readBits(zeros) + 2 ** zeros - 1;
  }

  /** leb128() of AV1. */
  readLeb128(): number {
    let value = 0;
    for (let i = 0; i < 8; i++) {
      const byte = this.readBits(8);
      value += (byte & 0x7f) * 2 ** (7 * i);
      if (byte < 0x80) break;
    }
    return value;
  }

  /** Ends on the next 1. Without one, everything is consumed and the answer is 0. */
  private countLeadingZeros(): number {
    let zeros = 0;
    while (this.byteIndex < this.data.length) {
      const rest = (this.data[this.byteIndex] << this.bitIndex) & 0xff;
      if (rest !== 0) {
        const more = Math.clz32(rest) - 24;
        this.bitIndex += more;
        return zeros + more;
      }
      zeros += 8 - this.bitIndex;
      this.bitIndex = 0;
      this.byteIndex++;
    }
    return 0;
  }
}

export function createBitReader(bytes: Uint8Array): BitReader {
  return new BitReader(bytes);
}
