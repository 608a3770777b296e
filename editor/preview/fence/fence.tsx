import type Konva from "konva";
import { useEffect, useRef, useState } from "react";
import { Group, Rect, Transformer } from "react-konva";
import { getCssVariableColor } from "#app";
import type { Size } from "#draft";
import type { PreviewBox } from "../use-preview-box.ts";
import type { FenceRect } from "./clip-geometry.ts";
import { FenceContent, type FenceContentProps } from "./fence-content.tsx";
import type { TurnHandle } from "./turn-handle.ts";

/** Degrees within which a turned clip takes the nearest quarter turn. */
const FENCE_SNAP_TOLERANCE = 2;
/** Least width and height. */
const FENCE_MIN_SIZE = 5;
const CORNERS = ["top-left", "top-right", "bottom-left", "bottom-right"];

interface FenceProps extends FenceContentProps {
  stage: Size;
  preview: PreviewBox;
  turnHandle: TurnHandle;
  /** At every step of a drag, of the clip or of a handle. */
  onFenceTransformed: (rect: FenceRect) => void;
  /** A drag has ended. */
  onFenceMoved: (rect: FenceRect) => void;
}

/** A clip's copy in a frame by which it is moved, scaled and turned. */
export function Fence({
  stage,
  turnHandle,
  onFenceTransformed,
  onFenceMoved,
  ...content
}: FenceProps) {
  const { preview, rect } = content;
  const frame = useRef<Konva.Rect>(null);
  const [accent] = useState(() => getCssVariableColor("--brand"));
  const transformer = useRef<Konva.Transformer>(null);
  useEffect(() => {
    if (frame.current) transformer.current?.nodes([frame.current]);
  }, []);

  const { x, y } = preview;
  const getFenceRect = ({ target }: Konva.KonvaEventObject<Event>): FenceRect => {
    const size = {
      width: target.width() * target.scaleX(),
      height: target.height() * target.scaleY(),
    };
    target.setAttrs({ ...size, scaleX: 1, scaleY: 1 });
    return { ...size, x: target.x() - x, y: target.y() - y, rotate: target.rotation() };
  };
  return (
    <>
      <Group clip={preview} listening={false}>
        <Group x={x} y={y}>
          <FenceContent {...content} />
        </Group>
      </Group>
      <Rect
        ref={frame}
        x={x + rect.x}
        y={y + rect.y}
        width={rect.width}
        height={rect.height}
        rotation={rect.rotate}
        fill="transparent"
        draggable
        onDragMove={(event) => onFenceTransformed(getFenceRect(event))}
        onDragEnd={(event) => onFenceMoved(getFenceRect(event))}
        onTransform={(event) => onFenceTransformed(getFenceRect(event))}
        onTransformEnd={(event) => onFenceMoved(getFenceRect(event))}
      />
      <Transformer
        ref={transformer}
        enabledAnchors={CORNERS}
        flipEnabled={false}
        rotateAnchorAngle={turnHandle.angle}
        rotateAnchorOffset={turnHandle.offset}
        rotationSnaps={[0, 90, 180, 270]}
        rotationSnapTolerance={FENCE_SNAP_TOLERANCE}
        boundBoxFunc={(old, next) =>
          Math.min(next.width, next.height) < FENCE_MIN_SIZE ? old : next
        }
        anchorDragBoundFunc={(_old, next) => ({
          x: Math.min(Math.max(next.x, 0), stage.width),
          y: Math.min(Math.max(next.y, 0), stage.height),
        })}
        borderStroke={accent}
        borderStrokeWidth={2}
        anchorStroke={accent}
        anchorStrokeWidth={2}
        anchorFill="#151518"
        anchorCornerRadius={6}
        anchorSize={12}
      />
    </>
  );
}
