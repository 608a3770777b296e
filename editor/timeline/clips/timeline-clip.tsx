import { type KeyboardEvent, memo, type PointerEvent } from "react";
import { store } from "#app/store";
import { cn } from "#ui";
import { ClipId } from "../../model/clip-id.ts";
import { lengthOf } from "../../model/film-time.ts";
import { secondToTimePoint } from "../../model/time-text.ts";
import type { TrackClip } from "../../model/track-model.ts";
import { selectedClipsAtom } from "../../state/model.ts";
import { NARROW_CLIP, ROW_MARGIN } from "../scale/sizes.ts";
import type { RowKind } from "../tracks/rows.ts";
import { ClipContent } from "./clip-content.tsx";
import { clipGrounds } from "./clip-grounds.ts";
import { ClipVolume } from "./clip-volume.tsx";
import type { ClipEdge } from "./trim.ts";

export interface ClipPresses {
  pressClip: (press: PointerEvent, id: ClipId, kind: RowKind) => void;
  pressEdge: (press: PointerEvent, id: ClipId, edge: ClipEdge) => void;
}

interface TimelineClipProps extends ClipPresses {
  data: TrackClip;
  trackType: RowKind;
  trackIndex: number;
  /** Position in the track. */
  index: number;
  /** Pixels for each second. */
  scale: number;
  /** The part that is drawn, in pixels from the clip's left edge. */
  from: number;
  to: number;
  isSelected: boolean;
  isDragged: boolean;
  /** The one clip of its row that the Tab key stops at. */
  isTabStop: boolean;
}

/** In pixels. Of a narrower clip the gap to its neighbour would leave nothing to see. */
const LEAST_FRAMED = 8;

export function isFramed({ base }: TrackClip, scale: number): boolean {
  return lengthOf(base.base.displayRange) * scale > LEAST_FRAMED;
}

/** A clip on its track, with what can be done to it while it is selected. */
export const TimelineClip = memo(function TimelineClip({
  data,
  trackType,
  trackIndex,
  index,
  scale,
  from,
  to,
  isSelected,
  isDragged,
  isTabStop,
  pressClip,
  pressEdge,
}: TimelineClipProps) {
  const { displayRange } = data.base.base;
  const width = lengthOf(displayRange) * scale;
  const isNarrow = width <= NARROW_CLIP;
  const id = new ClipId({ trackType, trackIndex, clipIndex: index, clipType: data.type });
  const select = (press: KeyboardEvent) => {
    if (press.key !== "Enter" || isSelected) return;
    // Of a selected text, Enter opens it for typing.
    press.preventDefault();
    store.set(selectedClipsAtom, [id]);
  };
  return (
    <div
      data-clip
      style={{ left: displayRange.startTime * scale, width, top: ROW_MARGIN, bottom: ROW_MARGIN }}
      className={cn("absolute", isDragged && "opacity-40")}
    >
      {/* biome-ignore lint/a11y/useSemanticElements: a button would take Space from playback */}
      <div
        role="button"
        tabIndex={isTabStop ? 0 : -1}
        aria-pressed={isSelected}
        aria-label={labelOf(data)}
        onPointerDown={(press) => press.button === 0 && pressClip(press, id, trackType)}
        onKeyDown={select}
        className={cn(
          "absolute inset-0 cursor-pointer touch-none overflow-hidden rounded-sm outline-offset-0",
          "after:pointer-events-none after:absolute after:inset-0 after:rounded-sm hover:after:border hover:after:border-neutral-8",
          isFramed(data, scale) && "after:border after:border-background",
          isSelected && "after:border-2 after:border-brand hover:after:border-brand",
          clipGrounds[trackType],
        )}
      >
        <ClipContent kind={trackType} clip={data} view={{ from, to, scale }} width={width} />
      </div>
      {trackType !== "main" && (
        // Always there: a press on a handle may end the selection before it is heard here.
        <div className={cn(!isSelected && "invisible")}>
          <TrimHandle edge="start" onPress={(press) => pressEdge(press, id, "start")} />
          <TrimHandle edge="end" onPress={(press) => pressEdge(press, id, "end")} />
        </div>
      )}
      {isSelected && hasVolume(trackType) && "volume" in data.base && (
        <ClipVolume
          id={id}
          volume={data.base.volume}
          className={cn(
            "z-1",
            trackType === "main" ? "bottom-1" : "top-1/2 -translate-y-1/2",
            isNarrow ? "-right-8" : "right-1.5",
          )}
        />
      )}
    </div>
  );
});

interface TrimHandleProps {
  edge: ClipEdge;
  onPress: (press: PointerEvent) => void;
}

function TrimHandle({ edge, onPress }: TrimHandleProps) {
  return (
    <div
      data-edge={edge}
      onPointerDown={(press) => press.button === 0 && onPress(press)}
      className={cn(
        "absolute inset-y-0 z-1 flex w-3 cursor-col-resize touch-none items-center justify-center",
        edge === "start" ? "-left-1.5" : "-right-1.5",
      )}
    >
      <div className="h-5 w-1 rounded-full bg-white shadow-sm ring-1 ring-brand" />
    </div>
  );
}

function hasVolume(kind: RowKind): boolean {
  return kind === "main" || kind === "music" || kind === "audio";
}

function nameOf(clip: TrackClip): string | undefined {
  if ("compInfo" in clip.base) return clip.base.compInfo.layerInfos[0].textInfo.text;
  return "name" in clip ? clip.name : undefined;
}

/** Its text or name, and when it starts. */
function labelOf(clip: TrackClip): string {
  const name = nameOf(clip);
  const start = secondToTimePoint(clip.base.base.displayRange.startTime);
  return name ? `${name} ${start}` : start;
}
