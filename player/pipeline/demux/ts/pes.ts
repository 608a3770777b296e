/** Packetized elementary streams: ISO/IEC 13818-1, 2.4.3.6. */

import type { Logger } from "#logging";
import { EngineConstants } from "#player/base";

const TAG = "ts-demuxer";
const { MPEG_TIMESCALE, UINT32_RANGE } = EngineConstants;
/** Time stamps have 33 bits. */
export const PTS_RANGE = 2 ** 33;
/** Between what belongs together: decoding and showing, sound and pictures. */
export const MAX_TIME_DISTANCE = 60 * MPEG_TIMESCALE;
const MEMORY_SIZE = 256 * 1024;
const COPY_SIZE = 32 * 1024;
const FIXED_HEADER_SIZE = 9;
const TIME_SIZE = 5;

/** In ticks of the MPEG clock. */
export interface PesTimes {
  pts: number;
  dts: number;
  /** As read. */
  originPTS: number;
  originDTS: number;
}

export interface Pes {
  /** A packet may go on with what the one before began, and then has none. */
  times?: PesTimes;
  payload: Uint8Array;
}

/**
 * Joins the payloads of one stream's transport packets to PES packets. These lie one behind the
 * other in memory that is never written again, so samples can be views of it.
 */
export class PesGatherer {
  private memory = new Uint8Array(0);
  private start = 0;
  private end = 0;
  private isGathering = false;
  /** The transport packets that were copied behind the end, how far, and how far they moved. */
  private copied: Uint8Array | undefined;
  private copiedUntil = 0;
  private distance = 0;

  /** The next payload begins a PES packet. */
  begin(): void {
    this.start = this.end;
    this.isGathering = true;
  }

  /** Adds the bytes between `from` and `to`. Those in front of the first PES packet are dropped. */
  add(packets: Uint8Array, from: number, to: number): void {
    if (!this.isGathering) return;
    if (packets !== this.copied || to > this.copiedUntil) this.copyAhead(packets, from);
    this.memory.copyWithin(this.end, from + this.distance, to + this.distance);
    this.end += to - from;
  }

  /**
   * Takes the PES packet that is being gathered, unless it is incomplete. Only the caller knows
   * whether one that doesn't tell its length has ended.
   */
  take(logger: Logger, isEnded: boolean): Pes | undefined {
    if (!this.isGathering) return undefined;
    const bytes = this.memory.subarray(this.start, this.end);
    const length = (bytes[4] << 8) | bytes[5];
    const isWhole = length > 0 ? bytes.length - 6 >= length : isEnded;
    if (bytes.length < FIXED_HEADER_SIZE || !isWhole) return undefined;
    this.isGathering = false;
    this.copied = undefined;
    return parsePes(logger, bytes);
  }

  clear(): void {
    this.isGathering = false;
    this.copied = undefined;
  }

  /** Many packets at once and then moving the payloads together is faster than one by one. */
  private copyAhead(packets: Uint8Array, from: number): void {
    const ahead = packets.subarray(from, from + COPY_SIZE);
    if (this.end + ahead.length > this.memory.length) this.renewMemory();
    this.memory.set(ahead, this.end);
    this.copied = packets;
    this.copiedUntil = from + ahead.length;
    this.distance = this.end - from;
  }

  private renewMemory(): void {
    const gathered = this.memory.subarray(this.start, this.end);
    this.memory = new Uint8Array(Math.max(MEMORY_SIZE, 2 * gathered.length));
    this.memory.set(gathered);
    this.start = 0;
    this.end = gathered.length;
  }
}

/** Answers nothing for bytes that don't begin with the start code. */
function parsePes(logger: Logger, bytes: Uint8Array): Pes | undefined {
  if (bytes[0] !== 0 || bytes[1] !== 0 || bytes[2] !== 1) return undefined;
  const payload = bytes.subarray(FIXED_HEADER_SIZE + bytes[8]);
  const hasPTS = (bytes[7] & 0x80) !== 0;
  const hasDTS = (bytes[7] & 0xc0) === 0xc0;
  if (!hasPTS || bytes.length < FIXED_HEADER_SIZE + (hasDTS ? 2 : 1) * TIME_SIZE) {
    return { payload };
  }
  const originPTS = readTime(bytes, FIXED_HEADER_SIZE);
  const originDTS = hasDTS ? readTime(bytes, FIXED_HEADER_SIZE + TIME_SIZE) : originPTS;
  return { times: { ...align(logger, originPTS, originDTS), originPTS, originDTS }, payload };
}

/** A time stamp of 33 bits, with a marker bit behind each of its three parts. */
function readTime(bytes: Uint8Array, at: number): number {
  return (
    (bytes[at] & 0x0e) * 2 ** 29 +
    bytes[at + 1] * 2 ** 22 +
    (bytes[at + 2] & 0xfe) * 2 ** 14 +
    bytes[at + 3] * 2 ** 7 +
    (bytes[at + 4] >> 1)
  );
}

/** Times that lie far apart come from a clock that ran over between them, or are damaged. */
function align(logger: Logger, pts: number, dts: number): { pts: number; dts: number } {
  const distance = pts - dts;
  if (Math.abs(distance) <= MAX_TIME_DISTANCE) return { pts, dts };
  const seconds = Math.round(distance / MPEG_TIMESCALE);
  logger.w(TAG, `${seconds}s delta between PTS and DTS, align them`);
  if (dts > UINT32_RANGE && pts < MAX_TIME_DISTANCE) {
    logger.i(TAG, "pes DTS > 33bit. align DTS:", pts, dts);
    const unwrapped = distance + PTS_RANGE;
    if (unwrapped > 0 && unwrapped < MAX_TIME_DISTANCE) return { pts: pts + PTS_RANGE, dts };
  }
  return { pts, dts: pts };
}
