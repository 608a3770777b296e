import { POSITIONING_COVER } from "#draft";
import type { FilmClip } from "../../model/track-model.ts";

/** Whether the film covers the frame, or lies whole inside it. */
export type LayoutMode = "fill" | "fit";

const POSITIONING_INSIDE = 3;

export function layoutModeOf({ base }: FilmClip): LayoutMode {
  return base.positioningMethod === POSITIONING_COVER ? "fill" : "fit";
}

/** Within a recipe of `draftAtom`. */
export function applyLayoutMode(clips: FilmClip[], layout: LayoutMode): void {
  const positioningMethod = layout === "fill" ? POSITIONING_COVER : POSITIONING_INSIDE;
  for (const { base } of clips) base.positioningMethod = positioningMethod;
}
