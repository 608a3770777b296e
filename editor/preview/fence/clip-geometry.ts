/** Where the clips over the film lie on the preview. Lengths are pixels of the page. */

import {
  type AssetTransform,
  type CornerRect,
  contains,
  fromCornerRect,
  type Placement,
  pictureSize,
  place,
  placeText,
  type Size,
  toCornerRect,
  transformOf,
} from "#draft";
import { ClipId } from "../../model/clip-id.ts";
import type {
  FilmClip,
  StickerClip,
  TextClip,
  TrackClip,
  TrackModel,
} from "../../model/track-model.ts";
import { layoutTextClip } from "./text-layout.ts";

export type OverlayClip = FilmClip | StickerClip | TextClip;

/** The kinds that can be moved on the preview, from the back to the front. */
const overlayKinds = ["video", "sticker", "text"] as const;

/** A clip's box, relative to the preview and turned about its top-left corner. */
export type FenceRect = CornerRect;

export interface FenceTarget {
  clip: OverlayClip;
  id: ClipId;
}

/** Every clip that can be moved on the preview, those in front first. */
export function overlaysOf(model: TrackModel): FenceTarget[] {
  return overlayKinds
    .flatMap((trackType) => {
      const tracks: OverlayClip[][] = model[trackType];
      return tracks.flatMap((track, trackIndex) =>
        track.map((clip, clipIndex) => ({
          clip,
          id: new ClipId({ trackType, trackIndex, clipIndex, clipType: clip.type }),
        })),
      );
    })
    .reverse();
}

/** Whether a clip is on the screen at a time of the timeline. */
export function isShownAt({ base }: TrackClip, time: number): boolean {
  const { startTime, endTime } = base.base.displayRange;
  return startTime <= time && time <= endTime;
}

/** The front clip under a point of the preview. */
export function hitTestClip(
  x: number,
  y: number,
  model: TrackModel,
  time: number,
  preview: Size,
): FenceTarget | undefined {
  return overlaysOf(model).find(
    ({ clip }) => isShownAt(clip, time) && contains(placementOf(clip, preview), x, y),
  );
}

export function clipRectOnMonitor(clip: OverlayClip, preview: Size): FenceRect {
  return toCornerRect(placementOf(clip, preview));
}

/** The placement that gives a clip this box. */
export function fenceRectToTransform(
  rect: FenceRect,
  clip: OverlayClip,
  preview: Size,
): AssetTransform {
  const placement = fromCornerRect(rect);
  const transform = transformOf(placement, naturalSize(clip, preview), preview);
  if (!isText(clip)) return transform;
  const { lineHeight: before, height } = layoutTextClip(clip, preview);
  const lineHeight = (before * rect.height) / height;
  const scale = (lineHeight / Math.min(preview.width, preview.height)) * 100;
  return { ...transform, scaleX: scale, scaleY: scale };
}

export function isText(clip: OverlayClip): clip is TextClip {
  return clip.type === "text" || clip.type === "subtitle";
}

function placementOf(clip: OverlayClip, preview: Size): Placement {
  const { assetTransform } = clip.base.propertyKeyFrames[0];
  const natural = naturalSize(clip, preview);
  return isText(clip)
    ? placeText(natural, preview, assetTransform)
    : place(natural, preview, assetTransform);
}

/** At scale 100; a text's as it is. */
function naturalSize(clip: OverlayClip, preview: Size): Size {
  if (isText(clip)) return layoutTextClip(clip, preview);
  const { outputWidth: width = 0, outputHeight: height = 0 } = clip.base;
  const positioningMethod =
    "positioningMethod" in clip.base ? clip.base.positioningMethod : undefined;
  return pictureSize({ width, height }, preview, positioningMethod);
}
