import { expect, test } from "vitest";
import { BitReader } from "./bits.ts";

/** A reader over the bits of a text such as "010 1". */
function bits(text: string): BitReader {
  const digits = text.replaceAll(" ", "");
  const bytes = digits.match(/.{1,8}/g) ?? [];
  return new BitReader(Uint8Array.from(bytes, (byte) => parseInt(byte.padEnd(8, "0"), 2)));
}

test("reads across bytes, and zeros past the end", () => {
  const reader = new BitReader(Uint8Array.of(0xa0, 0xff, 0xff, 0xff, 0xff, 0x80));
  expect(reader.readBits(3)).toBe(5);
  expect(reader.readBits(32)).toBe(0x07ffffff);
  expect(reader.bitsLeft()).toBe(13);
  expect(reader.readBits(6)).toBe(0b111110 | 1);
  expect(reader.readBits(32)).toBe(0);
  expect(reader.bitsLeft()).toBeLessThan(0);
  expect(() => reader.readBits(33)).toThrow("len must be less 32");
});

test.each([
  ["1", 0, 0, 0],
  ["010", 1, 1, 1],
  ["011", 2, -1, 2],
  ["00100", 3, 2, 3],
  ["0000 0000 0001 0000 0000 001", 2048, -1024, 2048],
])("the code %s is ue %i, se %i, uvlc %i", (code, ue, se, uvlc) => {
  expect(bits(code).readUe()).toBe(ue);
  expect(bits(code).readSe()).toBe(se);
  expect(bits(code).readUvlc()).toBe(uvlc);
  const shifted = bits(`10110${code}1`);
  shifted.skipBits(5);
  expect([shifted.readUe(), shifted.readBits(1)]).toEqual([ue, 1]);
});

test("survives codes that are longer than a number, or never end", () => {
  expect(bits("0000 0000").readUe()).toBe(-1);
  expect(() => bits(`${"0".repeat(32)}1`).readUe()).toThrow("len must be less 32");
  expect(bits(`${"0".repeat(32)}1`).readUvlc()).toBe(2 ** 32 - 1);
});

test("reads little-endian groups of seven bits", () => {
  const leb128 = (...bytes: number[]) => new BitReader(Uint8Array.from(bytes)).readLeb128();
  expect(leb128(0x7f)).toBe(127);
  expect(leb128(0x80, 0x01)).toBe(128);
  expect(leb128(0xff, 0xff, 0xff, 0xff, 0x7f)).toBe(2 ** 35 - 1);
});

test("skips to the last bit at most", () => {
  const reader = new BitReader(Uint8Array.of(0, 1));
  reader.skipBits(9);
  expect([reader.byteIndex, reader.bitIndex]).toEqual([1, 1]);
  reader.skipBits(1000);
  reader.skipBits(-9);
  expect([reader.bitsLeft(), reader.readBits(1)]).toEqual([1, 1]);
  // Loops that end with the data would not end.
  reader.skipBits(1);
  expect(reader.bitsLeft()).toBe(0);
});
