import { useAtomValue } from "jotai";
import { type RefObject, useEffect, useRef } from "react";
import { store } from "#app/store";
import type { TrackModel } from "../../model/track-model.ts";
import { selectedClipsAtom } from "../../state/model.ts";
import { playerStatusAtom } from "../../state/playback.ts";
import type { PreviewPlayerHandle } from "../preview-player-handle.ts";
import type { PreviewBox } from "../use-preview-box.ts";
import { FenceStage } from "./fence-stage.tsx";
import {
  closeFence,
  fenceTargetAtom,
  hideHeldClip,
  holdClip,
  isFenceHeldAtom,
  moveHeldClip,
  onPreviewDrawn,
  releaseClip,
  selectedOverlayAtom,
} from "./fence-state.ts";

interface FenceOverlayProps {
  /** The monitor area. */
  area: RefObject<HTMLElement | null>;
  preview: PreviewBox;
  /** The draft that the preview has drawn last. */
  drawn: RefObject<TrackModel | null>;
  playerRef: RefObject<PreviewPlayerHandle | null>;
}

/** Frames the clip that is to be moved: one that was pressed on the preview, or selected under the playhead. */
export function FenceOverlay({ area, preview, drawn, playerRef }: FenceOverlayProps) {
  const target = useAtomValue(fenceTargetAtom);
  const isHeld = useAtomValue(isFenceHeldAtom);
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

  if (!target || !area.current) return null;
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
