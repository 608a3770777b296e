/** Samples of which one is decoded after the other, each as long after the one before. */
interface EqualSamples {
  dts: number;
  duration: number;
  count: number;
}

/** Source buffers want samples to last a while: a millisecond, in the timescale of their track. */
export function shortestDuration(timescale: number): number {
  return Math.ceil(timescale / 1000);
}

/**
 * Tells when samples are decoded that follow each other. Those that are too short, as some in films of
 * slow motion, are drawn out, and the next longer ones make up for it: else pictures would fall ever
 * further behind the sound.
 */
export class SampleClock {
  private readonly shortest: number;

  /**
   * `time` is when the next sample is decoded, in the timescale of the track, and `delay` by how much that
   * is later than written.
   */
  constructor(
    private time: number,
    timescale: number,
    private delay = 0,
  ) {
    this.shortest = shortestDuration(timescale);
  }

  /** Takes samples that are written to last equally long: all of them, or the first if that differs. */
  take(written: number, count = 1): EqualSamples {
    const isMakingUp = this.delay > 0 && written > this.shortest;
    const taken = isMakingUp ? 1 : count;
    const duration = Math.max(written - this.delay, this.shortest);
    const dts = this.time;
    this.time += duration * taken;
    this.delay += (duration - written) * taken;
    return { dts, duration, count: taken };
  }
}
