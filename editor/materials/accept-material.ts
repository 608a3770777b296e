/** Adds found material to a word of the transcript, and closes the search. */

import type { SoundItem, VisualItem } from "#app/contract";
import { store } from "#app/store";
import { updateTranscriptBroll } from "../edits/broll-marks.ts";
import type { RawMaterial } from "../model/raw-material.ts";
import type { TimeRange } from "../model/track-model.ts";
import { takeAvailableTrack } from "../model/tracks.ts";
import { type BrollViewRequest, brollPanelOpenAtom } from "../state/material.ts";
import { draftAtom } from "../state/model.ts";
import { durationAtom } from "../state/playback.ts";
import { validTranscriptAtom } from "../state/transcript.ts";
import { type BrollType, PENDING_ASSET_ID } from "../transcript/model/broll-indicator.ts";
import { type ValidWord, wordKey } from "../transcript/model/transcript.ts";
import { BrollConstructor } from "./broll-constructor.ts";
import { BrollTypeConfig, type VisualType } from "./broll-types.ts";
import { playedAddressOf } from "./hovered-videos.ts";

/** Seconds of what has no length of its own. */
const EMOJI_LENGTH = 3;
const PICTURE_LENGTH = 4;
const SOUND_LENGTH = 2;

export function acceptSound(request: BrollViewRequest, item: SoundItem): void {
  const material = BrollConstructor.createRawMaterialFromInternal(item);
  const duration = item.duration || SOUND_LENGTH;
  accept(request.type, presentWord(request), { ...material, duration });
}

/** Answers when it is shown. A video ends with the film at the latest. */
export function acceptVisual(
  request: BrollViewRequest,
  type: VisualType,
  item: VisualItem,
): TimeRange {
  const { trackType, mediaType } = BrollTypeConfig[type];
  const word = presentWord(request);
  const room = store.get(durationAtom) - word.adjustedBegin;
  const length = item.duration === undefined ? 0 : Math.min(room, item.duration);
  const lengthOfStill = type === "emoji" ? EMOJI_LENGTH : PICTURE_LENGTH;
  const { id, width, height } = item;
  return accept(type, word, {
    duration: length > 0 ? length : lengthOfStill,
    width,
    height,
    materialId: BrollConstructor.getMaterialIdWithPrefix(id, trackType),
    previewHls: { url: type === "video" ? playedAddressOf(item) : item.url },
    mediaType,
    materialName: id,
  });
}

/** The word that the material is wanted for. Since it was asked for, an Undo may have moved words and film. */
function presentWord({ word }: BrollViewRequest): ValidWord {
  const words = store.get(validTranscriptAtom).flatMap((segment) => segment.words);
  return words.findLast(({ begin_time }) => begin_time <= word.begin_time) ?? word;
}

function accept(type: BrollType, word: ValidWord, material: RawMaterial): TimeRange {
  const { trackType, mediaType } = BrollTypeConfig[type];
  const startTime = word.adjustedBegin;
  const wordId = wordKey(word);
  const range = { startTime, endTime: startTime + material.duration };
  let track = 0;
  store.set(draftAtom, (draft) => {
    track = takeAvailableTrack(draft[trackType], range);
  });
  updateTranscriptBroll(
    {
      brollType: type,
      mediaType,
      trackPosition: { trackType, track, assetId: PENDING_ASSET_ID, startTime },
    },
    {
      action: "accept",
      material: { ...material, wordId },
      wordId,
    },
  );
  store.set(brollPanelOpenAtom, false);
  return range;
}
