import type { VideoFrameInfo } from "#player/pipeline";

/** Players round times: a picture counts as shown this many seconds before its time. */
const TOLERANCE_SEC = 0.001;

/** Leads from media times to the numbers of pictures and back, all in presentation order. */
export class FrameIndex {
  /** `times` holds the `pts` of each picture, in seconds. */
  constructor(private times: ArrayLike<number>) {}

  get totalVideoFrames(): number {
    return this.times.length;
  }

  /** For sources that tell about their pictures bit by bit. */
  update(frames: readonly VideoFrameInfo[]): void {
    const times = Array.isArray(this.times) ? this.times : Array.from(this.times);
    for (const { index, pts } of frames) times[index] = pts;
    this.times = times;
  }

  /** The picture on screen at that time; -1 when none is known. */
  timeToIndex(sec: number): number {
    let low = 0;
    let high = this.times.length - 1;
    while (low < high) {
      const middle = Math.ceil((low + high) / 2);
      if ((this.times[middle] ?? 0) - TOLERANCE_SEC <= sec) low = middle;
      else high = middle - 1;
    }
    return Math.min(low, high);
  }

  isIndexInRange(index: number): boolean {
    return index >= 0 && index < this.times.length;
  }

  /** -1 for a picture that isn't known. */
  indexToTime(index: number): number {
    return this.times[index] ?? -1;
  }

  getNextFramePTSByTime(sec: number): number {
    return this.indexToTime(this.timeToIndex(sec) + 1);
  }

  getPrevFramePTSByTime(sec: number): number {
    return this.indexToTime(this.timeToIndex(sec) - 1);
  }
}
