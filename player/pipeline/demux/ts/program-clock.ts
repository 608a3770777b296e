import { MAX_TIME_DISTANCE, type Pes, PTS_RANGE } from "./pes.ts";

/**
 * The clock that sound and pictures of a program share. Its time stamps begin anew every 26.5 hours; here
 * they go on.
 */
export class ProgramClock {
  /** The time stamp read last, and what those of its round lack. */
  private last: number | undefined;
  private shift = 0;

  reset(): void {
    this.last = undefined;
    this.shift = 0;
  }

  /** Packets without times go on where the one before ended. */
  unwrap({ times, payload }: Pes): Pes {
    if (!times) return { payload };
    const shift = this.shiftOf(times.dts);
    const { pts, dts } = times;
    return { times: { ...times, pts: pts + shift, dts: dts + shift }, payload };
  }

  private shiftOf(time: number): number {
    const { last = time } = this;
    // The other stream is ahead, and has begun the next round.
    if (runsOver(time, last)) return this.shift - PTS_RANGE;
    if (runsOver(last, time)) this.shift += PTS_RANGE;
    this.last = time;
    return this.shift;
  }
}

/** A clock that goes back from anywhere else was set anew, as joined recordings do it. */
function runsOver(before: number, after: number): boolean {
  return before > PTS_RANGE - MAX_TIME_DISTANCE && after < MAX_TIME_DISTANCE;
}
