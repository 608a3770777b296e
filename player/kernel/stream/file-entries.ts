import { AbstractDestroyable, KEvents, MediaBox } from "#player/base";
import type { KernelContext } from "../context/kernel-context.ts";
import { EntrySearch } from "./entry-search.ts";
import { FlvMarkReader, type Place } from "./flv-mark-reader.ts";
import type { MediaLoader } from "./media-loader.ts";

/** Bytes that have the last sound or picture of a file in them. */
const END_SIZE = 256 * 1024;

type EntriesContext = Pick<KernelContext, "evt" | "logger" | "mse" | "stat">;

/** Where an FLV file can be entered that doesn't list it, or not all of it. */
export class FileEntries extends AbstractDestroyable {
  /** Seconds; 0 while nobody knows. */
  private duration = 0;
  /** The time stamp, in seconds, at which the file begins for the viewer. */
  private zero: number | undefined;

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
    return box === MediaBox.flv && isLive === false && !isVeskSlice && !ignoresRanges && size > 0;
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

  /** Another file is read from now on. */
  reset(): void {
    this.duration = 0;
    this.zero = undefined;
  }

  /** Where the media came from that play at a time, by the key pictures that have come. */
  findPassed(keys: ReadonlyMap<number, number>, sec: number): Place {
    const start = { time: 0, position: 0 };
    return [...keys]
      .map(([timestamp, position]) => ({ time: timestamp / 1000 - (this.zero ?? 0), position }))
      .reduce((last, key) => (key.time > last.time && key.time <= sec ? key : last), start);
  }

  /** How to find a nearer entry than the one that is known; nothing where the list tells it. */
  searchFrom(
    entry: Place,
    sec: number,
    keys: ReadonlyMap<number, number>,
  ): EntrySearch | undefined {
    const { logger, stat } = this.context;
    const { keyframes } = stat;
    const usualDistance = entry.time / keyframes.length;
    const isLast = entry.time === keyframes.at(-1)?.time;
    if (!this.areFindable || !isLast) return undefined;
    if (sec - entry.time < 2 * usualDistance) return undefined;
    const end = { time: this.duration || Number.POSITIVE_INFINITY, position: this.loader.size };
    // Before anything was parsed, the first key picture tells when the file begins.
    const [firstKey = 0] = keys.keys();
    const zero = this.zero ?? firstKey / 1000;
    // File headers may promise pictures that never come.
    const createReader = () => new FlvMarkReader(logger, zero, keys.size > 0);
    return new EntrySearch(createReader, sec, entry, end);
  }

  /** Viewers only seek in what has an end. */
  private findEnd(): void {
    const reader = new FlvMarkReader(this.context.logger, this.zero ?? 0, true);
    this.loader.readEnd(END_SIZE, (bytes) => {
      this.duration = Math.max(0, ...reader.append(bytes).map(({ time }) => time));
      if (this.duration > 0) this.context.mse?.updateDuration(this.duration);
    });
  }
}
