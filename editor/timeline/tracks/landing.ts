/** Where a dragged clip comes to lie. Times are seconds, lengths pixels. */

import type { ClipPlace } from "../../edits/clip-edits.ts";
import { lengthOf, roundTime } from "../../model/film-time.ts";
import type { TimeRange, TrackClip, TrackModel } from "../../model/track-model.ts";
import { trackKinds, tracksOf } from "../../model/track-model.ts";
import { isFrontOnTop, type Row, type RowKind } from "./rows.ts";

/** Where a dragged clip would come to lie. */
export interface Landing extends ClipPlace {
  /** Of the row, or where the new one is put in; in pixels from the top of the list. */
  top: number;
}

/** Near the edge of a row, a clip gets a new track there. */
const EDGE = 8;

/** Start and end of every other clip, at which a dragged one may line up. */
export function guidesFor(model: TrackModel, dragged: TrackClip): number[] {
  return trackKinds.flatMap((kind) =>
    tracksOf(model, kind).flatMap((track) =>
      track.flatMap((clip) => {
        const { startTime, endTime } = clip.base.base.displayRange;
        return clip === dragged ? [] : [startTime, endTime];
      }),
    ),
  );
}

/** Moves a range so that one of its ends lies on the nearest guide, if one is within reach. */
export function snap(
  { startTime, endTime }: TimeRange,
  guides: readonly number[],
  reach: number,
): { startTime: number; guide?: number } {
  let nearest = reach;
  let snapped: { startTime: number; guide?: number } = { startTime: roundTime(startTime) };
  for (const guide of guides) {
    for (const edge of [startTime, endTime]) {
      const distance = Math.abs(guide - edge);
      const moved = startTime + guide - edge;
      if (distance > nearest || moved < 0) continue;
      nearest = distance;
      snapped = { startTime: roundTime(moved), guide };
    }
  }
  return snapped;
}

interface Dragged {
  clip: TrackClip;
  kind: RowKind;
}

/** What is seen of the list of tracks, in pixels. */
export interface ListView {
  scrollTop: number;
  clientHeight: number;
}

/** Whether the film, which stays in sight, lies at this height over a row that was scrolled behind it. */
export function isBehindFilm(
  rows: readonly Row[],
  middle: number,
  { scrollTop, clientHeight }: ListView,
): boolean {
  const film = rows.find(({ kind }) => kind === "main");
  if (!film) return false;
  const lowest = scrollTop + clientHeight - film.height;
  const top = Math.max(scrollTop, Math.min(film.top, lowest));
  return top !== film.top && middle >= top && middle < top + film.height;
}

/** The landing for a clip whose middle is held at a height of the list; nothing over other kinds. */
export function findLanding(
  rows: readonly Row[],
  { clip, kind }: Dragged,
  startTime: number,
  middle: number,
): Landing | undefined {
  const endTime = roundTime(startTime + lengthOf(clip.base.base.displayRange));
  const row = rows.find(({ kind: rowKind, top, height }, index) => {
    const bottom = index === rows.length - 1 ? Number.POSITIVE_INFINITY : top + height + EDGE;
    return rowKind === kind && middle >= top - EDGE && middle < bottom;
  });
  if (!row) return undefined;

  const { clips, top, height, trackIndex } = row;
  const others = clips.filter((other) => other !== clip);
  const isWithin = middle >= top + EDGE && middle < top + height - EDGE;
  const isFree = others.every(({ base }) => {
    const { displayRange } = base.base;
    return displayRange.endTime <= startTime || displayRange.startTime >= endTime;
  });
  // A clip that has its track to itself needs no other one beside it.
  const isAlone = others.length === 0 && clips.length > 0;
  if (isFree && (isWithin || isAlone)) return { trackIndex, isNewTrack: false, startTime, top };

  const isAbove = middle < top + height / 2;
  const isNext = isAbove === isFrontOnTop(kind);
  return {
    trackIndex: isNext ? trackIndex + 1 : trackIndex,
    isNewTrack: true,
    startTime,
    top: isAbove ? top : top + height,
  };
}
