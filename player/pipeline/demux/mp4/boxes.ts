import type { Logger } from "#logging";
import {
  EngineConstants,
  readAscii,
  readInt32,
  readUint24,
  readUint32,
  readUint64,
} from "#player/base";
import { TAG } from "./codec-context.ts";

/** A box of ISO/IEC 14496-12, 4.2. */
export interface Mp4Box {
  /** Header included. */
  size: number;
  headSize: number;
  /** Four characters. */
  name: string;
  /** A view of the payload. Missing where the bytes at hand do not hold it whole. */
  data?: Uint8Array;
}

/** A box whose payload is at hand, perhaps cut at the end of the box around it. */
export type LoadedBox = Mp4Box & { data: Uint8Array };

/** The boxes that lie one after the other in a payload. */
export function* readBoxes(bytes: Uint8Array): Generator<LoadedBox> {
  // Four bytes of padding may lie behind the last box.
  for (let at = 0; at < bytes.length && at + 4 !== bytes.length; ) {
    const head = readHead(bytes, at);
    const start = Math.min(at + head.headSize, bytes.length);
    const end = Math.min(Math.max(at + head.size, start), bytes.length);
    yield { ...head, data: bytes.subarray(start, end) };
    at = end;
  }
}

/** The box at an offset, or nothing where its size is 0. */
export function readBox(bytes: Uint8Array, offset = 0): Mp4Box | undefined {
  const head = readHead(bytes, offset);
  if (head.size === 0) return undefined;
  const end = offset + head.size;
  if (end > bytes.length || head.size < head.headSize) return head;
  return { ...head, data: bytes.subarray(offset + head.headSize, end) };
}

/** Reads a box that playback can do without. One that is damaged is left out. */
export function readOptional<Content>(
  logger: Logger,
  { name, data }: LoadedBox,
  read: (data: Uint8Array) => Content,
): Content | undefined {
  try {
    return read(data);
  } catch (failure) {
    logger.w(TAG, `damaged box left out: ${name}`, failure);
    return undefined;
  }
}

function readHead(bytes: Uint8Array, at: number): Mp4Box {
  const size = readUint32(bytes, at);
  const name = readAscii(bytes, at + 4, 4);
  return size === 1
    ? { size: readUint64(bytes, at + 8), headSize: 16, name }
    : { size, headSize: 8, name };
}

/** The 24 flags behind the version byte of a full box. */
export function readFlags(payload: Uint8Array): number {
  return readUint24(payload, 1);
}

/** Exact between -2^53 and 2^53. */
export function readInt64(bytes: Uint8Array, offset: number): number {
  return readInt32(bytes, offset) * EngineConstants.UINT32_RANGE + readUint32(bytes, offset + 4);
}

/**
 * A list of 32-bit numbers, which lie one after the other or `distance` numbers apart. Fails when the
 * payload does not hold them all.
 */
export function readUint32List(
  payload: Uint8Array,
  offset: number,
  count: number,
  distance = 1,
): Uint32Array<ArrayBuffer> {
  if (count === 0) return new Uint32Array(0);
  const step = 4 * distance;
  readUint32(payload, offset + step * (count - 1));
  const view = new DataView(payload.buffer, payload.byteOffset, payload.byteLength);
  const list = new Uint32Array(count);
  for (let i = 0, at = offset; i < count; i++, at += step) list[i] = view.getUint32(at);
  return list;
}

/** A table of 32-bit numbers behind their row count, column by column. */
export function readColumns(
  data: Uint8Array,
  columnCount: number,
  countAt = 4,
): Uint32Array<ArrayBuffer>[] {
  const rowCount = readUint32(data, countAt);
  return Array.from({ length: columnCount }, (_, column) =>
    readUint32List(data, countAt + 4 * (column + 1), rowCount, columnCount),
  );
}
