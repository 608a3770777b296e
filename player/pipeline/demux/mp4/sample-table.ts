import type { KeyframeEntry } from "../../records/payloads.ts";
import type { SampleAuxiliaryInfo } from "../../records/samples.ts";
import type { LoadedBox } from "./boxes.ts";
import { DecodeTimes } from "./decode-times.ts";
import { SampleClock, shortestDuration } from "./sample-clock.ts";

/** How many pictures are decoded at most in front of one that is shown before them. */
const MAX_REORDERING = 16;

/** Times count in the track's timescale. */
export interface Mp4SampleRef {
  dts: number;
  /** Composition offset: `pts` - `dts`. */
  cts: number;
  duration: number;
  /** Byte position in the source. */
  start: number;
  size: number;
  auxiliaryInfo?: SampleAuxiliaryInfo;
  /** Which of the track's descriptions says how it is coded, from 1; absent where there is one. */
  description?: number;
}

/** When samples that follow each other are decoded, in the timescale of their track. */
export interface SampleSpan {
  start: number;
  /** The last of them. */
  last: number;
  /** Where that is over. */
  end: number;
}

/** The samples that a movie lists, column by column. */
export interface ListedSamples {
  /** Runs of samples that last equally long. The last one goes on for ever. */
  durations: { counts: ArrayLike<number>; values: ArrayLike<number> };
  /** Composition offsets. */
  offsets: Int32Array;
  /** Byte positions in the source. */
  starts: Float64Array;
  sizes: Uint32Array;
  /** Indexes of the samples at which decoding can start. */
  keys: number[];
  /** Empty for clear samples. */
  encryption: (SampleAuxiliaryInfo | undefined)[];
  /** Empty where all samples share one. */
  descriptions: Uint32Array;
}

/**
 * Where the samples of a track lie, in decode order. A film has hundreds of thousands, so they are
 * columns of numbers.
 */
export class Mp4SampleTable {
  /** How the samples are coded. */
  description: LoadedBox[] = [];
  keyframes: KeyframeEntry[] = [];
  /** Bytes of all samples. */
  size = 0;
  /** Seconds. */
  duration = 0;
  /** Video only. */
  fps = 0;
  /** The next sample to take. */
  cursor = 0;

  length = 0;
  /** Samples that the movie lists itself. Those of its fragments follow, and come and go. */
  listed = 0;
  private readonly times = new DecodeTimes();
  private offsets: Int32Array = new Int32Array(0);
  private starts: Float64Array = new Float64Array(0);
  private sizes: Uint32Array = new Uint32Array(0);
  private encryption: (SampleAuxiliaryInfo | undefined)[] = [];
  private descriptions: Uint32Array = new Uint32Array(0);

  get hasPending(): boolean {
    return this.cursor < this.length;
  }

  /** Of the samples from an index on; nothing without any. */
  spanFrom(index: number): SampleSpan | undefined {
    const last = this.at(this.length - 1);
    if (!last || index >= this.length) return undefined;
    return { start: this.dtsAt(index), last: last.dts, end: last.dts + last.duration };
  }

  /** Takes what the movie lists, from the time on that shows the first picture at 0. */
  list({ durations, ...columns }: ListedSamples, timescale: number): void {
    const { counts, values } = durations;
    this.offsets = columns.offsets;
    this.starts = columns.starts;
    this.sizes = columns.sizes;
    this.encryption = columns.encryption;
    this.descriptions = columns.descriptions;
    this.length = this.sizes.length;
    for (let i = 0; i < this.length; i++) this.size += this.sizes[i];

    const clock = new SampleClock(0 - (this.offsets[0] ?? 0), timescale);
    let left = this.length;
    for (let run = 0; left > 0; run++) {
      let count = run + 1 < counts.length ? Math.min(counts[run], left) : left;
      left -= count;
      while (count > 0) {
        const next = clock.take(values[run], count);
        this.times.push(next.dts, next.duration, next.count);
        count -= next.count;
      }
    }
  }

  push({ dts, cts, duration, start, size, auxiliaryInfo }: Mp4SampleRef): void {
    const index = this.length;
    if (index === this.starts.length) this.reserve(Math.max(64, 2 * index));
    this.times.push(dts, duration);
    this.offsets[index] = cts;
    this.starts[index] = start;
    this.sizes[index] = size;
    if (auxiliaryInfo) this.encryption[index] = auxiliaryInfo;
    this.length++;
    this.size += size;
  }

