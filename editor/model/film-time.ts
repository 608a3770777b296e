/**
 * Where moments of the film lie on the edited timeline. Word times, captions and everything that moves
 * with a cut are computed here.
 */

import { EPSILON } from "#draft";
import type { FilmClip, TimeRange, TrackModel } from "./track-model.ts";

/** A stretch of the film as the main track shows it; all in seconds. */
export interface FilmStretch {
  /** The part of the film. */
  film: TimeRange;
  /** Where it begins on the timeline. */
  start: number;
}

/** To the microsecond, so that the same edits always give the same numbers. */
export function roundTime(seconds: number): number {
  return Math.round(seconds * 1e6) / 1e6;
}

/** Whether two times are the same but for rounding. */
export function isNear(a: number | undefined, b: number): boolean {
  return a !== undefined && Math.abs(a - b) < 1e-4;
}

export function lengthOf({ startTime, endTime }: TimeRange): number {
  return endTime - startTime;
}

export function isSameRange(a: TimeRange, b: TimeRange): boolean {
  return a.startTime === b.startTime && a.endTime === b.endTime;
}

/** What the main track shows of the film, in the film's order. */
export function filmStretches(main: TrackModel["main"]): FilmStretch[] {
  return main
    .flat()
    .filter(isFilm)
    .map(({ base: { base } }) => ({
      film: base.clipRange,
      // As the ends are: what lies on the border of two clips would else lie on neither.
      start: roundTime(base.displayRange.startTime),
    }))
    .sort((a, b) => a.film.startTime - b.film.startTime);
}

export function isFilm(clip: FilmClip): boolean {
  return clip.type === "video";
}

export function isSameStretches(a: FilmStretch[], b: FilmStretch[]): boolean {
  return (
    a.length === b.length &&
    a.every(
      ({ film, start }, index) => start === b[index].start && isSameRange(film, b[index].film),
    )
  );
}

/**
 * Turns moments of the film into times of the timeline. A moment that was cut has the time of its cut.
 * Fastest when asked in the film's order.
 */
export function timelineClock(stretches: readonly FilmStretch[]): (filmTime: number) => number {
  let index = 0;
  return (filmTime) => {
    if (stretches.length === 0) return 0;
    if (filmTime < stretches[index].film.startTime) index = 0;
    while (index + 1 < stretches.length && stretches[index + 1].film.startTime <= filmTime) index++;
    const { film, start } = stretches[index];
    const shown = Math.min(Math.max(filmTime, film.startTime), film.endTime);
    return roundTime(start + shown - film.startTime);
  };
}

/** Where a stretch ends on the timeline. */
export function endOf({ film, start }: FilmStretch): number {
  return roundTime(start + lengthOf(film));
}

/** The moment of the film that the timeline shows at a time; nothing where it shows none. */
export function filmTimeAt(stretches: readonly FilmStretch[], time: number): number | undefined {
  const shown = stretches.find((stretch) => time >= stretch.start && time < endOf(stretch));
  return shown && roundTime(shown.film.startTime + time - shown.start);
}

/** What a stretch shows between two times of the timeline; nothing when they lie outside it. */
function partOf({ film, start }: FilmStretch, from: number, to: number): FilmStretch[] {
  const first = Math.max(from, start);
  const last = Math.min(to, endOf({ film, start }));
  if (last - first < EPSILON) return [];
  const toFilm = (time: number) => roundTime(film.startTime + time - start);
  return [{ film: { startTime: toFilm(first), endTime: toFilm(last) }, start: first }];
}

/** From time `t` on everything moves by `delta` seconds; below 0 it takes the place of what goes. */
export interface Shift {
  t: number;
  delta: number;
}

export function shiftStretches(stretches: FilmStretch[], { t, delta }: Shift): FilmStretch[] {
  const moved = ({ film, start }: FilmStretch) => ({ film, start: roundTime(start + delta) });
  if (delta >= 0) return stretches.map((stretch) => (stretch.start < t ? stretch : moved(stretch)));
  return stretches.flatMap((stretch) => [
    ...partOf(stretch, 0, t),
    ...partOf(stretch, t - delta, Number.POSITIVE_INFINITY).map(moved),
  ]);
}
