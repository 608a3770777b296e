import { speedOf } from "./abr-algorithm.ts";

/** So many of the latest fragments have a say in whether a higher level will last. */
const COUNT = 3;

interface Download {
  byteLength: number;
  /** ms. */
  time: number;
}

/** Where a higher level would begin. */
interface Outlook {
  /** Seconds that the buffer lasts. */
  remaining: number;
  /** Seconds of media in a fragment. */
  duration: number;
  playbackRate: number;
}

/** How fast the latest fragments came. */
export class RecentSpeeds {
  private downloads: Download[] = [];
  private count = 0;

  add(download: Download): void {
    this.count++;
    // The first one was small, and its connection still gathered speed: it counts until there is another.
    if (this.count === 2) this.downloads = [];
    this.downloads = [...this.downloads, download].slice(-COUNT);
  }

  /**
   * Whether a level of this bitrate, in kbit/s, would stay: the fragments carry it together, and the
   * buffer outlasts the slowest of them, should the next one be as slow.
   */
  carry(bitrate: number, { remaining, duration, playbackRate }: Outlook): boolean {
    const needed = bitrate * playbackRate;
    const byteLength = this.downloads.reduce((sum, each) => sum + each.byteLength, 0);
    const time = this.downloads.reduce((sum, each) => sum + each.time, 0);
    if (speedOf(byteLength, time) <= needed) return false;
    const slowest = Math.min(...this.downloads.map((each) => speedOf(each.byteLength, each.time)));
    return slowest > needed || remaining >= (bitrate * duration) / slowest + duration;
  }
}
