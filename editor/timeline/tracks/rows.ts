import type { TrackClip, TrackKind, TrackModel } from "../../model/track-model.ts";
import { tracksOf } from "../../model/track-model.ts";
import { MAIN_ROW_HEIGHT, ROW_HEIGHT } from "../scale/sizes.ts";

/** Captions have no rows: the transcript is where they are edited. */
export type RowKind = Exclude<TrackKind, "subtitle">;

/** From top to bottom. */
const rowKinds: readonly RowKind[] = ["text", "sticker", "video", "main", "music", "audio"];

/** What lies over the film: the track in front is drawn on top. */
export function isFrontOnTop(kind: RowKind): boolean {
  return kind === "text" || kind === "sticker" || kind === "video";
}

/** A track as it is drawn. */
export interface Row {
  kind: RowKind;
  trackIndex: number;
  clips: readonly TrackClip[];
  /** In pixels, from the top of the list. */
  top: number;
  height: number;
}

/** The tracks that hold clips, and the main track in any case. */
export function layoutRows(model: TrackModel): Row[] {
  let top = 0;
  return rowKinds.flatMap((kind) => {
    const tracks = tracksOf(model, kind).map((clips, trackIndex) => ({ clips, trackIndex }));
    if (isFrontOnTop(kind)) tracks.reverse();
    const shown = tracks.filter(({ clips }) => clips.length > 0);
    if (kind === "main" && shown.length === 0) shown.push({ clips: [], trackIndex: 0 });
    return shown.map((track): Row => {
      const height = kind === "main" ? MAIN_ROW_HEIGHT : ROW_HEIGHT;
      const row = { kind, ...track, top, height };
      top += height;
      return row;
    });
  });
}

/** Where the list ends, in pixels. */
export function heightOf(rows: readonly Row[]): number {
  const last = rows[rows.length - 1];
  return last ? last.top + last.height : 0;
}

/** Where the last clip on any row ends, in seconds. */
export function endOfRows(rows: readonly Row[]): number {
  return Math.max(0, ...rows.map(({ clips }) => clips.at(-1)?.base.base.displayRange.endTime ?? 0));
}
