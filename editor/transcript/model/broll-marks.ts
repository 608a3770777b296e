/** The marks that tie inserted material to words, and the clips that they stand for. */

import { store } from "#app";
import { newOverlayClip, newSoundClip, newStickerClip } from "../../model/new-clips.ts";
import type { BrollMaterial } from "../../model/raw-material.ts";
import type { TimeRange, TrackClip } from "../../model/track-model.ts";
import { addNewClip, removeClips } from "../../model/tracks.ts";
import { recordHistory } from "../../state/history.ts";
import { draftAtom } from "../../state/model.ts";
import { transcriptAtom } from "../../state/transcript.ts";
import { type BrollIndicator, BrollTrackTypes, isBrollIndicator } from "./broll-indicator.ts";
import { changeMarks } from "./change-marks.ts";
import { type AddressedWord, parseWordKey, type TranscriptWord } from "./transcript.ts";

export interface Modified {
  modifyDraft: boolean;
  modifyTranscript: boolean;
}

export type BrollChange = Modified & { wordId: string } & (
    | { action: "accept"; material: BrollMaterial }
    | { action: "reject" }
  );

/** Adds material to a word, or removes it again, and records the step. */
export function updateTranscriptBroll(indicator: BrollIndicator, change: BrollChange): void {
  if (change.action === "accept") {
    const mark = change.modifyDraft ? addClip(indicator, change.material) : indicator;
    if (change.modifyTranscript) addMark(mark, change.wordId);
  } else removeMarked(new Set([indicator.trackPosition.assetId]), change);
  recordHistory();
}

/** Removes the marks of these words and their clips; the caller records the step. */
export function batchDeleteIndicator(words: readonly AddressedWord[], modified: Modified): void {
  removeMarked(new Set(words.flatMap(clipsOf)), modified);
}

/** Removes marks and their clips from a stretch of the timeline that is about to be deleted. */
export function deleteBrollByRange({ startTime, endTime }: TimeRange): void {
  const draft = store.get(draftAtom);
  const clips = BrollTrackTypes.flatMap((kind): TrackClip[] => draft[kind].flat());
  const within = clips.flatMap(({ base: { base } }) => {
    const start = base.displayRange.startTime;
    return start >= startTime && start < endTime ? base.id : [];
  });
  const marked = new Set(store.get(transcriptAtom).flatMap(({ words }) => words.flatMap(clipsOf)));
  const ids = new Set(within.filter((id) => marked.has(id)));
  removeMarked(ids, { modifyDraft: true, modifyTranscript: true });
}

/** Removes the mark of a deleted clip from its word. */
export function deleteBrollIndicatorByClip(clip: TrackClip): void {
  const ids = new Set([clip.base.base.id]);
  removeMarked(ids, { modifyDraft: false, modifyTranscript: true });
}

/** Tells the mark of a clip that the clip now starts elsewhere. */
export function relocateBrollIndicatorStartTimeByClip(clip: TrackClip, startTime: number): void {
  const { id } = clip.base.base;
  store.set(transcriptAtom, (transcript) =>
    changeMarks(transcript, (mark) =>
      mark.trackPosition.assetId === id
        ? { ...mark, trackPosition: { ...mark.trackPosition, startTime } }
        : mark,
    ),
  );
}

/** Ids of the clips that a word is marked with. */
function clipsOf({ brolls = [] }: TranscriptWord): number[] {
  return brolls.filter(isBrollIndicator).map(({ trackPosition }) => trackPosition.assetId);
}

function removeMarked(ids: ReadonlySet<number>, { modifyDraft, modifyTranscript }: Modified): void {
  if (ids.size === 0) return;
  if (modifyDraft) store.set(draftAtom, (draft) => removeClips(draft, BrollTrackTypes, ids));
  if (modifyTranscript)
    store.set(transcriptAtom, (transcript) =>
      changeMarks(transcript, (mark) => (ids.has(mark.trackPosition.assetId) ? undefined : mark)),
    );
}

const newClips = { video: newOverlayClip, sticker: newStickerClip, audio: newSoundClip };

/** Puts the material on its track, and gives the mark that knows its clip. */
function addClip(indicator: BrollIndicator, material: BrollMaterial): BrollIndicator {
  const { trackType, track: wished, startTime } = indicator.trackPosition;
  const clip = newClips[trackType](material, startTime);
  const assetId = clip.base.base.id;
  let track = wished;
  store.set(draftAtom, (draft) => {
    track = addNewClip(draft, trackType, clip, wished).trackIndex;
  });
  return { ...indicator, trackPosition: { trackType, track, assetId, startTime } };
}

function addMark(mark: BrollIndicator, wordId: string): void {
  const { segmentIndex, wordIndex } = parseWordKey(wordId);
  store.set(transcriptAtom, (transcript) => {
    const segment = transcript[segmentIndex];
    const word = segment?.words[wordIndex];
    if (!word) return transcript;
    const marked = { ...word, brolls: [...(word.brolls ?? []), mark] };
    return transcript.with(segmentIndex, {
      ...segment,
      words: segment.words.with(wordIndex, marked),
    });
  });
}
