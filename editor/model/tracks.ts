/**
 * Operations on the tracks of the model. Those without a result change what they are given, within a
 * recipe of `draftAtom`.
 */

import { ClipId } from "./clip-id.ts";
import { closeGaps } from "./film-cuts.ts";
import { filmStretches, lengthOf, roundTime, type Shift, shiftStretches } from "./film-time.ts";
import { followFilm } from "./overlays.ts";
import {
  type TimeRange,
  type TrackClip,
  type TrackKind,
  type TrackModel,
  tracksOf,
  withSource,
} from "./track-model.ts";

export const Direction = { NEXT: 1, PREV: -1 } as const;
export type Direction = (typeof Direction)[keyof typeof Direction];

/** The clip with its start and end on the timeline at hand. */
export function clipProxy<Clip extends TrackClip>(clip: Clip): Clip & TimeRange {
  return { ...clip, ...clip.base.base.displayRange };
}

/** Puts a track's clips in time order; those of the main track follow one another. */
export function updateObjList(track: TrackClip[], isMain: boolean): void {
  const startOf = (clip: TrackClip) => clip.base.base.displayRange.startTime;
  const isSorted = track.every(
    (clip, index) => index === 0 || startOf(track[index - 1]) <= startOf(clip),
  );
  if (!isSorted) track.sort((a, b) => startOf(a) - startOf(b));
  if (!isMain) return;
  closeGaps(track).forEach((clip, index) => {
    if (clip !== track[index]) track[index] = clip;
  });
}

/** Moves the film and what lies over it; music stays, and captions follow the transcript. */
export function syncTrackTimelines(model: TrackModel, shifts: Shift[]): void {
  const before = filmStretches(model.main);
  let after = before;
  for (const shift of shifts) after = shiftStretches(after, shift);
  Object.assign(model, followFilm(model, before, after));

  const moved = (time: number) => {
    let place = time;
    for (const { t, delta } of shifts) {
      if (place >= t) place = Math.max(t, roundTime(place + delta));
    }
    return place;
  };
  for (const track of model.main) {
    track.forEach((clip, index) => {
      const { displayRange } = clip.base.base;
      const startTime = moved(displayRange.startTime);
      if (startTime === displayRange.startTime) return;
      const endTime = roundTime(startTime + lengthOf(displayRange));
      track[index] = withSource(clip, { displayRange: { startTime, endTime } });
    });
  }
}

/** The next or previous clip of the track; at its ends the given one. */
export function findAdjacentClip(model: TrackModel, id: ClipId, direction: Direction): ClipId {
  const clipIndex = id.clipIndex + direction;
  const clip = tracksOf(model, id.trackType)[id.trackIndex]?.[clipIndex];
  return clip ? new ClipId({ ...id, clipIndex, clipType: clip.type }) : id;
}

/** The lowest track at whose end a clip with this place fits; -1 when there is none. */
export function getAvailableTrackIndex(tracks: TrackClip[][], range: TimeRange): number {
  return tracks.findIndex((track) =>
    track.every(({ base }) => base.base.displayRange.endTime <= range.startTime),
  );
}

/** The same, with a new track where there is none. */
export function takeAvailableTrack(tracks: TrackClip[][], range: TimeRange): number {
  const index = getAvailableTrackIndex(tracks, range);
  return index < 0 ? tracks.push([]) - 1 : index;
}

/**
 * Puts a clip where its display range says: on the wished track if there is room, else on the lowest
 * that has some, else on a new one. Gives its address.
 */
export function addNewClip<Kind extends Exclude<TrackKind, "main">>(
  model: TrackModel,
  kind: Kind,
  clip: TrackModel[Kind][number][number],
  wishedTrack = 0,
): ClipId {
  const tracks = tracksOf(model, kind);
  const range = clip.base.base.displayRange;
  const hasRoom = (track?: TrackClip[]) =>
    track?.every(({ base: { base } }) => !overlaps(base.displayRange, range)) ?? false;
  const free = hasRoom(tracks[wishedTrack]) ? wishedTrack : tracks.findIndex(hasRoom);
  const trackIndex = free < 0 ? tracks.push([]) - 1 : free;

  const track = tracks[trackIndex];
  const isLater = ({ base }: TrackClip) => base.base.displayRange.startTime >= range.endTime;
  const later = track.findIndex(isLater);
  const clipIndex = later < 0 ? track.length : later;
  track.splice(clipIndex, 0, clip);
  return new ClipId({ trackType: kind, trackIndex, clipIndex, clipType: clip.type });
}

/** Removes clips by their asset ids; a track that this empties goes too, unless it is the only one. */
export function removeClips(
  model: TrackModel,
  kinds: readonly TrackKind[],
  ids: ReadonlySet<number>,
): void {
  for (const kind of kinds) {
    const tracks = tracksOf(model, kind);
    for (let index = tracks.length - 1; index >= 0; index--) {
      const kept = tracks[index].filter(({ base }) => !ids.has(base.base.id));
      if (kept.length === tracks[index].length) continue;
      if (kept.length === 0 && tracks.length > 1) tracks.splice(index, 1);
      else tracks[index] = kept;
    }
  }
}

/** Where the last clip of the main track ends. */
export function getDraftVideoDuration({ main }: Pick<TrackModel, "main">): number {
  return Math.max(0, ...main.flat().map(({ base }) => base.base.displayRange.endTime));
}

/** A still frame that the page itself has made; its address is no text to be encoded. */
export function isHoldFrame({ path = "" }: { path?: string }): boolean {
  return path.startsWith("data:") || path.startsWith("blob:");
}

function overlaps(a: TimeRange, b: TimeRange): boolean {
  return a.startTime < b.endTime && b.startTime < a.endTime;
}
