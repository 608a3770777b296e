import type { Logger } from "#logging";
import { concatBytes, type TrackType } from "#player/base";
import type { MediaSegment } from "#player/pipeline";
import { rangesOf, type TimeRange } from "../../context/buffered.ts";

const TAG = "mse";

/** Seconds behind the playhead that stay, and that there must be for any to go. */
const KEPT_BEHIND_SEC = 5;
const MIN_BEHIND_SEC = 10;

const BOX_HEADER_SIZE = 8;
/** "moof", the type of a fragment's first box. */
const MOOF = 0x6d6f6f66;

export interface QueuedSegment {
  segment: MediaSegment;
  /** MIME type of the track when it was last described in front of a segment. */
  mime: string;
}

interface Removal extends TimeRange {
  /** Up to here the browser has its orders, which take a moment. */
  orderedUntil: number;
}

/** One track on its way into the element: what waits, what is to be removed, and the source buffer. */
export class TrackBuffer {
  /** With its codec; empty while the track isn't described. */
  mime = "";
  buffer: SourceBuffer | undefined;
  /** Something was appended since the buffer was made or cleaned. */
  hasAppended = false;
  /** About the last append, for errors: counts all of them, and those since the codec changed. */
  readonly info = { sn: 0, subSn: 0, codec: "", start: 0, end: 0 };
  private queue: QueuedSegment[] = [];
  private queuedMime = "";
  /** Was in front of a segment that is gone; those after it need it. */
  private lostInit: Uint8Array | undefined;
  private removals: Removal[] = [];

  constructor(
    readonly type: TrackType,
    private readonly logger: Logger,
  ) {}

  use(buffer: SourceBuffer): void {
    this.buffer = buffer;
    this.hasAppended = false;
    Object.assign(this.info, { sn: 0, subSn: 0, codec: this.mime });
  }

  get isUpdating(): boolean {
    return this.buffer?.updating === true;
  }

  /** Empty once the browser has taken the buffer away. */
  get ranges(): TimeRange[] {
    try {
      return rangesOf(this.buffer?.buffered);
    } catch {
      return [];
    }
  }

  get next(): QueuedSegment | undefined {
    return this.queue[0];
  }

  get pendingNum(): number {
    return this.queue.length;
  }

  get pendingSec(): number {
    return this.queue.reduce((sum, { segment }) => sum + segment.endDTS - segment.startDTS, 0);
  }

  get pendingBytes(): number {
    return this.queue.reduce((sum, { segment }) => sum + segment.payload.byteLength, 0);
  }

  get hasRemovals(): boolean {
    return this.removals.length > 0;
  }

  /** It is buffered for a moment only. */
  isLeaving(sec: number): boolean {
    return this.removals.some(({ start, end }) => start <= sec && sec < end);
  }

  push(segment: MediaSegment): void {
    const { lostInit } = this;
    this.lostInit = undefined;
    const isDescribed = findInit(segment.payload)?.length !== 0;
    if (isDescribed || lostInit) this.queuedMime = this.mime;
    const mime = this.queuedMime;
    if (isDescribed || !lostInit) this.queue.push({ segment, mime });
    else {
      const payload = concatBytes([lostInit, segment.payload]);
      this.queue.push({ segment: { ...segment, payload }, mime });
    }
  }

  /** The segment won't come, but perhaps others that go on where it ends. */
  skip({ payload }: MediaSegment): void {
    const init = findInit(payload);
    if (init && init.length > 0) this.lostInit = init.slice();
  }

  dropNext(): void {
    this.queue.shift();
  }

  /** The next segment leaves the queue only once the browser has taken it. */
  append({ segment, mime }: QueuedSegment): void {
    const { buffer, info } = this;
    if (!buffer) return;
    const { startDTS: start, endDTS: end, payload, startPTS } = segment;
    if ("updateTimestampOffset" in segment && this.ranges.length === 0)
      buffer.timestampOffset = startPTS;
    buffer.appendBuffer(payload);
    this.dropNext();
    this.hasAppended = true;
    Object.assign(info, { start, end, codec: mime, sn: info.sn + 1, subSn: info.subSn + 1 });
  }

  /** Drops what waits or is buffered: from `start` on, or everything. */
  clean(start = 0, end = Number.POSITIVE_INFINITY): void {
    const kept = this.queue.findLastIndex(
      ({ segment }) => segment.startPTS > 0 && segment.startPTS < start,
    );
    for (const { segment } of this.queue.splice(kept + 1)) this.skip(segment);
    this.removals.push({ start, end, orderedUntil: start });
  }

  /** Makes room behind the playhead. */
  evict(currentTime: number): void {
    const [first] = this.ranges;
    if (!first || currentTime - first.start < MIN_BEHIND_SEC) return;
    const end = currentTime - KEPT_BEHIND_SEC;
    if (this.removals.at(-1)?.end !== end) this.removals.push({ start: 0, end, orderedUntil: 0 });
  }

  /**
   * Removes the next range that is due, and counts it. Answers whether nothing is left: buffers take
   * one order at a time.
   */
  removeNext(count: () => void): boolean {
    for (let task = this.removals[0]; task; task = this.removals[0]) {
      const { orderedUntil, end } = task;
      const range = this.ranges.find((range) => range.start < end && range.end > orderedUntil);
      if (this.isUpdating) return false;
      if (!range) {
        this.removals.shift();
        continue;
      }
      const part = { start: Math.max(range.start, orderedUntil), end: Math.min(range.end, end) };
      this.logger.i(TAG, "remove: ", part);
      task.orderedUntil = part.end;
      try {
        this.buffer?.remove(part.start, part.end);
        count();
      } catch (failure) {
        this.logger.i(TAG, "remove", failure);
      }
    }
    return true;
  }
}

/** What describes the track, in front of the first fragment; nothing for media without fragments. */
function findInit(payload: Uint8Array): Uint8Array | undefined {
  const view = new DataView(payload.buffer, payload.byteOffset, payload.byteLength);
  for (let offset = 0; offset + BOX_HEADER_SIZE <= payload.length; ) {
    if (view.getUint32(offset + 4) === MOOF) return payload.subarray(0, offset);
    offset += Math.max(BOX_HEADER_SIZE, view.getUint32(offset));
  }
  return undefined;
}
