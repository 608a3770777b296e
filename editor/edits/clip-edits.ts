/** What the timeline does to clips. Each edit is one step of the history. */

import { atom } from "jotai";
import { store } from "#app/store";
import { ModelUtility } from "#editor-kernel/draft";
import { ClipId, clipAt, findClip } from "../model/clip-id.ts";
import type { Edit } from "../model/edit.ts";
import { lengthOf, roundTime } from "../model/film-time.ts";
import {
  type ClipSource,
  type TrackClip,
  type TrackKind,
  type TrackModel,
  tracksOf,
  withSource,
} from "../model/track-model.ts";
import {
  type Direction,
  findAdjacentClip,
  removeClips,
  syncTrackTimelines,
  updateObjList,
} from "../model/tracks.ts";
import type { DraftRecipe } from "../state/history.ts";
import { draftAtom, selectedClipsAtom } from "../state/model.ts";
import { playheadAtom } from "../state/playback.ts";
import { updateSubtitleTrackFromTranscript } from "../transcript/model/captions.ts";
import { deleteBrollByRange, deleteBrollIndicatorByClip } from "./broll-marks.ts";
import { editProject, withDraft } from "./edit.ts";
import { onMainClipRemoved } from "./toggle-words.ts";

/** Only the film is split. */
export const canSplitAtom = atom((get) => {
  const [selected] = get(selectedClipsAtom);
  return !selected || selected.trackType === "main";
});

/** The film's last clip stays. */
export const canDeleteAtom = atom((get) => {
  const [selected] = get(selectedClipsAtom);
  return selected?.trackType === "main" ? get(draftAtom).main.flat().length > 1 : !!selected;
});

/** Splits the selected clip of the film, or the one under the playhead, where the playhead is. */
export function splitClip(): void {
  if (!store.get(canSplitAtom)) return;
  const draft = store.get(draftAtom);
  const time = store.get(playheadAtom);
  const id = store.get(selectedClipsAtom)[0] ?? filmClipAt(draft, time);
  const clip = id && clipAt(draft, id);
  if (!clip || !isWithin(clip, time)) return;

  const { displayRange, clipRange } = clip.base.base;
  const sourceTime = roundTime(clipRange.startTime + time - displayRange.startTime);
  changeClips((model) => {
    const track = tracksOf(model, id.trackType)[id.trackIndex];
    track.splice(
      id.clipIndex,
      1,
      withSource(clip, {
        displayRange: { ...displayRange, endTime: time },
        clipRange: { ...clipRange, endTime: sourceTime },
      }),
      withSource(clip, {
        id: ModelUtility.generateAssetId(),
        displayRange: { ...displayRange, startTime: time },
        clipRange: { ...clipRange, startTime: sourceTime },
      }),
    );
  });
  store.set(selectedClipsAtom, [id]);
}

/** Deletes the selected clip. Of the film, its words go too, and what follows moves up. */
export function deleteClip(): void {
  const [id] = store.get(selectedClipsAtom);
  if (!id || !store.get(canDeleteAtom)) return;
  const clip = clipAt(store.get(draftAtom), id);
  store.set(selectedClipsAtom, []);
  if (!clip) return;

  editProject((edit) =>
    id.trackType === "main"
      ? withoutFilmClip(edit, clip.base.base)
      : withoutOverlay(edit, id.trackType, clip.base.base),
  );
}

function withoutFilmClip(edit: Edit, { id, displayRange }: ClipSource): Edit {
  const withoutMaterial = deleteBrollByRange(edit, displayRange);
  const withoutWords = onMainClipRemoved(withoutMaterial, displayRange);
  const withoutClip = withDraft(withoutWords, (draft) => {
    syncTrackTimelines(draft, [{ t: displayRange.startTime, delta: -lengthOf(displayRange) }]);
    removeClips(draft, ["main"], new Set([id]));
  });
  return updateSubtitleTrackFromTranscript(withoutClip);
}

/** Of anything but the film; music too. */
function withoutOverlay(edit: Edit, kind: TrackKind, { id }: ClipSource): Edit {
  const removed = new Set([id]);
  const withoutMark = deleteBrollIndicatorByClip(edit, removed);
  return withDraft(withoutMark, (draft) => removeClips(draft, [kind], removed));
}

/** Selects the clip beside the selected one. */
export function selectAdjacentClip(direction: Direction): void {
  const selected = store.get(selectedClipsAtom).at(-1);
  if (selected)
    store.set(selectedClipsAtom, [findAdjacentClip(store.get(draftAtom), selected, direction)]);
}

/** Puts a clip with changed times in its place. */
export function onClipChange(id: ClipId, clip: TrackClip): void {
  changeClips((model) => {
    const track = tracksOf(model, id.trackType)[id.trackIndex];
    track[id.clipIndex] = clip;
    updateObjList(track, id.trackType === "main");
  });
  store.set(selectedClipsAtom, [id]);
}

/** A place on a track of the clip's own kind. */
export interface ClipPlace {
  /** Of a new track: the index that it will have. */
  trackIndex: number;
  isNewTrack: boolean;
  /** In seconds. */
  startTime: number;
}

/** Moves a clip to another place or track of its kind, and selects it there. */
export function landClip(id: ClipId, clip: TrackClip, place: ClipPlace): void {
  const { trackIndex, isNewTrack, startTime } = place;
  const { displayRange } = clip.base.base;
  const endTime = roundTime(startTime + lengthOf(displayRange));
  const isMoved =
    isNewTrack || trackIndex !== id.trackIndex || startTime !== displayRange.startTime;
  if (isMoved) {
    const moved = withSource(clip, { displayRange: { startTime, endTime } });
    changeClips((model) => {
      const tracks = tracksOf(model, id.trackType);
      const source = tracks[id.trackIndex];
      source.splice(id.clipIndex, 1);
      if (isNewTrack) tracks.splice(trackIndex, 0, [moved]);
      else {
        tracks[trackIndex].push(moved);
        updateObjList(tracks[trackIndex], false);
      }
      if (source.length === 0) tracks.splice(tracks.indexOf(source), 1);
    });
  }
  const landed = findClip(store.get(draftAtom), id.trackType, clip.base.base.id);
  store.set(selectedClipsAtom, landed ? [landed] : []);
}

const changeClips = (recipe: DraftRecipe) => editProject((edit) => withDraft(edit, recipe));

function filmClipAt({ main }: TrackModel, time: number): ClipId | undefined {
  const clipIndex = main[0]?.findIndex((clip) => isWithin(clip, time)) ?? -1;
  const clipType = main[0]?.[clipIndex]?.type;
  return clipType && new ClipId({ trackType: "main", trackIndex: 0, clipIndex, clipType });
}

function isWithin({ base }: TrackClip, time: number): boolean {
  const { startTime, endTime } = base.base.displayRange;
  return startTime < time && time < endTime;
}
