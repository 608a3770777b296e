/** Cutting stretches out of the main track and putting them back. Nothing given is changed. */

import { EPSILON } from "#draft";
import { ModelUtility } from "#editor-kernel/draft";
import { isFilm, isSameRange, lengthOf, roundTime } from "./film-time.ts";
import { type FilmClip, type TimeRange, type TrackClip, withSource } from "./track-model.ts";

/** The track without these stretches of the film, which come in order and apart from each other. */
export function cutFilm(track: readonly FilmClip[], cuts: readonly TimeRange[]): FilmClip[] {
  const kept = track.flatMap((clip) => {
    if (!isFilm(clip)) return clip;
    const { clipRange, id } = clip.base.base;
    const parts = subtract(clipRange, cuts);
    if (parts.length === 1 && parts[0] === clipRange) return clip;
    return parts.map((part, index) =>
      withFilm(clip, part, index === 0 ? id : ModelUtility.generateAssetId()),
    );
  });
  return closeGaps(kept);
}

/**
 * The track with these stretches of the film in their places again, as far as they are missing. A
 * stretch takes the settings of the clip before it, and becomes one with the clips that it continues.
 * `model` is the clip to make it from when the track is empty.
 */
export function restoreFilm(
  track: readonly FilmClip[],
  stretches: readonly TimeRange[],
  model?: FilmClip,
): FilmClip[] {
  const shown = track.filter(isFilm).map(({ base }) => base.base.clipRange);
  shown.sort((a, b) => a.startTime - b.startTime);
  const missing = stretches.flatMap((stretch) => subtract(stretch, shown));

  const restored: FilmClip[] = [];
  /** The clip that a stretch was just put into; it may go on with the clip that comes next. */
  let open: { clip: FilmClip; isNew: boolean } | undefined;

  const putBack = (film: TimeRange, pattern: FilmClip | undefined) => {
    const index = restored.findLastIndex(isFilm);
    const before = restored[index] ?? pattern;
    if (!before) return;
    if (index >= 0 && continues(before, film)) {
      const clip = withFilm(before, { ...before.base.base.clipRange, endTime: film.endTime });
      open = { clip, isNew: open?.clip === before && open.isNew };
      restored[index] = clip;
    } else {
      const isFree = index < 0 && !track.includes(before);
      const id = isFree ? before.base.base.id : ModelUtility.generateAssetId();
      open = { clip: withFilm(before, film, id), isNew: true };
      restored.push(open.clip);
    }
  };
  const goOn = (clip: FilmClip) => {
    const { id, clipRange } = clip.base.base;
    const before = open?.clip;
    if (!open || !before || before !== restored.at(-1)) return false;
    if (!continues(before, clipRange) || !isAlike(before, clip)) return false;
    const film = { ...before.base.base.clipRange, endTime: clipRange.endTime };
    restored[restored.length - 1] = withFilm(before, film, open.isNew ? id : undefined);
    return true;
  };

  let next = 0;
  for (const clip of track) {
    const from = isFilm(clip) ? clip.base.base.clipRange.startTime : 0;
    while (next < missing.length && missing[next].startTime < from) {
      putBack(missing[next], clip);
      next++;
    }
    if (!goOn(clip)) restored.push(clip);
    open = undefined;
  }
  for (const film of missing.slice(next)) putBack(film, model);
  return closeGaps(restored);
}

/** Lays the clips of a track one after the other; those in their places stay the same objects. */
export function closeGaps<Clip extends TrackClip>(track: readonly Clip[]): Clip[] {
  let time = 0;
  return track.map((clip) => {
    const { displayRange } = clip.base.base;
    const place = { startTime: time, endTime: roundTime(time + lengthOf(displayRange)) };
    time = place.endTime;
    return isSameRange(displayRange, place) ? clip : withSource(clip, { displayRange: place });
  });
}

/** The same clip over another part of the film; `closeGaps` gives it its place. */
function withFilm(clip: FilmClip, clipRange: TimeRange, id = clip.base.base.id): FilmClip {
  const displayRange = { startTime: 0, endTime: lengthOf(clipRange) };
  return withSource(clip, { id, clipRange, displayRange });
}

/** What is left of a range; the range itself when nothing is taken. Slivers go with what is taken. */
function subtract(range: TimeRange, taken: readonly TimeRange[]): TimeRange[] {
  const left: TimeRange[] = [];
  let { startTime } = range;
  for (let index = firstEndingAfter(taken, startTime); index < taken.length; index++) {
    const { startTime: from, endTime: to } = taken[index];
    if (from >= range.endTime) break;
    if (from - startTime >= EPSILON) left.push({ startTime, endTime: from });
    startTime = Math.max(startTime, to);
  }
  if (startTime === range.startTime) return [range];
  if (range.endTime - startTime >= EPSILON) left.push({ startTime, endTime: range.endTime });
  return left;
}

function firstEndingAfter(ranges: readonly TimeRange[], time: number): number {
  let low = 0;
  let high = ranges.length;
  while (low < high) {
    const middle = (low + high) >> 1;
    if (ranges[middle].endTime > time) high = middle;
    else low = middle + 1;
  }
  return low;
}

function continues(clip: FilmClip, film: TimeRange): boolean {
  return Math.abs(clip.base.base.clipRange.endTime - film.startTime) < EPSILON;
}

/** Whether two clips differ in nothing but their part of the film. */
function isAlike(a: FilmClip, b: FilmClip): boolean {
  const settings = ({ path, base }: FilmClip) => ({
    path,
    base: { ...base, base: base.base.path },
  });
  return isEqual(settings(a), settings(b));
}

function isEqual(a: unknown, b: unknown): boolean {
  if (Object.is(a, b)) return true;
  if (typeof a !== "object" || typeof b !== "object" || !a || !b) return false;
  const entries = Object.entries(a);
  const others = new Map(Object.entries(b));
  return (
    entries.length === others.size &&
    entries.every(([key, value]) => isEqual(value, others.get(key)))
  );
}
