import { concatBytes, EngineConstants, readUint24, readUint32 } from "#player/base";
import type { Mark, MarkReader } from "./entry-search.ts";

const PACKET_SIZE = 188;
const SYNC_BYTE = 0x47;
const PES_START = 1;
/** Time stamps have 33 bits, and begin again after 26 hours. */
const ROUND_SEC = 2 ** 33 / EngineConstants.MPEG_TIMESCALE;

/** Reads the sounds and pictures of a transport stream from any byte on: ISO/IEC 13818-1. */
export class TsMarkReader implements MarkReader {
  private held: Uint8Array<ArrayBuffer> = new Uint8Array(0);
  /** Where the held bytes lie. */
  private position = 0;

  /** `zero`: the time stamp at which the film begins, in seconds. */
  constructor(private readonly zero: number) {}

  append(received: Uint8Array): Mark[] {
    const bytes = concatBytes([this.held, received]);
    const marks: Mark[] = [];
    let at = 0;
    while (at + 2 * PACKET_SIZE < bytes.length) {
      // The next packet tells this one from other bytes.
      if (bytes[at] !== SYNC_BYTE || bytes[at + PACKET_SIZE] !== SYNC_BYTE) {
        at++;
        continue;
      }
      const mark = this.readPacket(bytes.subarray(at, at + PACKET_SIZE));
      if (mark) marks.push({ ...mark, position: this.position + at });
      at += PACKET_SIZE;
    }
    this.held = bytes.slice(at);
    this.position += at;
    return marks;
  }

  /** Only the first packet of a sound or picture has its time: 2.4.3.6. */
  private readPacket(packet: Uint8Array): Omit<Mark, "position"> | undefined {
    const startsUnit = ((packet[1] ?? 0) & 0x40) !== 0;
    const hasAdaptationField = ((packet[3] ?? 0) & 0x20) !== 0;
    const adaptationSize = hasAdaptationField ? 1 + (packet[4] ?? 0) : 0;
    const pes = packet.subarray(4 + adaptationSize);
    if (!startsUnit || pes.length < 14 || readUint24(pes) !== PES_START) return undefined;
    const hasTime = ((pes[7] ?? 0) & 0x80) !== 0;
    if (!hasTime) return undefined;
    const isVideo = (pes[3] ?? 0) >> 4 === 0xe;
    const isRandomAccess = adaptationSize > 1 && ((packet[5] ?? 0) & 0x40) !== 0;
    const kind = isVideo ? (isRandomAccess ? "key picture" : "picture") : "sound";
    const time = readTimeStamp(pes) / EngineConstants.MPEG_TIMESCALE - this.zero;
    return { kind, time: time < -ROUND_SEC / 2 ? time + ROUND_SEC : time };
  }
}

/** 3, 15 and 15 bits, each followed by a 1. */
function readTimeStamp(pes: Uint8Array): number {
  const high = ((pes[9] ?? 0) >> 1) & 7;
  const low = readUint32(pes, 10);
  return high * 2 ** 30 + (low >>> 17) * 2 ** 15 + ((low >>> 1) & 0x7fff);
}
