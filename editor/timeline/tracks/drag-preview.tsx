import { cn } from "#ui";
import { lengthOf } from "../../model/film-time.ts";
import { ClipContent } from "../clips/clip-content.tsx";
import { clipGrounds } from "../clips/clip-grounds.ts";
import { ROW_HEIGHT, ROW_MARGIN } from "../scale/sizes.ts";
import type { DraggedClip } from "./drag-manager.ts";

/** Where a dragged clip would come to lie, and what it lines up with. */
export function DragPreview({
  clip,
  kind,
  startTime,
  top,
  guide,
  landing,
  scale,
}: DraggedClip & { scale: number }) {
  const width = lengthOf(clip.base.base.displayRange) * scale;
  const isOnTrack = landing && !landing.isNewTrack;
  return (
    <div className="pointer-events-none absolute inset-y-0 left-0 z-3">
      {guide !== undefined && (
        <div style={{ left: guide * scale }} className="absolute inset-y-0 w-px bg-brand" />
      )}
      {landing?.isNewTrack && (
        <div
          style={{ top: landing.top - 1, left: startTime * scale, width }}
          className="absolute h-0.5 rounded-full bg-brand"
        />
      )}
      <div
        style={{
          left: startTime * scale,
          top: (isOnTrack ? landing.top : top) + ROW_MARGIN,
          width,
          height: ROW_HEIGHT - 2 * ROW_MARGIN,
        }}
        className={cn(
          "absolute overflow-hidden rounded-sm border-2 border-brand bg-background shadow-md",
          !landing && "border-negative opacity-60",
        )}
      >
        <div className={cn("size-full", clipGrounds[kind])}>
          <ClipContent kind={kind} clip={clip} view={{ from: 0, to: width, scale }} width={width} />
        </div>
      </div>
    </div>
  );
}
