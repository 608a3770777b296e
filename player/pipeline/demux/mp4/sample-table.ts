import type { KeyframeEntry } from "../../records/payloads.ts";
import type { SampleAuxiliaryInfo } from "../../records/samples.ts";
import type { LoadedBox } from "./boxes.ts";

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
}

/** Numbers kept for each sample, in the order in which they lie in `SampleTable.rows`. */
const WIDTH = 5;

/**
 * Where the samples of a track lie, in decode order. A film has hundreds of thousands, so they are
 * rows of numbers.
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
  private rows = new Float64Array(0);
  private encryption: (SampleAuxiliaryInfo | undefined)[] = [];

  get hasPending(): boolean {
    return this.cursor < this.length;
  }

  /** When the last sample is over; nothing without samples. */
  get end(): number | undefined {
    const last = this.at(this.length - 1);
    return last && last.dts + last.duration;
  }

  push({ dts, cts, duration, start, size, auxiliaryInfo }: Mp4SampleRef): void {
    const at = this.length * WIDTH;
    if (at === this.rows.length) this.reserve(Math.max(64, 2 * this.length));
    const { rows } = this;
    rows[at] = dts;
    rows[at + 1] = cts;
    rows[at + 2] = duration;
    rows[at + 3] = start;
    rows[at + 4] = size;
    if (auxiliaryInfo) this.encryption[this.length] = auxiliaryInfo;
    this.length++;
    this.size += size;
  }

  /** Makes room for so many samples in all. */
  reserve(count: number): void {
    const rows = new Float64Array(count * WIDTH);
    rows.set(this.rows);
    this.rows = rows;
  }

  /** Drops the samples of fragments. */
  clear(): void {
    this.length = this.listed;
    this.cursor = this.listed;
    this.encryption.length = Math.min(this.encryption.length, this.listed);
  }

  /** Nothing behind the last sample. */
  at(index: number): Mp4SampleRef | undefined {
    if (index < 0 || index >= this.length) return undefined;
    const [dts, cts, duration, start, size] = this.rows.subarray(index * WIDTH);
    return { dts, cts, duration, start, size, auxiliaryInfo: this.encryption[index] };
  }

  dtsAt(index: number): number {
    return this.rows[index * WIDTH];
  }

  ptsAt(index: number): number {
    return this.rows[index * WIDTH] + this.rows[index * WIDTH + 1];
  }

  startAt(index: number): number {
    return this.rows[index * WIDTH + 3];
  }

  endAt(index: number): number {
    return this.rows[index * WIDTH + 3] + this.rows[index * WIDTH + 4];
  }

  /** Moves all samples in time. */
  shift(offset: number): void {
    for (let at = 0; at < this.length * WIDTH; at += WIDTH) this.rows[at] += offset;
  }

  /** Moves the samples from an index on in the source. */
  place(from: number, to: number, offset: number): void {
    for (let index = from; index < to; index++) this.rows[index * WIDTH + 3] += offset;
  }

  /** The sample whose bytes hold the position, or the first one behind it; `length` without one. */
  indexAtPosition(position: number): number {
    return this.findFirst((index) => this.endAt(index) > position);
  }

  /** The last sample that is not decoded after a time in seconds. */
  indexAtTime(seconds: number, timescale: number): number {
    return Math.max(this.findFirst((index) => this.dtsAt(index) / timescale > seconds) - 1, 0);
  }

  /** The first sample at or after a time in seconds; `length` without one. */
  firstFrom(seconds: number, timescale: number): number {
    return this.findFirst((index) => this.dtsAt(index) / timescale >= seconds);
  }

  /** Binary search for the first index that passes a test which all later ones pass as well. */
  private findFirst(passes: (index: number) => boolean): number {
    let low = 0;
    let high = this.length;
    while (low < high) {
      const middle = (low + high) >>> 1;
      if (passes(middle)) high = middle;
      else low = middle + 1;
    }
    return low;
  }
}
