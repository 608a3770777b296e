import type { PointerEvent } from "react";
import { cn } from "#ui";
import { ClipId } from "../../model/clip-id.ts";
import type { TrackClip } from "../../model/track-model.ts";
import { ROW_MARGIN, THUMBNAIL_HEIGHT } from "../scale/sizes.ts";
import { clipGrounds } from "./clip-grounds.ts";
import { SheetPicture } from "./film-thumbnails.tsx";
import { clipIndexAt, spriteFramesAcrossCuts } from "./sprite-frames.ts";
import type { ClipPresses } from "./timeline-clip.tsx";

interface FilmStripProps extends Pick<ClipPresses, "pressClip"> {
  /** The whole main track. */
  clips: readonly TrackClip[];
  trackIndex: number;
  /** The stretch that is drawn, in pixels from the beginning of the timeline. */
  drawnFrom: number;
  drawnTo: number;
  /** Pixels for each second. */
  scale: number;
}

/**
 * Stands for the clips of the film that are too narrow to be told apart: of a long film with many cuts,
 * hundreds are in view. A press selects the one under the pointer.
 */
export function FilmStrip({
  clips,
  trackIndex,
  drawnFrom,
  drawnTo,
  scale,
  pressClip,
}: FilmStripProps) {
  const [first] = clips;
  const sheets = (first && "spriteInfo" in first && first.spriteInfo) || [];
  const end = (clips.at(-1)?.base.base.displayRange.endTime ?? 0) * scale;
  const from = Math.max(drawnFrom, 0);
  const to = Math.min(drawnTo, end);
  const stretch = { scale, height: THUMBNAIL_HEIGHT };
  const press = (press: PointerEvent) => {
    const { left } = press.currentTarget.getBoundingClientRect();
    const clipIndex = clipIndexAt(clips, (from + press.clientX - left) / scale);
    const clipType = clips[clipIndex]?.type;
    if (press.button === 0 && clipType)
      pressClip(press, new ClipId({ trackType: "main", trackIndex, clipIndex, clipType }), "main");
  };
  return (
    <div
      data-clip
      onPointerDown={press}
      style={{ left: from, width: to - from, top: ROW_MARGIN, bottom: ROW_MARGIN }}
      className={cn(
        "absolute cursor-pointer touch-none overflow-hidden rounded-sm",
        clipGrounds.main,
      )}
    >
      {spriteFramesAcrossCuts(sheets, clips, stretch, from, to).map((thumbnail) => (
        <SheetPicture key={thumbnail.slot} sheet={sheets[0]} start={from} {...thumbnail} />
      ))}
    </div>
  );
}
