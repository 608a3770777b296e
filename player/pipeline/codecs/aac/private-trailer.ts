import type { Logger } from "#logging";
import { readUint16 } from "#player/base";
import type { AacPrivData } from "../../records/samples.ts";

const TAG = "aac-raw-block";
/** "VQ" */
const MAKER_TAG = 0x5651;
/** Behind the data: its length, the maker's tag and the checksum. */
const FOOT_SIZE = 5;
const HEAD_SIZE = 2;

/**
 * Finds a private record by its end: id, data length and data, then the length of these, the
 * maker's tag and a checksum over all of it.
 */
export function readPrivateTrailer(
  logger: Logger,
  bytes: Uint8Array,
  end: number,
  mode: boolean | "all",
): AacPrivData | undefined {
  if (end <= FOOT_SIZE || readUint16(bytes, end - 4) !== MAKER_TAG) return undefined;
  const length = bytes[end - FOOT_SIZE];
  const start = end - FOOT_SIZE - length;
  if (start < 0 || bytes[start + 1] !== length - HEAD_SIZE) return undefined;
  const id = bytes[start];
  if (mode !== "all" && !(mode && id === 0)) return undefined;

  const checkSum = readUint16(bytes, end - 2);
  const computed = fletcher16(bytes.subarray(start, end - 2));
  if (computed !== checkSum) {
    logger.i(TAG, `checkSum error: ${computed.toString(16)} != ${checkSum.toString(16)}`);
    return undefined;
  }
  return { id, checkSum, data: bytes.slice(start + HEAD_SIZE, end - FOOT_SIZE) };
}

/** Fletcher's checksum in the form in which a sum of 0 reads 255. */
export function fletcher16(bytes: Uint8Array): number {
  let first = 0xff;
  let second = 0xff;
  const fold = (sum: number) => (sum & 0xff) + (sum >> 8);
  for (let i = 0; i < bytes.length; i++) {
    first += bytes[i];
    second += first;
    // The sums have room for 20 bytes.
    if (i % 20 === 19 || i === bytes.length - 1) {
      first = fold(first);
      second = fold(second);
    }
  }
  return (fold(second) << 8) | fold(first);
}
