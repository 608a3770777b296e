/** Writes the syntax elements of the video standards, for sets that no encoder here makes. */
export class BitWriter {
  private digits = "";

  u(bits: number, ...values: number[]): this {
    for (const value of values) this.digits += value.toString(2).padStart(bits, "0");
    return this;
  }

  ue(...values: number[]): this {
    for (const value of values) {
      const code = (value + 1).toString(2);
      this.digits += code.padStart(2 * code.length - 1, "0");
    }
    return this;
  }

  se(...values: number[]): this {
    return this.ue(...values.map((value) => (value > 0 ? 2 * value - 1 : -2 * value)));
  }

  align(): this {
    this.digits = this.digits.padEnd(Math.ceil(this.digits.length / 8) * 8, "0");
    return this;
  }

  /** Closed by the stop bit, with emulation-prevention bytes. */
  toNal(): Uint8Array {
    return withEmulationPrevention(new BitWriter().raw(this.digits).u(1, 1).toBytes());
  }

  toBytes(): Uint8Array {
    this.align();
    return Uint8Array.from(this.digits.match(/.{8}/g) ?? [], (byte) => parseInt(byte, 2));
  }

  private raw(digits: string): this {
    this.digits += digits;
    return this;
  }
}

export function withEmulationPrevention(bytes: Iterable<number>): Uint8Array {
  const unit: number[] = [];
  for (const byte of bytes) {
    if (byte <= 3 && unit.at(-1) === 0 && unit.at(-2) === 0) unit.push(3);
    unit.push(byte);
  }
  return Uint8Array.from(unit);
}
