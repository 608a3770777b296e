import { atom } from "jotai";
import {
  type SoundClip,
  type TrackClip,
  type TrackModel,
  withTransform,
} from "../model/track-model.ts";
import { draftAtom } from "./model.ts";

/**
 * Asset id of the clip that the preview leaves out while its on-canvas copy is shown. The draft itself
 * keeps the clip as it is, so that no save, export or history step ever holds a hidden one.
 */
export const hiddenClipAtom = atom<number | null>(null);

/** The draft as the preview shows it. */
export const previewDraftAtom = atom((get) => {
  const draft = get(draftAtom);
  const id = get(hiddenClipAtom);
  return id === null ? draft : hideClip(draft, id);
});

function hideClip(model: TrackModel, id: number): TrackModel {
  const hide = <Clip extends Exclude<TrackClip, SoundClip>>(tracks: Clip[][]): Clip[][] =>
    tracks.map((track) =>
      track.map((clip) =>
        clip.base.base.id === id ? withTransform(clip, { transparent: 100 }) : clip,
      ),
    );
  const { video, sticker, text } = model;
  return { ...model, video: hide(video), sticker: hide(sticker), text: hide(text) };
}
