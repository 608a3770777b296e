/** The marks that tie inserted material to words, and the clips that they stand for. */

import type { Edit } from "../model/edit.ts";
import { newOverlayClip, newSoundClip, newStickerClip } from "../model/new-clips.ts";
import type { BrollMaterial } from "../model/raw-material.ts";
import type { TimeRange, TrackClip } from "../model/track-model.ts";
import { addNewClip, removeClips } from "../model/tracks.ts";
import {
  type BrollIndicator,
  BrollTrackTypes,
  isBrollIndicator,
} from "../transcript/model/broll-indicator.ts";
import { changeMarks } from "../transcript/model/change-marks.ts";
import { parseWordKey, type TranscriptWord } from "../transcript/model/transcript.ts";
import { editProject, withDraft } from "./edit.ts";

type BrollChange = { wordId: string } & (
  | { action: "accept"; material: BrollMaterial }
  | { action: "reject" }
);

/** Adds material to a word, or removes it again, as one step. */
export function updateTranscriptBroll(indicator: BrollIndicator, change: BrollChange): void {
  editProject((edit) =>
    change.action === "accept"
      ? withMaterial(edit, indicator, change)
      : deleteBrollIndicatorByClip(edit, new Set([indicator.trackPosition.assetId])),
  );
}

/** The edit without the material of these words. */
export function batchDeleteIndicator(edit: Edit, words: readonly TranscriptWord[]): Edit {
  return deleteBrollIndicatorByClip(edit, new Set(words.flatMap(clipsOf)));
}

/** The edit without the material that begins in a stretch of the timeline. */
export function deleteBrollByRange(edit: Edit, { startTime, endTime }: TimeRange): Edit {
  const clips = BrollTrackTypes.flatMap((kind): TrackClip[] => edit.draft[kind].flat());
  const within = clips.flatMap(({ base: { base } }) => {
    const start = base.displayRange.startTime;
    return start >= startTime && start < endTime ? base.id : [];
  });
  const marked = new Set(edit.transcript.flatMap(({ words }) => words.flatMap(clipsOf)));
  return deleteBrollIndicatorByClip(edit, new Set(within.filter((id) => marked.has(id))));
}

/** The edit without these clips and their marks. */
export function deleteBrollIndicatorByClip(edit: Edit, ids: ReadonlySet<number>): Edit {
  if (ids.size === 0) return edit;
  const transcript = changeMarks(edit.transcript, (mark) =>
    ids.has(mark.trackPosition.assetId) ? undefined : mark,
  );
  return withDraft({ ...edit, transcript }, (draft) => removeClips(draft, BrollTrackTypes, ids));
}

function clipsOf({ brolls = [] }: TranscriptWord): number[] {
  return brolls.filter(isBrollIndicator).map(({ trackPosition }) => trackPosition.assetId);
}

const newClips = { video: newOverlayClip, sticker: newStickerClip, audio: newSoundClip };

/** The edit with the material on its track, and with a mark at the word that knows its clip. */
function withMaterial(
  edit: Edit,
  indicator: BrollIndicator,
  { material, wordId }: { material: BrollMaterial; wordId: string },
): Edit {
  const { trackType, track, startTime } = indicator.trackPosition;
  const clip = newClips[trackType](material, startTime);
  const assetId = clip.base.base.id;
  const mark = { ...indicator, trackPosition: { trackType, track, assetId, startTime } };
  const marked = { ...edit, transcript: withMark(edit.transcript, mark, wordId) };
  return withDraft(marked, (draft) => void addNewClip(draft, trackType, clip, track));
}

function withMark(transcript: Edit["transcript"], mark: BrollIndicator, wordId: string) {
  const { segmentIndex, wordIndex } = parseWordKey(wordId);
  const segment = transcript[segmentIndex];
  const word = segment?.words[wordIndex];
  if (!word) return transcript;
  const marked = { ...word, brolls: [...(word.brolls ?? []), mark] };
  return transcript.with(segmentIndex, {
    ...segment,
    words: segment.words.with(wordIndex, marked),
  });
}
