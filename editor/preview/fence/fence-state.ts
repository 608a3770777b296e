/**
 * The clip that the user moves on the preview. Each move is written into the draft at once, so that it is
 * saved and can be undone; it becomes a step of the history once the clip is let go and drawn again.
 */

import { atom } from "jotai";
import { store } from "#app/store";
import type { Size } from "#draft";
import { clipAt, findClip } from "../../model/clip-id.ts";
import { isSameEdit } from "../../model/media-overview.ts";
import { type TrackModel, transformOfClip } from "../../model/track-model.ts";
import { hiddenClipAtom, previewDraftAtom } from "../../state/hidden-clip.ts";
import { changeDraft, editDraft, recordHistory } from "../../state/history.ts";
import { draftAtom, selectedClipsAtom } from "../../state/model.ts";
import { currentTimeAtom, playheadAtom } from "../../state/playback.ts";
import {
  type FenceRect,
  type FenceTarget,
  fenceRectToTransform,
  isShownAt,
  overlaysOf,
} from "./clip-geometry.ts";

interface Fence {
  /** Asset id of the clip that is being moved. */
  held?: number;
  /** Whether it is a text that is being written. */
  isTyping?: boolean;
  /** Asset id of one that was let go and isn't drawn again yet. */
  released?: number;
}

const fenceAtom = atom<Fence>({});

const overlayAtom = atom((get) => {
  const { held, released } = get(fenceAtom);
  const id = held ?? released;
  if (id === undefined) return undefined;
  return overlaysOf(get(draftAtom)).find(({ clip }) => clip.base.base.id === id);
});

/** Whether the held clip is a text that is being written. */
export const isTypingAtom = atom((get) => get(fenceAtom).isTyping ?? false);

/** The clip whose copy lies over the preview; missing when the preview wouldn't show it. */
export const fenceTargetAtom = atom((get): FenceTarget | undefined => {
  const overlay = get(overlayAtom);
  if (!overlay) return undefined;
  // The playhead may still be on its way there.
  const times = [get(currentTimeAtom), get(playheadAtom)];
  const isShown = times.some((time) => isShownAt(overlay.clip, time));
  return isShown || get(isTypingAtom) ? overlay : undefined;
});

/** Whether that clip can still be moved. */
export const isFenceHeldAtom = atom((get) => get(fenceAtom).held !== undefined);

/** Asset id of the selected picture or film over the main one, while the playhead is in it. */
export const selectedOverlayAtom = atom((get) => {
  const [selected] = get(selectedClipsAtom);
  if (selected?.trackType !== "video" && selected?.trackType !== "sticker") return undefined;
  const clip = clipAt(get(draftAtom), selected);
  return clip && isShownAt(clip, get(currentTimeAtom)) ? clip.base.base.id : undefined;
});

/** Puts a clip into the frame. */
export function holdClip(id: number): void {
  if (store.get(fenceAtom).held === id) return;
  releaseClip();
  store.set(fenceAtom, ({ released }) => ({ held: id, released }));
}

/** Opens a text for typing, in its place. */
export function startTyping(id: number): void {
  holdClip(id);
  // A move before is a step of its own.
  recordHistory();
  store.set(fenceAtom, (fence) => ({ ...fence, isTyping: true }));
}

/** The text stays in its frame. */
export function endTyping(): void {
  store.set(fenceAtom, (fence) => ({ ...fence, isTyping: false }));
}

/** Writes a text as one step of the history. Without a letter nobody would find it again: the old one stays. */
export function writeText(id: number, written: string): void {
  const text = written.trimEnd();
  const address = findClip(store.get(draftAtom), "text", id);
  if (!address || !text) return;
  editDraft((draft) => {
    const { compInfo } = draft.text[address.trackIndex][address.clipIndex].base;
    compInfo.layerInfos[0].textInfo.text = text;
  });
}

/** Leaves the clip out of the preview: its copy is there. */
export function hideHeldClip(): void {
  store.set(hiddenClipAtom, store.get(fenceAtom).held ?? null);
}

export function moveHeldClip(rect: FenceRect, preview: Size): void {
  const target = store.get(fenceTargetAtom);
  if (target) changeTransform(target, fenceRectToTransform(rect, target.clip, preview));
}

/** Ends the move. The copy stays until `onPreviewDrawn`. */
export function releaseClip(): void {
  const { held } = store.get(fenceAtom);
  if (held === undefined) return;
  const target = store.get(overlayAtom);
  if (target && transformOfClip(target.clip)?.transparent)
    changeTransform(target, { transparent: 0 });
  store.set(hiddenClipAtom, null);
  store.set(fenceAtom, { released: held });
}

/** The preview shows a draft. A draft from before the release doesn't count. */
export function onPreviewDrawn(model: TrackModel): void {
  if (isSameEdit(model, store.get(previewDraftAtom))) finishRelease();
}

/** Also for a preview that refuses the draft. */
export function finishRelease(): void {
  const { held, released } = store.get(fenceAtom);
  if (released === undefined) return;
  store.set(fenceAtom, (fence) => ({ ...fence, released: undefined }));
  recordHistory();
  // The user may have selected another clip meanwhile, or the same one again.
  const [selected] = store.get(selectedClipsAtom);
  const clip = selected && clipAt(store.get(draftAtom), selected);
  if (clip?.base.base.id === released && held !== released) store.set(selectedClipsAtom, []);
}

/** Takes the frame away, for a clip that is gone. */
export function closeFence(): void {
  store.set(fenceAtom, {});
  store.set(hiddenClipAtom, null);
}

function changeTransform({ id }: FenceTarget, changes: ReturnType<typeof fenceRectToTransform>) {
  changeDraft((model) => {
    const clip = clipAt(model, id);
    const transform = clip && transformOfClip(clip);
    if (transform) Object.assign(transform, changes);
  });
}
