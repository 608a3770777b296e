import type { Logger } from "#logging";
import { binarySearch } from "#player/base";
import type { YuvFrame } from "#player/pipeline";
import type { DroppedFrames } from "../contracts.ts";

const TAG = "yuv-cache";

const MIN_LIMIT = 50 * 1024 * 1024;
/** Assumed while there are no two pictures to tell. */
const DEFAULT_FRAME_MS = 1000 / 24;
/** Neighbours further apart than this are worth a line in the log. */
const STRANGE_GAP_MS = 1000;

/** Times in ms. */
export interface YuvCacheEntry {
  pts: number;
  /** When the next picture is due. */
  endPTS: number;
  size: number;
  /** Absent for a picture that the decoder has dropped. */
  yuv?: YuvFrame;
}

export enum PushStatus {
  OK = 0,
  /** The picture belongs before others: places in the cache have changed. */
  REORDER = 1,
}

/** The decoded pictures around the one that is shown, in order of time. */
export class YuvCache {
  private entries: YuvCacheEntry[] = [];
  private totalSize = 0;
  private position = -1;
  private limit = MIN_LIMIT;

  constructor(private readonly logger: Logger) {}

  init(size: number): void {
    this.limit = Math.max(MIN_LIMIT, size);
  }

  get current(): YuvCacheEntry | undefined {
    return this.entries[this.position];
  }

  /** Entries after the current one. */
  get remaining(): number {
    return this.entries.length - 1 - this.position;
  }

  get index(): number {
    return this.position;
  }

  /** A place outside the cache is ignored. */
  set index(index: number) {
    if (index >= 0 && index < this.entries.length) this.position = index;
  }

  push(yuv: YuvFrame): PushStatus {
    const { entries } = this;
    const { pts } = yuv.format;
    const size = yuv.y.bytes.length + yuv.u.bytes.length + yuv.v.bytes.length;
    const last = entries.at(-1);
    const endPTS = pts + this.frameDuration;
    entries.push({ pts, endPTS, size, yuv });
    this.totalSize += size;
    let status = PushStatus.OK;
    if (last) {
      this.noteGap(pts - last.pts);
      if (pts < last.pts) {
        this.sort();
        status = PushStatus.REORDER;
      } else {
        last.endPTS = pts;
      }
    }
    this.evict();
    return status;
  }

  /** Keeps the places of pictures that will never come. */
  decDropFrameInfo({ frames }: Pick<DroppedFrames, "frames">): void {
    const [first] = frames;
    if (!first) return;
    const last = this.entries.at(-1);
    if (last) {
      this.noteGap(first.pts - last.pts);
      last.endPTS = first.pts;
    }
    frames.forEach(({ pts }, index) => {
      this.entries.push({ pts, endPTS: frames[index + 1]?.pts ?? pts, size: 0 });
    });
    this.sort();
  }

  /** Of the picture that is due at that time; -1 when there is none. */
  ptsToIndex(time: number): number {
    const last = this.entries.at(-1);
    if (!last || time > last.endPTS) return -1;
    if (time === last.endPTS) return this.entries.length - 1;
    return binarySearch.searchIndex(this.entries, ({ pts, endPTS }) => {
      if (time < pts) return -1;
      return time < endPTS ? 0 : 1;
    });
  }

  /** The entry becomes the current one. */
  getFrameByIndex(index: number): YuvCacheEntry | undefined {
    this.index = index;
    return this.entries[index];
  }

  next(): YuvCacheEntry | undefined {
    return this.getFrameByIndex(this.position + 1);
  }

  /** The nearest place before that one with an earlier picture; -1 when there is none. */
  getLessPtsIdxThen(index: number): number {
    const entry = this.entries[index];
    if (!entry) return -1;
    let earlier = index - 1;
    while (earlier >= 0 && this.entries[earlier].pts >= entry.pts) earlier--;
    return earlier;
  }

  /** Whether a picture is missing there or later. */
  hasDropedAfterIdx(index: number): boolean {
    return this.entries.slice(Math.max(0, index)).some(({ yuv }) => !yuv);
  }

  reset(): void {
    this.entries = [];
    this.totalSize = 0;
    this.position = -1;
  }

  private get frameDuration(): number {
    const { entries } = this;
    if (entries.length < 2) return DEFAULT_FRAME_MS;
    return (entries[entries.length - 1].pts - entries[0].pts) / (entries.length - 1);
  }

  private noteGap(gap: number): void {
    if (gap <= 0 || gap >= STRANGE_GAP_MS) this.logger.w(TAG, "strange gap: ", gap);
  }

  /** The current entry stays the current one. */
  private sort(): void {
    const { entries, current } = this;
    if (entries.length < 2) return;
    entries.sort((a, b) => a.pts - b.pts);
    if (current) this.position = entries.indexOf(current);
    const { frameDuration } = this;
    entries.forEach((entry, index) => {
      entry.endPTS = entries[index + 1]?.pts ?? entry.pts + frameDuration;
    });
  }

  /** Only what was shown goes. */
  private evict(): void {
    let count = 0;
    while (this.totalSize >= this.limit && count < this.position)
      this.totalSize -= this.entries[count++].size;
    this.entries.splice(0, count);
    this.position -= count;
  }
}
