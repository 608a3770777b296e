import type { Logger } from "#logging";
import { concatBytes } from "#player/base";
import { FlvKeyDetector, type FlvStreamEnd, type FlvTagStart } from "./flv-key-detector.ts";

/** A stream that begins later than this after a break counts time in another way. */
const MAX_MISSING_MS = 10_000;

/** How a stream goes on after a break. */
interface FlvSequel {
  bytes: Uint8Array<ArrayBuffer>;
  /** They begin with the byte after the last one that had come; if not, they are a stream of their own. */
  isSeamless: boolean;
}

/**
 * Joins a live stream that was connected again to what had come of it before. Servers begin with a key
 * picture, and so repeat what came since.
 */
export class FlvSplice {
  private readonly tags: FlvKeyDetector;
  /** The new stream so far, until it is known whether it repeats anything. */
  private held: Uint8Array<ArrayBuffer>[] = [];
  private received = 0;
  private firstKey: FlvTagStart | undefined;
  /** Where in the new stream the old one broke off, in bytes. */
  private joint: number | undefined;

  constructor(
    logger: Logger,
    private readonly end: FlvStreamEnd,
    /** Of the last key picture that had come, in ms. */
    private readonly lastKey: number,
  ) {
    this.tags = new FlvKeyDetector(logger);
  }

  /** Answers nothing while it is not known, or the stream is another one. */
  append(bytes: Uint8Array<ArrayBuffer>): FlvSequel | undefined {
    const begin = this.received;
    this.received += bytes.length;
    if (this.joint === undefined) {
      this.held.push(bytes);
      for (const tag of this.tags.readTags(bytes)) {
        this.firstKey ??= tag.isKey ? tag : undefined;
        if (this.isEnd(tag)) {
          this.joint = tag.start + this.end.received;
          this.held = [];
          break;
        }
        if (this.isLater) return { bytes: concatBytes(this.held), isSeamless: false };
      }
    }
    if (this.joint === undefined || this.joint >= this.received) return undefined;
    return { bytes: bytes.subarray(Math.max(0, this.joint - begin)), isSeamless: true };
  }

  private isEnd({ type, size, timestamp }: FlvTagStart): boolean {
    const { tag } = this.end;
    return type === tag.type && size === tag.size && timestamp === tag.timestamp;
  }

  private get isLater(): boolean {
    const { timestamp = 0 } = this.firstKey ?? {};
    const missing = timestamp - this.end.tag.timestamp;
    // The sound that came last may belong in front of the last picture.
    return timestamp > this.lastKey && missing > 0 && missing < MAX_MISSING_MS;
  }
}
