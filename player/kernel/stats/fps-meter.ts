/** The element's frame counters, or those of the software renderer. */
type FrameCounts = Pick<VideoPlaybackQuality, "totalVideoFrames" | "droppedVideoFrames">;

export interface FrameRates {
  /** Since the last `reset`. */
  decoded: number;
  dropped: number;
  /** Since the reading before. */
  decodedFPS: number;
  droppedFPS: number;
}

/** Turns frame counters into rates. */
export class FpsMeter {
  private last = { time: 0, total: 0, dropped: 0 };
  private readonly sums = { decoded: 0, dropped: 0 };

  /** What has been counted so far belongs to others. */
  reset(counts?: FrameCounts): void {
    const { totalVideoFrames: total = 0, droppedVideoFrames: dropped = 0 } = counts ?? {};
    this.last = { time: performance.now(), total, dropped };
    Object.assign(this.sums, { decoded: 0, dropped: 0 });
  }

  /** Nothing while no picture has ever been counted. */
  getFPS(counts: FrameCounts | undefined): FrameRates | undefined {
    if (!counts) return undefined;
    const { last, sums } = this;
    const { totalVideoFrames: total, droppedVideoFrames: dropped } = counts;
    const time = performance.now();
    if (total === 0) {
      this.last = { time, total: 0, dropped: 0 };
      return sums.decoded > 0 ? { ...sums, decodedFPS: 0, droppedFPS: 0 } : undefined;
    }
    const hasRestarted = total < last.total;
    const decodedNow = total - (hasRestarted ? 0 : last.total);
    const droppedNow = dropped - (hasRestarted ? 0 : last.dropped);
    const rate = (frames: number) =>
      last.time > 0 && time > last.time
        ? Math.round((frames * 1000 * 100) / (time - last.time)) / 100
        : 0;
    const rates = { decodedFPS: rate(decodedNow), droppedFPS: rate(droppedNow) };
    sums.decoded += decodedNow;
    sums.dropped += droppedNow;
    this.last = { time, total, dropped };
    return { ...sums, ...rates };
  }
}
