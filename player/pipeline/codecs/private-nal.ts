import { equalBytes, readAscii, removeEmulationPrevention } from "#player/base";
import type { PrivNalInfo } from "../records/samples.ts";

/** The first four bytes of the unit, its header included, when its numbers are big-endian. */
const H264_MAGIC = Uint8Array.of(0x1f, 0x56, 0x51, 0x1f);
const HEVC_MAGIC = Uint8Array.of(0x7e, 0x01, 0x01, 0x7e);

const ITEMS_START = 6;
const ITEM_HEADER_SIZE = 6;

/** What encoders write at most; data behind it can't be read. */
const BUFFER_SIZE = 1024;

/** The maker's key/value payload in NAL units of their own. */
export const PrivNal = {
  /** Takes the whole NAL unit. Fails when an item reaches out of the payload's largest size. */
  parse(nal: Uint8Array, isH264: boolean): PrivNalInfo {
    const isLittleEndian = !equalBytes(nal.subarray(0, 4), isH264 ? H264_MAGIC : HEVC_MAGIC);
    // Emulation prevention is sought from its fourth byte on, which is where the items start.
    const headSize = ITEMS_START - 3;
    const payload = removeEmulationPrevention(nal.subarray(headSize));
    const buffer = new Uint8Array(BUFFER_SIZE);
    buffer.set(payload.subarray(0, BUFFER_SIZE - headSize), headSize);
    return readItems(new DataView(buffer.buffer), payload.length + headSize, isLittleEndian);
  },
};

function readItems(view: DataView, end: number, isLittleEndian: boolean): PrivNalInfo {
  const entries: [key: string, value: string | number][] = [];
  let at = ITEMS_START;
  while (at < end) {
    const type = view.getUint16(at, isLittleEndian);
    const length = view.getUint16(at + 2, isLittleEndian);
    const keyLength = view.getUint16(at + 4, isLittleEndian);
    const key = readText(view, at + ITEM_HEADER_SIZE, keyLength);
    const valueStart = at + ITEM_HEADER_SIZE + keyLength;
    const valueLength = length - ITEM_HEADER_SIZE - keyLength;
    const value = readValue(view, type, valueStart, valueLength, isLittleEndian);
    if (value !== undefined) entries.push([key, value]);
    if (length === 0) break;
    at += length;
  }
  return Object.fromEntries(entries);
}

function readValue(
  view: DataView,
  type: number,
  at: number,
  length: number,
  isLittleEndian: boolean,
): string | number | undefined {
  switch (type) {
    case 2:
      return readText(view, at, Math.max(length, 0));
    case 3:
      return view.getUint32(at, isLittleEndian);
    case 4: // The low word comes first in either byte order.
      return view.getUint32(at, isLittleEndian) + view.getUint32(at + 4, isLittleEndian) * 2 ** 32;
    case 5:
      return view.getFloat32(at, isLittleEndian);
    case 6:
      return view.getFloat64(at, isLittleEndian);
    default:
      return undefined;
  }
}

function readText(view: DataView, at: number, length: number): string {
  return readAscii(new Uint8Array(view.buffer, at, length));
}
