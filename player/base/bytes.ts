/** Integers and texts in byte arrays: big-endian unless told otherwise, and checked for bounds. */

import { EngineConstants } from "./constants.ts";

const { UINT32_RANGE } = EngineConstants;

function outOfRange(bytes: Uint8Array, offset: number): RangeError {
  return new RangeError(`uin8arr out of range. ${offset}/${bytes.length}`);
}

/** One character for each byte; up to the end of the bytes without a length. */
export function readAscii(bytes: Uint8Array, start = 0, length = 0): string {
  const end = length ? Math.min(start + length, bytes.length) : bytes.length;
  let text = "";
  for (let i = start; i < end; i++) text += String.fromCharCode(bytes[i]);
  return text;
}

export function readUint16(bytes: Uint8Array, offset = 0, littleEndian = false): number {
  if (offset + 1 >= bytes.length) throw outOfRange(bytes, offset);
  return littleEndian
    ? bytes[offset] | (bytes[offset + 1] << 8)
    : (bytes[offset] << 8) | bytes[offset + 1];
}

export function readInt16(bytes: Uint8Array, offset = 0, littleEndian = false): number {
  return (readUint16(bytes, offset, littleEndian) << 16) >> 16;
}

export function readUint24(bytes: Uint8Array, offset = 0, littleEndian = false): number {
  if (offset + 2 >= bytes.length) throw outOfRange(bytes, offset);
  return littleEndian
    ? bytes[offset] | (bytes[offset + 1] << 8) | (bytes[offset + 2] << 16)
    : (bytes[offset] << 16) | (bytes[offset + 1] << 8) | bytes[offset + 2];
}

export function readInt24(bytes: Uint8Array, offset = 0, littleEndian = false): number {
  return (readUint24(bytes, offset, littleEndian) << 8) >> 8;
}

export function readInt32(bytes: Uint8Array, offset = 0, littleEndian = false): number {
  if (offset + 3 >= bytes.length) throw outOfRange(bytes, offset);
  return littleEndian
    ? bytes[offset] |
        (bytes[offset + 1] << 8) |
        (bytes[offset + 2] << 16) |
        (bytes[offset + 3] << 24)
    : (bytes[offset] << 24) |
        (bytes[offset + 1] << 16) |
        (bytes[offset + 2] << 8) |
        bytes[offset + 3];
}

export function readUint32(bytes: Uint8Array, offset = 0, littleEndian = false): number {
  return readInt32(bytes, offset, littleEndian) >>> 0;
}

/** Exact below 2^53. */
export function readUint64(bytes: Uint8Array, offset = 0, littleEndian = false): number {
  const first = readUint32(bytes, offset, littleEndian);
  const second = readUint32(bytes, offset + 4, littleEndian);
  return littleEndian ? second * UINT32_RANGE + first : first * UINT32_RANGE + second;
}

export function writeUint16(value: number, bytes: Uint8Array, offset = 0): void {
  if (offset + 2 > bytes.length) throw outOfRange(bytes, offset);
  bytes[offset] = value >> 8;
  bytes[offset + 1] = value;
}

/** Also writes negative values, in two's complement. */
export function writeUint32(value: number, bytes: Uint8Array, offset = 0): void {
  if (offset + 4 > bytes.length) throw outOfRange(bytes, offset);
  bytes[offset] = value >> 24;
  bytes[offset + 1] = value >> 16;
  bytes[offset + 2] = value >> 8;
  bytes[offset + 3] = value;
}

export const writeInt32 = writeUint32;

export function fromHex(digits: string): Uint8Array {
  return Uint8Array.from(digits.match(/../g) ?? [], (byte) => Number.parseInt(byte, 16));
}

export function equalBytes(a: Uint8Array, b: Uint8Array): boolean {
  if (a.length !== b.length) return false;
  for (let i = 0; i < a.length; i++) {
    if (a[i] !== b[i]) return false;
  }
  return true;
}

/** The pieces one after the other, in an array of their own. */
export function concatBytes(pieces: readonly Uint8Array[]): Uint8Array<ArrayBuffer> {
  let length = 0;
  for (const piece of pieces) length += piece.length;
  const joined = new Uint8Array(length);
  let offset = 0;
  for (const piece of pieces) {
    joined.set(piece, offset);
    offset += piece.length;
  }
  return joined;
}

/**
 * Text from UTF-8 as muxers write it: bytes that belong to no character are skipped one by one,
 * overlong forms count. A value above U+10FFFF fails.
 */
export function decodeUtf8(bytes: Uint8Array): string {
  let text = "";
  let at = 0;
  while (at < bytes.length) {
    const lead = bytes[at++];
    if (lead < 0x80) {
      text += String.fromCharCode(lead);
      continue;
    }
    const more = countContinuations(lead);
    if (more === 0 || !areContinuations(bytes, at, more)) continue;
    let codePoint = lead & (0x3f >> more);
    const end = at + more;
    for (; at < end; at++) codePoint = (codePoint << 6) | (bytes[at] & 0x3f);
    text += String.fromCodePoint(codePoint);
  }
  return text;
}

/** How many bytes belong to a leading one; 0 for a byte that can't lead. */
function countContinuations(lead: number): number {
  if (lead < 0xc0) return 0;
  if (lead < 0xe0) return 1;
  if (lead < 0xf0) return 2;
  return lead < 0xf8 ? 3 : 0;
}

function areContinuations(bytes: Uint8Array, from: number, count: number): boolean {
  if (from + count > bytes.length) return false;
  for (let i = from; i < from + count; i++) {
    if ((bytes[i] & 0xc0) !== 0x80) return false;
  }
  return true;
}
