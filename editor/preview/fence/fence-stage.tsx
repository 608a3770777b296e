import type Konva from "konva";
import { useRef } from "react";
import { Layer, Stage } from "react-konva";
import { SHORTCUT_ACTIONS, useShortcut } from "#app";
import { cn, useFollowedValue } from "#ui";
import { useClickOutside } from "../../shared/use-click-outside.ts";
import type { PreviewBox } from "../use-preview-box.ts";
import { clipRectOnMonitor, type FenceRect, type OverlayClip } from "./clip-geometry.ts";
import { Fence } from "./fence.tsx";
import { isOutsideFence } from "./is-outside-fence.ts";
import { placeTurnHandle } from "./turn-handle.ts";

/** The timeline's toolbar. A press there may concern the clip, which has to stay selected. */
export function isClipCommand({ target }: Event): boolean {
  return target instanceof Element && target.closest("[data-clip-commands]") !== null;
}

interface FenceStageProps {
  /** The monitor area, which the scene covers. */
  container: HTMLElement;
  clip: OverlayClip;
  preview: PreviewBox;
  /** False while the clip, let go, is drawn again: presses go to the preview then. */
  isHeld: boolean;
  onContentLoaded: () => void;
  onFenceMoved: (rect: FenceRect) => void;
  /** @param isKept false when the clip is about to be deleted */
  onFinishedEdit: (isKept: boolean) => void;
}

/** The scene over the monitor in which a clip is moved. */
export function FenceStage({
  container,
  clip,
  preview,
  isHeld,
  onContentLoaded,
  onFenceMoved,
  onFinishedEdit,
}: FenceStageProps) {
  const scene = useRef<HTMLDivElement>(null);
  const placed = clipRectOnMonitor(clip, preview);
  const [rect, setRect] = useFollowedValue(placed, isSameRect);
  useClickOutside(scene, (press) => {
    if (!isClipCommand(press)) onFinishedEdit(true);
  });
  // The toolbar's own handler, which was there before, has deleted the clip by then.
  useShortcut(SHORTCUT_ACTIONS.DELETE_CLIP, () => onFinishedEdit(false));

  const stage = { width: container.clientWidth, height: container.clientHeight };
  const finishOutside = ({ target }: Konva.KonvaEventObject<Event>) => {
    const point = target.getStage()?.getPointerPosition();
    if (!point || target.getParent()?.getClassName() === "Transformer") return;
    const place = { x: point.x - preview.x, y: point.y - preview.y };
    if (isOutsideFence(rect, place)) onFinishedEdit(true);
  };
  return (
    <div ref={scene} className={cn("absolute inset-0", !isHeld && "pointer-events-none")}>
      <Stage {...stage} onClick={finishOutside} onTap={finishOutside}>
        <Layer>
          <Fence
            stage={stage}
            clip={clip}
            preview={preview}
            rect={rect}
            // Where it was when the drag began: it mustn't leave the pointer.
            turnHandle={placeTurnHandle(placed, preview, stage)}
            onFenceTransformed={setRect}
            onFenceMoved={onFenceMoved}
            onContentLoaded={onContentLoaded}
          />
        </Layer>
      </Stage>
    </div>
  );
}

function isSameRect(a: FenceRect, b: FenceRect): boolean {
  return (
    a.x === b.x &&
    a.y === b.y &&
    a.width === b.width &&
    a.height === b.height &&
    a.rotate === b.rotate
  );
}