  /** Drops the samples of fragments. */
  clear(): void {
    this.length = this.listed;
    this.times.truncate(this.listed);
    this.cursor = this.listed;
    this.encryption.length = Math.min(this.encryption.length, this.listed);
  }

  /** Where the source holds nothing more of the track. */
  get byteEnd(): number {
    let end = 0;
    for (let i = 0; i < this.length; i++) end = Math.max(end, this.endAt(i));
    return end;
  }

  /** Nothing behind the last sample. */
  at(index: number): Mp4SampleRef | undefined {
    if (index < 0 || index >= this.length) return undefined;
    return {
      dts: this.times.at(index),
      cts: this.offsets[index],
      duration: this.times.durationAt(index),
      start: this.starts[index],
      size: this.sizes[index],
      auxiliaryInfo: this.encryption[index],
      description: this.descriptions[index],
    };
  }

  dtsAt(index: number): number {
    return this.times.at(index);
  }

  ptsAt(index: number): number {
    return this.times.at(index) + this.offsets[index];
  }

  /** When the samples are presented, in decode order, as seconds since an origin. */
  listPts(timescale: number, origin: number): Float64Array {
    const times = this.times.list();
    const { offsets } = this;
    for (let i = 0; i < times.length; i++) times[i] = (times[i] + offsets[i]) / timescale - origin;
    return times;
  }

  startAt(index: number): number {
    return this.starts[index];
  }

  endAt(index: number): number {
    return this.starts[index] + this.sizes[index];
  }

  /** Moves all samples in time. */
  shift(offset: number): void {
    this.times.shift(offset);
  }

  /** Leaves out what is presented behind a time, but for pictures that earlier ones are made from. */
  cutAt(end: number, timescale: number): void {
    const moment = shortestDuration(timescale);
    const isBehind = (index: number) => this.ptsAt(index) > end - moment;
    let index = this.length - 1;
    while (index >= 0 && isBehind(index)) index--;
    const last = this.at(index);
    if (!last) return;
    this.times.truncate(index);
    this.times.push(last.dts, Math.min(last.duration, end - last.dts - last.cts));
    this.length = index + 1;

    const first = Math.max(0, this.length - MAX_REORDERING);
    const indexes = Array.from({ length: this.length - first }, (_, i) => first + i);
    const hidden = indexes.filter(isBehind);
    const shown = indexes.filter((index) => !isBehind(index));
    // They are there for a moment in front of the last picture, where nobody sees them.
    let pts = Math.max(...shown.map((index) => this.ptsAt(index)));
    for (const index of hidden) {
      pts -= moment;
      this.offsets[index] = pts - this.dtsAt(index);
    }
  }

  /** Moves the samples from an index on in the source. */
  place(from: number, to: number, offset: number): void {
    for (let index = from; index < to; index++) this.starts[index] += offset;
  }

  /** The sample whose bytes hold the position, or the first one behind it; `length` without one. */
  indexAtPosition(position: number, guess = 0): number {
    return this.findFirst((index) => this.endAt(index) > position, guess);
  }

  /** The first sample at or after a time in seconds; `length` without one. */
  firstFrom(seconds: number, timescale: number, guess = 0): number {
    return this.findFirst((index) => this.dtsAt(index) / timescale >= seconds, guess);
  }

  /** Makes room for so many samples in all. */
  private reserve(count: number): void {
    const { offsets, starts, sizes } = this;
    this.offsets = new Int32Array(count);
    this.starts = new Float64Array(count);
    this.sizes = new Uint32Array(count);
    this.offsets.set(offsets);
    this.starts.set(starts);
    this.sizes.set(sizes);
  }

  /**
   * Searches for the first index that passes a test which all later ones pass as well: from a guess
   * outwards, then in halves.
   */
  private findFirst(passes: (index: number) => boolean, guess = 0): number {
    let low = Math.max(0, Math.min(guess, this.length));
    let high = low;
    for (let step = 1; low > 0 && passes(low - 1); step *= 2) {
      high = low - 1;
      low = Math.max(0, high - step);
    }
    for (let step = 1; high < this.length && !passes(high); step *= 2) {
      low = high + 1;
      high = Math.min(this.length, low + step);
    }
    while (low < high) {
      const middle = (low + high) >>> 1;
      if (passes(middle)) high = middle;
      else low = middle + 1;
    }
    return low;
  }
}
