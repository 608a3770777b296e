import { findFragmentIndex } from "../source/find-fragment.ts";
import type { Fragment } from "../source/fragment.ts";
import type { PlaylistLevel } from "../source/level.ts";
import { placeLater } from "./level-helper.ts";

/** What a stream has to go on with: its time in seconds, and how a playlist may call it. */
interface Handover {
  sec: number;
  sn: number;
  date: number | null;
}

/** Which fragment of a level comes next, while the list may change under it. */
export class FragmentCursor {
  position = 0;
  private startSN = 0;
  private level: PlaylistLevel | undefined;
  private handover: Handover | undefined;

  /** A live list is given up. The one that follows counts time from its own beginning, and takes over ours. */
  leave(level: PlaylistLevel): void {
    const next = level.fragments[this.position];
    const last = level.fragments.at(-1);
    this.handover = {
      sec: timeOf(level, this.position),
      sn: typeof next?.sn === "number" ? next.sn : level.endSN + 1,
      date: (next ? next.programDateTime : last?.endProgramDateTime) ?? null,
    };
  }

  /** What takes over from the list that was given up hasn't been read since then. */
  get isTakingOver(): boolean {
    return this.handover !== undefined;
  }

  /** The list has changed. In a live one the first fragments go: the same one stays the next. */
  follow(level: PlaylistLevel): void {
    const { handover } = this;
    if (handover) dropOldPart(level);
    const counted = this.countIn(level);
    const next = handover ? takeOver(level, handover, counted) : counted;
    this.position = Math.max(0, next);
    this.settleIn(level);
  }

  /** The fragment that holds a time in seconds; the last one for a time after it. */
  seek(level: PlaylistLevel, sec: number): void {
    const { fragments } = level;
    const place = sec === 0 ? 0 : findFragmentIndex(fragments, sec);
    // Pictures or sound of it begin later: the fragment before holds those of that time.
    const isBeforeFirst = place > 0 && sec < (fragments[place]?.maxStartPTS ?? 0);
    const index = isBeforeFirst ? place - 1 : place;
    const isLate = sec >= (fragments[0]?.start ?? 0);
    if (index >= 0) this.position = index;
    else this.position = isLate ? Math.max(0, fragments.length - 1) : 0;
    // It may be one that time shift has kept.
    this.settleIn(level);
  }

  /** Steps over fragments that the playlist marks as missing. Answers whether there were any. */
  passGap({ fragments }: PlaylistLevel): boolean {
    const { position } = this;
    while (fragments[this.position]?.isGap) this.position++;
    return this.position > position;
  }

  /** Where the next fragment begins, in seconds. */
  startIn(level: PlaylistLevel): number {
    return timeOf(level, this.position);
  }

  /** How far a stream has come: what it loads now, or will load next. */
  frontier({ fragments }: PlaylistLevel, isLoading: boolean): Fragment | undefined {
    return fragments[isLoading ? this.position - 1 : this.position];
  }

  /** The position is one of this list from now on. */
  private settleIn(level: PlaylistLevel): void {
    this.handover = undefined;
    this.startSN = level.startSN;
    this.level = level;
  }

  /** Index of the next fragment by the numbers alone; below 0 for one that isn't listed any more. */
  private countIn(level: PlaylistLevel): number {
    const { startSN, fragments, live } = level;
    // The levels of a complete film may begin with different numbers.
    if (!live && level !== this.level) return this.position;
    const gone = startSN - this.startSN;
    // A list that is a little older goes back by less: here the encoder has begun to count anew.
    const isOther = -gone >= fragments.length;
    return isOther ? 0 : this.position - gone;
  }
}

/**
 * A list that time shift has kept may lack what was on air while another one was followed. What lies before
 * that has no place on the clock of the new part.
 */
function dropOldPart(level: PlaylistLevel): void {
  const { fragments } = level;
  const begin = fragments.findLastIndex(({ sn }, index) => {
    const before = fragments[index - 1]?.sn;
    return typeof before === "number" && sn !== before + 1;
  });
  if (begin <= 0) return;
  fragments.splice(0, begin);
  const [first] = fragments;
  if (typeof first?.sn === "number") level.startSN = first.sn;
}

/**
 * Moves a live list in time to where it goes on with the one before. Answers the index of its next
 * fragment, which is the `counted` one where neither date nor number tells.
 */
function takeOver(level: PlaylistLevel, { sec, sn, date }: Handover, counted: number): number {
  const first = timeOf(level, 0);
  const firstDate = level.fragments[0]?.programDateTime;
  const isDated = date && firstDate;
  const same = isDated ? placeOfDate(level, date) : level.placeOf(sn);
  const next = same >= 0 ? same : counted;
  let begin = sec - (timeOf(level, next) - first);
  if (isDated && same < 0) begin = sec + (firstDate - date) / 1000;
  placeLater(level, begin - first);
  return next;
}

/** Where a fragment begins, in seconds, even if it isn't listed yet, or not any more. */
function timeOf({ fragments, averagetargetduration = 0 }: PlaylistLevel, index: number): number {
  const listed = fragments[index];
  if (listed) return listed.start;
  if (index < 0) return (fragments[0]?.start ?? 0) + index * averagetargetduration;
  const end = fragments.at(-1)?.end ?? 0;
  return end + (index - fragments.length) * averagetargetduration;
}

/** Index of the fragment with about that date, which may be the next one to be listed; -1 for none. */
function placeOfDate(level: PlaylistLevel, date: number): number {
  const { fragments, averagetargetduration = 0 } = level;
  const dates = fragments.map(({ programDateTime }) => programDateTime);
  const distances = [...dates, fragments.at(-1)?.endProgramDateTime ?? null].map((entry) =>
    entry === null ? Number.POSITIVE_INFINITY : Math.abs(entry - date),
  );
  const nearest = Math.min(...distances);
  return nearest < (1000 * averagetargetduration) / 2 ? distances.indexOf(nearest) : -1;
}
