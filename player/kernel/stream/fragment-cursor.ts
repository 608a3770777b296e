import { findFragmentIndex } from "../source/find-fragment.ts";
import type { Fragment } from "../source/fragment.ts";
import type { PlaylistLevel } from "../source/level.ts";

/** Which fragment of a level comes next, while the list may change under it. */
export class FragmentCursor {
  position = 0;
  private startSN = 0;
  private level: PlaylistLevel | undefined;

  /** The list has changed. In a live one the first fragments go: the same one stays the next. */
  follow(level: PlaylistLevel): void {
    const { startSN, fragments, live } = level;
    // The levels of a complete film may begin with different numbers.
    if (live || level === this.level) {
      const gone = startSN - this.startSN;
      // A list that is a little older goes back by less: here the encoder has begun to count anew.
      const isOther = -gone >= fragments.length;
      this.position = isOther ? 0 : Math.max(0, this.position - gone);
    }
    this.startSN = startSN;
    this.level = level;
  }

  /** The fragment that holds a time in seconds; the last one for a time after it. */
  seek({ fragments }: PlaylistLevel, sec: number): void {
    const index = sec === 0 ? 0 : findFragmentIndex(fragments, sec);
    const isLate = sec >= (fragments[0]?.start ?? 0);
    this.position = index >= 0 ? index : isLate ? Math.max(0, fragments.length - 1) : 0;
  }

  /** Where the next fragment begins, in seconds, even if it isn't listed yet. */
  startIn({ fragments }: PlaylistLevel): number {
    const next = fragments[this.position];
    const { start = 0, duration = 0 } = next ?? fragments.at(-1) ?? {};
    return next ? start : start + duration;
  }

  /** How far a stream has come: what it loads now, or will load next. */
  frontier({ fragments }: PlaylistLevel, isLoading: boolean): Fragment | undefined {
    return fragments[isLoading ? this.position - 1 : this.position];
  }

  reset(): void {
    this.position = 0;
    this.startSN = 0;
    this.level = undefined;
  }
}
