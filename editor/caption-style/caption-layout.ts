/**
 * Where the captions lie, on one line or taking turns on two. Heights are percent of the frame's height,
 * scales percent of its shorter side.
 */

import { getPositionRatio } from "#draft";
import type { AspectRatio } from "../model/aspect-ratio.ts";
import { DefaultSubtitleSetting } from "../model/default-subtitle-setting.ts";
import { type TextClip, withTransform } from "../model/track-model.ts";
import { createLinearMapper, type LinearMapper } from "../shared/linear-mapper.ts";

export interface CaptionLayout {
  lines: 1 | 2;
  /** Height of one line. */
  scale: number;
  /** Of all lines together: 0 is the top of the frame, 100 its bottom. */
  position: number;
}

/** The scales of font sizes from 1 to 100. */
export const fontSizeMapper = createLinearMapper([1, 100], [1, 20]);

/** Room between two lines, as a scale. */
const CAPTION_LINE_GAP = 2;
/** Heights are sums, whose last digits may be off. */
const ROUNDING = 0.01;

/** The present layout, told by the first two captions. */
export function captionLayoutOf(
  [first, second]: readonly TextClip[],
  aspectRatio: AspectRatio,
): CaptionLayout {
  const { scaleX, positionY } = first?.base.propertyKeyFrames[0].assetTransform ?? {};
  const scale = scaleX ?? fontSizeMapper.map(DefaultSubtitleSetting.scale);
  const other = second?.base.propertyKeyFrames[0].assetTransform.positionY;
  const lines = second && other !== positionY ? 2 : 1;
  const position =
    positionY === undefined
      ? DefaultSubtitleSetting.defaultPositionY
      : Math.round(heightsOf({ lines, scale }, aspectRatio).firstLine.unmap(positionY));
  return { lines, scale, position };
}

/** The captions of a track, placed anew. */
export function layoutCaptions(
  track: readonly TextClip[],
  layout: CaptionLayout,
  aspectRatio: AspectRatio,
): TextClip[] {
  const { firstLine, distance } = heightsOf(layout, aspectRatio);
  const height = firstLine.map(layout.position);
  return track.map((clip, index) =>
    withTransform(clip, {
      scaleX: layout.scale,
      scaleY: layout.scale,
      positionY: height + (index % 2) * distance,
    }),
  );
}

/** Whether captions that take turns on two lines would touch each other in a frame of this shape. */
export function areLinesTooClose(captions: readonly TextClip[], aspectRatio: AspectRatio): boolean {
  const layout = captionLayoutOf(captions, aspectRatio);
  if (layout.lines === 1) return false;
  const [first = 0, second = 0] = captions.map(
    ({ base }) => base.propertyKeyFrames[0].assetTransform.positionY,
  );
  return Math.abs(second - first) < heightsOf(layout, aspectRatio).distance - ROUNDING;
}

interface Heights {
  /** The middle of the first line for each position: no line ever leaves the frame. */
  firstLine: LinearMapper;
  /** From the first line to the second. */
  distance: number;
}

function heightsOf(
  { lines, scale }: Omit<CaptionLayout, "position">,
  { num, den }: AspectRatio,
): Heights {
  const ratio = getPositionRatio(num / den);
  const half = scale / 2 / ratio;
  const distance = ((lines - 1) * (scale + CAPTION_LINE_GAP)) / ratio;
  return { firstLine: createLinearMapper([0, 100], [half, 100 - half - distance]), distance };
}
