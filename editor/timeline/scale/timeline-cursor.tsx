import { useAtomValue } from "jotai";
import { type PointerEvent, type Ref, useImperativeHandle } from "react";
import { store } from "#app/store";
import { cn, useFollowedValue } from "#ui";
import { FRAME_DURATION, getSafeFpsTime } from "../../model/time-grid.ts";
import { useFollowPointer } from "../../shared/use-follow-pointer.ts";
import { selectedClipsAtom } from "../../state/model.ts";
import { durationAtom, playheadAtom } from "../../state/playback.ts";
import { unitLengthAtom } from "../../state/timeline.ts";
import { GUTTER, RULER_HEIGHT } from "./sizes.ts";

export interface TimelineCursorHandle {
  /** Moves the playhead, in seconds; nowhere behind the end of the project. */
  updateTargetTime(time: number): void;
}

interface TimelineCursorProps {
  contentLeft: number;
  /** Of the view. */
  width: number;
  onSeek: (time: number) => void;
  ref: Ref<TimelineCursorHandle>;
}

/** The playhead, across ruler and tracks. It can be dragged, and the preview follows. */
export function TimelineCursor({ contentLeft, width, onSeek, ref }: TimelineCursorProps) {
  // Shown at once where it is sent, before the preview has drawn the frame.
  const [time, show] = useFollowedValue(useAtomValue(playheadAtom));
  const scale = useAtomValue(unitLengthAtom);
  const [selected] = useAtomValue(selectedClipsAtom);
  const canTrim = selected !== undefined && selected.trackType !== "main";
  const followPointer = useFollowPointer();

  const updateTargetTime = (target: number) => {
    if (target > store.get(durationAtom)) return;
    show(target);
    onSeek(target);
  };
  useImperativeHandle(ref, () => ({ updateTargetTime }));

  const drag = (press: PointerEvent) => {
    if (press.button !== 0) return;
    const lastFrame = getSafeFpsTime(store.get(durationAtom) - FRAME_DURATION / 2);
    let shown = time;
    followPointer({
      onMove: ({ clientX }) => {
        const target = getSafeFpsTime(Math.max(time + (clientX - press.clientX) / scale, 0));
        const next = Math.min(target, lastFrame);
        if (next !== shown) updateTargetTime(next);
        shown = next;
      },
      onRelease: () => {},
    });
  };

  const place = time * scale - contentLeft + GUTTER;
  if (place < 0 || place > width) return null;
  const grip = "pointer-events-auto cursor-ew-resize touch-none";
  return (
    <div
      style={{ transform: `translateX(${place}px)` }}
      className="pointer-events-none absolute inset-y-0 -left-1.5 z-2 flex w-3 flex-col items-center"
    >
      <div
        onPointerDown={drag}
        style={{ height: RULER_HEIGHT }}
        className={cn(grip, "flex w-full justify-center")}
      >
        <div className="w-px bg-foreground" />
        <div className="absolute top-0 h-3.5 w-2.5 rounded-t-xs rounded-b-full bg-foreground" />
      </div>
      <div
        onPointerDown={drag}
        // An edge that can be dragged may lie right below.
        className={cn("flex flex-1 justify-center px-[3px]", !canTrim && grip)}
      >
        <div className="w-px bg-foreground" />
      </div>
    </div>
  );
}
