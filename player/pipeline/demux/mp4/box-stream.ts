import { type ChunkQueue, readAscii, readUint32 } from "#player/base";
import { Mp4BoxReader } from "./box-reader.ts";
import type { LoadedBox, Mp4Box } from "./boxes.ts";

const HEAD_SIZE = 8;
const LONG_HEAD_SIZE = 16;

/** The outermost boxes of a source, while its bytes are still arriving. */
export class BoxStream {
  /** Of the next unread byte. */
  position = 0;
  private open: { head: Mp4Box; end: number } | undefined;

  constructor(private readonly queue: ChunkQueue) {}

  /** The next bytes begin a box, and count from 0. */
  reset(): void {
    this.position = 0;
    this.open = undefined;
  }

  /**
   * The box whose payload comes next; nothing until its header is there. A box without a size goes
   * on to the end of the source.
   */
  openBox(): Mp4Box | undefined {
    if (this.open) return this.open.head;
    const bytes = this.queue.peekView(LONG_HEAD_SIZE) ?? this.queue.peekView(HEAD_SIZE);
    if (!bytes || (readUint32(bytes) === 1 && bytes.length < LONG_HEAD_SIZE)) return undefined;
    const { size, headSize, name } = Mp4BoxReader.readBox(bytes) ?? {
      size: Number.POSITIVE_INFINITY,
      headSize: HEAD_SIZE,
      name: readAscii(bytes, 4, 4),
    };
    this.open = { head: { size, headSize, name }, end: this.position + size };
    this.skipTo(this.position + headSize);
    return this.open.head;
  }

  /** The open box with its payload, once that is there. It is closed then. */
  takeBox(): LoadedBox | undefined {
    const data = this.open && this.take(this.open.end - this.position);
    if (!this.open || !data) return undefined;
    const box = { ...this.open.head, data };
    this.open = undefined;
    return box;
  }

  /** Drops the payload of the open box as far as it is there. Answers whether the box is over. */
  skipBox(): boolean {
    if (this.open && !this.skipTo(this.open.end)) return false;
    this.open = undefined;
    return true;
  }

  /** Leaves the payload to others. */
  closeBox(): void {
    this.open = undefined;
  }

  take(count: number): Uint8Array | undefined {
    const bytes = this.queue.getView(count);
    if (bytes) this.position += count;
    return bytes;
  }

  /** Drops bytes up to a position, as far as they are there. Answers whether it is reached. */
  skipTo(position: number): boolean {
    const count = Math.min(position - this.position, this.queue.unreadLen);
    if (count > 0) {
      this.queue.skip(count);
      this.position += count;
    }
    return this.position >= position;
  }
}
