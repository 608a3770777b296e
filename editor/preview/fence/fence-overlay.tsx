import { useAtomValue } from "jotai";
import { type RefObject, useEffect, useRef } from "react";
import { SHORTCUT_ACTIONS, useShortcut } from "#app";
import { store } from "#app/store";
import { clipAt } from "../../model/clip-id.ts";
import type { TrackModel } from "../../model/track-model.ts";
import { draftAtom, selectedClipsAtom } from "../../state/model.ts";
import { playerStatusAtom, playheadAtom } from "../../state/playback.ts";
import type { PreviewPlayerHandle } from "../preview-player-handle.ts";
import type { PreviewBox } from "../use-preview-box.ts";
import { isText } from "./clip-geometry.ts";
import { FenceStage } from "./fence-stage.tsx";
import {
  closeFence,
  endTyping,
  fenceTargetAtom,
  hideHeldClip,
  holdClip,
  isFenceHeldAtom,
  isTypingAtom,
  moveHeldClip,
  onPreviewDrawn,
  releaseClip,
  selectedOverlayAtom,
  startTyping,
} from "./fence-state.ts";
import { TextField } from "./text-field.tsx";

interface FenceOverlayProps {
  /** The monitor area. */
  area: RefObject<HTMLElement | null>;
  preview: PreviewBox;
  /** The draft that the preview has drawn last. */
  drawn: RefObject<TrackModel | null>;
  playerRef: RefObject<PreviewPlayerHandle | null>;
}

/**
 * Frames the clip that is to be moved: one that was pressed on the preview, or selected under the playhead.
 * A text can also be written there.
 */
export function FenceOverlay({ area, preview, drawn, playerRef }: FenceOverlayProps) {
  const target = useAtomValue(fenceTargetAtom);
  const isHeld = useAtomValue(isFenceHeldAtom);
  const isTyping = useAtomValue(isTypingAtom);
  const selected = useAtomValue(selectedOverlayAtom);
  const isPlaying = useAtomValue(playerStatusAtom) === "playing";
  const goesOnPlaying = useRef(false);

  useEffect(() => {
    if (selected === undefined) return;
    playerRef.current?.pause();
    holdClip(selected);
  }, [playerRef, selected]);
  useEffect(() => {
    // An Undo has removed the clip, or the playhead has left it.
    if (isHeld && !target) releaseClip();
  }, [isHeld, target]);
  useEffect(() => {
    if (!isHeld || !isPlaying) return;
    // The clip comes back into the preview, which stops the film for a moment.
    releaseClip();
    goesOnPlaying.current = true;
  }, [isHeld, isPlaying]);
  useEffect(() => {
    // Let go before it was hidden or moved, the clip needn't be drawn again.
    if (!isHeld && drawn.current) onPreviewDrawn(drawn.current);
  }, [isHeld, drawn]);
  useEffect(() => {
    if (target || !goesOnPlaying.current) return;
    goesOnPlaying.current = false;
    playerRef.current?.play();
  }, [playerRef, target]);
  useEffect(() => closeFence, []);
  useShortcut(SHORTCUT_ACTIONS.EDIT_TEXT, () => {
    const [selected] = store.get(selectedClipsAtom);
    const clip = selected && clipAt(store.get(draftAtom), selected);
    if (clip?.type !== "text") return;
    const { id, displayRange } = clip.base.base;
    const time = store.get(playheadAtom);
    playerRef.current?.pause();
    if (time < displayRange.startTime || time >= displayRange.endTime)
      playerRef.current?.seek(displayRange.startTime);
    startTyping(id);
  });

  if (!target || !area.current) return null;
  if (isTyping && isText(target.clip))
    return (
      <TextField
        key={target.clip.base.base.id}
        clip={target.clip}
        preview={preview}
        onShown={hideHeldClip}
        onFinished={(isLeft) => (isLeft ? releaseClip() : endTyping())}
      />
    );
  return (
    <FenceStage
      key={target.clip.base.base.id}
      container={area.current}
      clip={target.clip}
      preview={preview}
      isHeld={isHeld}
      onContentLoaded={hideHeldClip}
      onFenceMoved={(rect) => moveHeldClip(rect, preview)}
      onFinishedEdit={(isKept) => {
        if (isKept) return releaseClip();
        closeFence();
        store.set(selectedClipsAtom, []);
      }}
    />
  );
}
