import type { Logger } from "#logging";
import { ChunkQueue, concatBytes } from "#player/base";

const TAG = "vesk-slice";
const HEADER = 15;
/** An FLV file header with the tag size after it. */
const FLV_HEADER = 13;

/** The header of one slice, as far as it matters for its payload. */
interface SliceHeader {
  bodyLength: number;
  /** The body begins with something else, and with the length of that. */
  isExtended: boolean;
}

/**
 * Turns a stream of slices, in which a live FLV stream may come, back into that stream. A slice has 15
 * bytes of header: 12 bits for its length and 4 for its type, 8 bytes for its number, 4 for its
 * segment, and one of flags, of which the lowest says that the body is extended.
 */
export class SliceUnpacker {
  private readonly queue = new ChunkQueue();
  private pending: SliceHeader | undefined;
  private hasFlvHeader = false;

  constructor(private readonly logger: Logger) {}

  /** The payload of all slices that are complete now; nothing when there is none. */
  append(bytes: Uint8Array): Uint8Array<ArrayBuffer> | undefined {
    this.queue.put(bytes);
    const payloads: Uint8Array[] = [];
    for (;;) {
      const part = this.queue.getView(this.pending?.bodyLength ?? HEADER);
      if (!part) break;
      if (this.pending) {
        payloads.push(this.payloadOf(part, this.pending.isExtended));
        this.pending = undefined;
      } else this.pending = readHeader(part);
    }
    const joined = concatBytes(payloads);
    return joined.length > 0 ? joined : undefined;
  }

  reset(): void {
    this.logger.i(TAG, "reset");
    this.queue.clear();
    this.pending = undefined;
    this.hasFlvHeader = false;
  }

  private payloadOf(body: Uint8Array, isExtended: boolean): Uint8Array {
    const [high = 0, low = 0] = body;
    const payload = isExtended ? body.subarray((high << 8) | low) : body;
    if (String.fromCharCode(...payload.subarray(0, 3)) !== "FLV") return payload;
    // The stream has begun already: only the first header belongs to it.
    const isRepeated = this.hasFlvHeader;
    this.hasFlvHeader = true;
    return isRepeated ? payload.subarray(FLV_HEADER) : payload;
  }
}

function readHeader(bytes: Uint8Array): SliceHeader {
  const [first = 0, second = 0] = bytes;
  const bodyLength = ((first << 4) | (second >> 4)) - HEADER;
  if (bodyLength <= 0) throw new Error(`${TAG} slice body len: ${bodyLength}`);
  return { bodyLength, isExtended: ((bytes[HEADER - 1] ?? 0) & 1) === 1 };
}
