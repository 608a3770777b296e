/** Operations on the tracks of the model; they change what they are given, within a recipe of `draftAtom`. */

import { toCome } from "../to-come.ts";
import type { ClipId } from "./clip-id.ts";
import type { TimeRange, TrackClip, TrackKind, TrackModel } from "./track-model.ts";

export const Direction = { NEXT: 1, PREV: -1 } as const;
export type Direction = (typeof Direction)[keyof typeof Direction];

/** The clip with its start and end on the timeline at hand. */
export function clipProxy<Clip extends TrackClip>(clip: Clip): Clip & TimeRange {
  return { ...clip, ...clip.base.base.displayRange };
}

/** Puts a track's clips in time order; those of the main track follow one another. */
export function updateObjList(track: TrackClip[], isMain: boolean): void {
  toCome(track, isMain);
}

/** From time `t` on everything moves by `delta` seconds. */
export interface Shift {
  t: number;
  delta: number;
}

/** Moves the film and what lies over it; music stays, and captions follow the transcript. */
export function syncTrackTimelines(model: TrackModel, shifts: Shift[]): void {
  toCome(model, shifts);
}

/** The next or previous clip of the track; at its end the given one. */
export function findAdjacentClip(model: TrackModel, id: ClipId, direction: Direction): ClipId {
  return toCome(model, id, direction);
}

/** The lowest track at whose end a clip with this place fits; -1 when there is none. */
export function getAvailableTrackIndex(tracks: TrackClip[][], range: TimeRange): number {
  return toCome(tracks, range);
}

/**
 * Puts a clip where its display range says: on the wished track if there is room, else on the lowest
 * that has some, else on a new one. Gives its address.
 */
export function addNewClip(
  model: TrackModel,
  kind: Exclude<TrackKind, "main">,
  clip: TrackClip,
  wishedTrack?: number,
): ClipId {
  return toCome(model, kind, clip, wishedTrack);
}

/** Where the last clip of the main track ends. */
export function getDraftVideoDuration(model: TrackModel): number {
  return toCome(model);
}

/** A still frame that the page has made; its address is used as it stands. */
export function isHoldFrame(clip: TrackClip): boolean {
  return toCome(clip);
}
