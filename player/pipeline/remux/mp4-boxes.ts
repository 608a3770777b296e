/** Lays out the nested boxes of ISO/IEC 14496-12. */

import { EngineConstants, writeUint16, writeUint32 } from "#player/base";

export const BOX_HEADER_SIZE = 8;

/** A box whose size is known, so that it can be written in one go. */
export interface Box {
  type: string;
  size: number;
  content: readonly (Uint8Array | Box)[];
}

export function box(type: string, ...content: (Uint8Array | Box)[]): Box {
  let size = BOX_HEADER_SIZE;
  for (const part of content) size += part instanceof Uint8Array ? part.length : part.size;
  return { type, size, content };
}

export function fullBox(
  type: string,
  version: number,
  flags: number,
  ...content: (Uint8Array | Box)[]
): Box {
  return box(type, uint32((version << 24) | flags), ...content);
}

/** The boxes one after the other, in an array of their own. */
export function writeBoxes(...boxes: Box[]): Uint8Array<ArrayBuffer> {
  const bytes = new Uint8Array(boxes.reduce((size, { size: own }) => size + own, 0));
  let offset = 0;
  for (const each of boxes) offset = writeBox(each, bytes, offset);
  return bytes;
}

function writeBox({ type, size, content }: Box, bytes: Uint8Array, start: number): number {
  let offset = writeBoxHeader(type, size, bytes, start);
  for (const part of content) {
    if (part instanceof Uint8Array) {
      bytes.set(part, offset);
      offset += part.length;
    } else {
      offset = writeBox(part, bytes, offset);
    }
  }
  return offset;
}

/** Answers where the content begins. */
export function writeBoxHeader(
  type: string,
  size: number,
  bytes: Uint8Array,
  offset: number,
): number {
  writeUint32(size, bytes, offset);
  for (let i = 0; i < 4; i++) bytes[offset + 4 + i] = type.charCodeAt(i);
  return offset + BOX_HEADER_SIZE;
}

/** Fractions are dropped; what is not finite counts as 0. Negative values wrap, as int64 does. */
export function writeUint64(value: number, bytes: Uint8Array, offset: number): void {
  const whole = Number.isFinite(value) ? Math.floor(value) : 0;
  const high = Math.floor(whole / EngineConstants.UINT32_RANGE);
  writeUint32(high, bytes, offset);
  writeUint32(whole - high * EngineConstants.UINT32_RANGE, bytes, offset + 4);
}

export function uint16(...values: number[]): Uint8Array {
  const bytes = new Uint8Array(2 * values.length);
  for (let i = 0; i < values.length; i++) writeUint16(values[i], bytes, 2 * i);
  return bytes;
}

export function uint32(...values: number[]): Uint8Array {
  const bytes = new Uint8Array(4 * values.length);
  for (let i = 0; i < values.length; i++) writeUint32(values[i], bytes, 4 * i);
  return bytes;
}

export function uint64(value: number): Uint8Array {
  const bytes = new Uint8Array(8);
  writeUint64(value, bytes, 0);
  return bytes;
}

export function ascii(text: string): Uint8Array {
  return Uint8Array.from(text, (character) => character.charCodeAt(0));
}

export function zeros(length: number): Uint8Array {
  return new Uint8Array(length);
}
