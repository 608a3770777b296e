/** Adds found material to a word of the transcript, and closes the search. */

import { store } from "#app";
import type { SoundItem, VisualItem } from "#app/contract";
import type { BrollMaterial } from "../model/raw-material.ts";
import { takeAvailableTrack } from "../model/tracks.ts";
import { type BrollViewRequest, brollPanelOpenAtom } from "../state/material.ts";
import { draftAtom } from "../state/model.ts";
import { durationAtom } from "../state/playback.ts";
import { PENDING_ASSET_ID } from "../transcript/model/broll-indicator.ts";
import { updateTranscriptBroll } from "../transcript/model/broll-marks.ts";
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
  accept(request, { ...material, duration, wordId: request.wordId });
}

/** A video ends with the film at the latest. */
export function acceptVisual(request: BrollViewRequest, type: VisualType, item: VisualItem): void {
  const { trackType, mediaType } = BrollTypeConfig[type];
  const room = store.get(durationAtom) - request.word.adjustedBegin;
  const length = item.duration === undefined ? 0 : Math.min(room, item.duration);
  const { id, width, height } = item;
  accept(request, {
    duration: length > 0 ? length : type === "emoji" ? EMOJI_LENGTH : PICTURE_LENGTH,
    width,
    height,
    materialId: BrollConstructor.getMaterialIdWithPrefix(id, trackType),
    previewHls: { url: type === "video" ? playedAddressOf(item) : item.url },
    mediaType,
    materialName: id,
    wordId: request.wordId,
  });
}

function accept({ type, word, wordId }: BrollViewRequest, material: BrollMaterial): void {
  const { trackType, mediaType } = BrollTypeConfig[type];
  const startTime = word.adjustedBegin;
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
    { action: "accept", modifyDraft: true, modifyTranscript: true, material, wordId },
  );
  store.set(brollPanelOpenAtom, false);
}
