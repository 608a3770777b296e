import { expect, test } from "vitest";
import {
  decodeUtf8,
  readAscii,
  readInt16,
  readInt24,
  readInt32,
  readUint16,
  readUint24,
  readUint32,
  readUint64,
  writeInt32,
  writeUint16,
  writeUint32,
} from "./bytes.ts";

test("reads integers of both byte orders like a DataView", () => {
  const bytes = Uint8Array.from([0x00, 0x1f, 0xfe, 0x80, 0x03, 0xff, 0x7f, 0x81, 0xfe, 0xff]);
  const view = new DataView(bytes.buffer);
  for (const littleEndian of [false, true]) {
    for (let at = 0; at < 3; at++) {
      expect(readUint16(bytes, at, littleEndian)).toBe(view.getUint16(at, littleEndian));
      expect(readInt16(bytes, at, littleEndian)).toBe(view.getInt16(at, littleEndian));
      expect(readUint32(bytes, at, littleEndian)).toBe(view.getUint32(at, littleEndian));
      expect(readInt32(bytes, at, littleEndian)).toBe(view.getInt32(at, littleEndian));
      expect(readUint64(bytes, at, littleEndian)).toBe(Number(view.getBigUint64(at, littleEndian)));
    }
  }
  expect(readUint24(bytes, 1)).toBe(0x1ffe80);
  expect(readUint24(bytes, 1, true)).toBe(0x80fe1f);
  expect(readInt24(Uint8Array.of(0xff, 0xff, 0xfe))).toBe(-2);
});

test("refuses to read or write past the end", () => {
  const bytes = new Uint8Array(8);
  for (const attempt of [
    () => readUint24(bytes, 6),
    () => readUint32(bytes, 6),
    () => writeUint32(1, bytes, 6),
  ]) {
    expect(attempt).toThrow("uin8arr out of range. 6/8");
  }
  expect(() => readUint16(bytes, 7)).toThrow("uin8arr out of range. 7/8");
  expect(() => writeUint16(1, bytes, 7)).toThrow("uin8arr out of range. 7/8");
});

test("writes 32-bit values of either sign", () => {
  const bytes = new Uint8Array(4);
  for (const value of [-1, -2, 0x7fffffff, -0x80000000]) {
    writeInt32(value, bytes);
    expect(readInt32(bytes)).toBe(value);
  }
  writeUint32(0xfedcba98, bytes);
  expect(readUint32(bytes)).toBe(0xfedcba98);
});

test.each([
  [[0x41, 0xc3, 0xa9, 0x42], "AéB"],
  [[0x41, 0xc3, 0x42], "AB"],
  [[0xe2, 0x82, 0xac, 0xf0, 0x9f, 0x98, 0x80], "€😀"],
  [[0x80, 0x41, 0xf8, 0xe2, 0x82], "A"],
])("reads the UTF-8 bytes %j as %s", (bytes, text) => {
  expect(decodeUtf8(Uint8Array.from(bytes))).toBe(text);
});

test("reads ASCII up to the end, however long it is said to be", () => {
  const bytes = Uint8Array.from(Buffer.from("ftypisom"));
  expect(readAscii(bytes, 4)).toBe("isom");
  expect(readAscii(bytes, 0, 4)).toBe("ftyp");
  expect(readAscii(bytes, 6, 1e9)).toBe("om");
});
