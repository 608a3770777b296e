import type { Logger } from "#logging";
import { AbstractDestroyable, KEvents, MediaBox } from "#player/base";
import type { KernelContext } from "../context/kernel-context.ts";
import { EntrySearch, type MarkReader, type Place } from "./entry-search.ts";
import { FlvMarkReader } from "./flv-mark-reader.ts";
import type { MediaLoader } from "./media-loader.ts";
import { TsMarkReader } from "./ts-mark-reader.ts";

/** By the source's container. `zero` is the time stamp, in seconds, at which it begins for the viewer. */
const readers: Partial<Record<MediaBox, (logger: Logger, zero: number) => MarkReader>> = {
  [MediaBox.flv]: (logger, zero) => new FlvMarkReader(logger, zero),
  [MediaBox.ts]: (_, zero) => new TsMarkReader(zero),
};

/** Bytes that have the last sound or picture of a file in them. */
const END_SIZE = 256 * 1024;

type EntriesContext = Pick<KernelContext, "evt" | "logger" | "mse" | "stat">;

/** Where a file can be entered that doesn't list it, or not all of it: FLV, and transport streams. */
export class FileEntries extends AbstractDestroyable {
  /** Seconds; 0 while nobody knows. */
  private duration = 0;
  private zero: number | undefined;
  /** The first time stamp that was read: nearly the same, and known earlier. */
  private firstStamp: number | undefined;

  constructor(
    private readonly context: EntriesContext,
    private readonly loader: Pick<MediaLoader, "ended" | "ignoresRanges" | "readEnd" | "size">,
  ) {
    super();
    const bus = context.evt.as("stream");
    this.owned.push(
      bus.on(KEvents.PARSING_DATA, ({ expired, segments: [first] }) => {
        if (expired || !first || this.zero !== undefined) return;
        this.zero = first.originFirstDTS - first.startDTS;
        this.describe(this.duration);
        if (this.duration === 0 && this.areFindable && !loader.ended()) this.findEnd();
      }),
    );
  }

  /** Whether they are found by reading here and there. */
  get areFindable(): boolean {
    const { box, isLive, isVeskSlice } = this.context.stat;
    const { ignoresRanges, size } = this.loader;
    return box in readers && isLive === false && !isVeskSlice && !ignoresRanges && size > 0;
  }

  /** What the file says of itself is known. */
  describe(duration = 0): void {
    this.duration = duration;
    if (this.context.stat.keyframes.length === 0 && this.areFindable) this.forgetList();
  }

  /** The file's own list is wrong, or missing. Its beginning is an entry. */
  forgetList(): void {
    this.context.stat.keyframes = [{ time: 0, position: 0 }];
  }

  /** Takes what the file begins with, before anything is looked for in it. */
  readStart(bytes: Uint8Array): void {
    if (this.firstStamp !== undefined) return;
    const { logger, stat } = this.context;
    this.firstStamp = readers[stat.box]?.(logger, 0).append(bytes)[0]?.time ?? 0;
  }

  /** Another file is read from now on. */
  reset(): void {
    this.duration = 0;
    this.zero = undefined;
    this.firstStamp = undefined;
  }

  /** How to find a nearer entry than the one that is known; nothing where the list tells it. */
  searchFrom(entry: Place, sec: number): EntrySearch | undefined {
    const { logger, stat } = this.context;
    const { box, keyframes } = stat;
    const createReader = readers[box];
    const usualDistance = entry.time / keyframes.length;
    const isLast = entry.time === keyframes.at(-1)?.time;
    if (!createReader || !this.areFindable || !isLast) return undefined;
    if (sec - entry.time < 2 * usualDistance) return undefined;
    const end = { time: this.duration || Number.POSITIVE_INFINITY, position: this.loader.size };
    return new EntrySearch(
      () => createReader(logger, this.zero ?? this.firstStamp ?? 0),
      sec,
      entry,
      end,
    );
  }

  /** Viewers only seek in what has an end. */
  private findEnd(): void {
    const { logger, stat } = this.context;
    const reader = readers[stat.box]?.(logger, this.zero ?? 0);
    this.loader.readEnd(END_SIZE, (bytes) => {
      const times = reader?.append(bytes).map(({ time }) => time) ?? [];
      this.duration = Math.max(0, ...times);
      if (this.duration > 0) this.context.mse?.updateDuration(this.duration);
    });
  }
}
