import { findFragmentIndex } from "../source/find-fragment.ts";
import type { Fragment } from "../source/fragment.ts";
import type { PlaylistLevel } from "../source/level.ts";

/** Which fragment of a level comes next, while the list may change under it. */
export class FragmentCursor {
  position = 0;
  private startSN = 0;

  /** The list has changed. In a live one the first fragments go: the same one stays the next. */
  follow({ startSN }: PlaylistLevel): void {
    this.position = Math.max(0, this.position - (startSN - this.startSN));
    this.startSN = startSN;
  }

  /** The fragment that holds a time in seconds; the last one for a time after it. */
  seek({ fragments }: PlaylistLevel, sec: number): void {
    const index = sec === 0 ? 0 : findFragmentIndex(fragments, sec);
    const isLate = sec >= (fragments[0]?.start ?? 0);
    this.position = index >= 0 ? index : isLate ? Math.max(0, fragments.length - 1) : 0;
  }

  /** How far a stream has come: what it loads now, or will load next. */
  frontier({ fragments }: PlaylistLevel, isLoading: boolean): Fragment | undefined {
    return fragments[isLoading ? this.position - 1 : this.position];
  }

  reset(): void {
    this.position = 0;
    this.startSN = 0;
  }
}
