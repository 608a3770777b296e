import { AbstractDestroyable } from "#player/base";
import { rangesOf, type TimeRange } from "../context/buffered.ts";

/** What the media element alone tells: where it is, and what it holds. All times are seconds. */
export abstract class ElementView extends AbstractDestroyable {
  constructor(readonly video: HTMLMediaElement) {
    super();
  }

  get currentTime(): number {
    return this.video.currentTime;
  }

  get playbackRate(): number {
    return this.video.playbackRate;
  }

  get bufferedSt(): number {
    return this.ranges[0]?.start ?? -1;
  }

  get bufferedEnd(): number {
    return this.ranges.at(-1)?.end ?? 0;
  }

  get bufferedSec(): number {
    return Math.max(0, this.bufferedEnd - this.currentTime);
  }

  get mediaBufferedSec(): TimeRange {
    const { ranges } = this;
    return { start: ranges[0]?.start ?? 0, end: ranges.at(-1)?.end ?? 0 };
  }

  get bufferSliceNum(): number {
    return this.video.buffered.length;
  }

  isTimeinBuffered(sec: number): boolean {
    return this.currentBuffer(sec) !== undefined;
  }

  /** The end of a range no longer belongs to it. */
  currentBuffer(sec: number): TimeRange | undefined {
    return this.ranges.find(({ start, end }) => sec >= start && sec < end);
  }

  nextBuffer(sec: number): TimeRange | undefined {
    return this.ranges.find(({ start }) => start > sec);
  }

  private get ranges(): TimeRange[] {
    return rangesOf(this.video.buffered);
  }
}
