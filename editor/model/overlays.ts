/** What lies over the film moves with it: B-roll, stickers, texts and sound effects. Music stays. */

import {
  endOf,
  type FilmStretch,
  filmTimeAt,
  isNear,
  lengthOf,
  roundTime,
  timelineClock,
} from "./film-time.ts";
import { MIN_CLIP_DURATION } from "./time-grid.ts";
import {
  type Home,
  type TimeRange,
  type TrackClip,
  type TrackModel,
  withSource,
} from "./track-model.ts";

type Overlays = Pick<TrackModel, "video" | "sticker" | "text" | "audio">;

/** Where a clip wants to lie. */
interface Wish {
  startTime: number;
  duration: number;
  /** The moment of the film that it starts with; nothing behind the film's end. */
  filmTime: number | undefined;
  /** That moment is no longer shown. */
  isCut: boolean;
}

/**
 * Moves the overlays from where the film showed their moments before to where it shows them now.
 * `filmTimes`, by asset id, hold for clips that lie on a cut, where their place can't tell the moment.
 */
export function followFilm(
  overlays: Overlays,
  before: readonly FilmStretch[],
  after: readonly FilmStretch[],
  filmTimes: ReadonlyMap<number, number> = new Map(),
): Overlays {
  const clockBefore = timelineClock(before);
  const clock = timelineClock(after);
  const lengthened = lengthOfFilm(after) - lengthOfFilm(before);

  const filmTimeOf = (clip: TrackClip) => {
    const home = homeOf(clip);
    if (home) return home.filmTime;
    const { id, displayRange } = clip.base.base;
    const known = filmTimes.get(id);
    const isOnCut = known !== undefined && isNear(clockBefore(known), displayRange.startTime);
    return isOnCut ? known : filmTimeAt(before, displayRange.startTime);
  };
  const wishOf = (clip: TrackClip, index: number, track: TrackClip[]): Wish => {
    const { displayRange } = clip.base.base;
    // A shortened clip gets its length back when its neighbour moves away, not when that is deleted.
    const isHeld = isNear(track[index + 1]?.base.base.displayRange.startTime, displayRange.endTime);
    const fullDuration = isHeld ? homeOf(clip)?.duration : undefined;
    const duration = fullDuration || roundTime(lengthOf(displayRange));
    const filmTime = filmTimeOf(clip);
    if (filmTime === undefined) {
      const startTime = roundTime(displayRange.startTime + lengthened);
      return { startTime, duration, filmTime, isCut: false };
    }
    const startTime = clock(filmTime);
    const isCut = !isNear(filmTimeAt(after, startTime), filmTime);
    return { startTime, duration, filmTime, isCut };
  };
  const follow = <Clip extends TrackClip>(tracks: Clip[][]) =>
    keepSame(
      tracks,
      tracks.map((track) => arrange(track, track.map(wishOf))),
    );
  return {
    video: follow(overlays.video),
    sticker: follow(overlays.sticker),
    text: follow(overlays.text),
    audio: follow(overlays.audio),
  };
}

/** Puts the clips of a track where they want to lie; one that would run into the next ends there. */
function arrange<Clip extends TrackClip>(track: Clip[], wishes: Wish[]): Clip[] {
  let free = 0;
  const arranged = track.map((clip, index) => {
    const { filmTime, duration, isCut, startTime: wished } = wishes[index];
    const startTime = Math.max(wished, free);
    const next = wishes[index + 1]?.startTime ?? Number.POSITIVE_INFINITY;
    const length = Math.min(duration, Math.max(next - startTime, MIN_CLIP_DURATION));
    const movedTo = { startTime, endTime: roundTime(startTime + length) };
    free = movedTo.endTime;
    const isHome = !isCut && startTime === wished && length === duration;
    return isHome || filmTime === undefined
      ? place(clip, movedTo)
      : place(clip, movedTo, { filmTime, duration, movedTo });
  });
  return keepSame(track, arranged);
}

function place<Clip extends TrackClip>(clip: Clip, range: TimeRange, home?: Home): Clip {
  const { displayRange, clipRange } = clip.base.base;
  if (isNearRange(displayRange, range) && !home && !clip.home) return clip;
  const change = lengthOf(range) - lengthOf(displayRange);
  const source = {
    displayRange: range,
    clipRange: isNear(change, 0)
      ? clipRange
      : { ...clipRange, endTime: roundTime(clipRange.endTime + change) },
  };
  return { ...withSource(clip, source), home };
}

/** What the clip remembers, unless the user has placed it since. */
function homeOf({ home, base }: TrackClip): Home | undefined {
  return home && isNearRange(home.movedTo, base.base.displayRange) ? home : undefined;
}

function isNearRange(a: TimeRange, b: TimeRange): boolean {
  return isNear(a.startTime, b.startTime) && isNear(a.endTime, b.endTime);
}

function lengthOfFilm(stretches: readonly FilmStretch[]): number {
  return Math.max(0, ...stretches.map(endOf));
}

/** The old list when the new one holds the same, so that nothing is drawn again. */
function keepSame<Item>(old: Item[], items: Item[]): Item[] {
  return items.every((item, index) => item === old[index]) ? old : items;
}
