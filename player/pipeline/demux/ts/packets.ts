/** Transport packets: ISO/IEC 13818-1, 2.4.3.2. */

import { concatBytes } from "#player/base";

export const PACKET_SIZE = 188;
const SYNC_BYTE = 0x47;
/** From the first to the last of the sync bytes that tell packets from other bytes. */
const SYNC_SPAN = 2 * PACKET_SIZE;

/** The first place from `start` to before `end` where three packets lie in a row, or -1. */
export function findPackets(bytes: Uint8Array, start: number, end: number): number {
  for (let at = start; at < end; at++) {
    const isSync =
      bytes[at] === SYNC_BYTE &&
      bytes[at + PACKET_SIZE] === SYNC_BYTE &&
      bytes[at + SYNC_SPAN] === SYNC_BYTE;
    if (isSync) return at;
  }
  return -1;
}

/** Cuts received bytes between packets, and finds these again where bytes were lost. */
export class PacketAligner {
  /** The beginning of a packet that goes on in the next bytes. */
  private rest: Uint8Array = new Uint8Array(0);
  private isLost = false;

  /** Called once for each stretch without packets. */
  constructor(private readonly onLost: () => void) {}

  /** Answers the packets as far as they are whole, in one array unless bytes lie between them. */
  align(received: Uint8Array): Uint8Array[] {
    const bytes = this.rest.length > 0 ? concatBytes([this.rest, received]) : received;
    const runs: Uint8Array[] = [];
    let start = 0;
    while (start + PACKET_SIZE <= bytes.length) {
      if (this.isLost || bytes[start] !== SYNC_BYTE) {
        if (!this.isLost) this.onLost();
        const next = findPackets(bytes, start, bytes.length - SYNC_SPAN);
        this.isLost = next < 0;
        start = this.isLost ? Math.max(start, bytes.length - SYNC_SPAN) : next;
        if (this.isLost) break;
      }
      const first = start;
      while (start + PACKET_SIZE <= bytes.length && bytes[start] === SYNC_BYTE) {
        start += PACKET_SIZE;
      }
      runs.push(bytes.subarray(first, start));
    }
    this.rest = bytes.subarray(start);
    return runs;
  }

  /** The next fragment begins with a packet. */
  reset(): void {
    this.rest = new Uint8Array(0);
    this.isLost = false;
  }
}
