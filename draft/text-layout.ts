/** How a text of the draft is laid out, shared by the engine and the editor's on-canvas frame. */

import type { AssetTransform, TextInfoModel } from "./draft.generated.js";
import { type Placement, place, type Size } from "./frame-geometry.ts";
import { breakLines, type MeasureText } from "./line-breaks.ts";

/** Lines are wrapped at this part of the frame's width. */
const MAX_WIDTH = 0.9;

/** Texts count outline, glow and letter spacing in pixels of a frame whose shorter side has so many. */
const SHORTER_SIDE = 540;

export function widestLine(frame: Size): number {
  return frame.width * MAX_WIDTH;
}

/** The size of such a pixel in a frame of another size, where the text then looks alike. */
export function textPixel({ width, height }: Size): number {
  return Math.min(width, height) / SHORTER_SIDE;
}

export interface TextLayout extends Size {
  lines: string[];
  /** Also the font size. */
  lineHeight: number;
  /** From the middle of a line to that of the next. */
  lineDistance: number;
}

interface LineSettings {
  /** Between two lines, in percent of their height. */
  lineSpace?: number;
  /** Lines are wrapped here, not at the frame's edge. */
  wrapWidth?: number;
}

/** What a text says about its lines, in pixels of the frame. */
export function lineSettingsOf({ lineSpace, autoWrap }: TextInfoModel, frame: Size): LineSettings {
  const { hadAdjustMaxWidth, docWidth = 0 } = autoWrap ?? {};
  const hasWidth = hadAdjustMaxWidth && docWidth > 0;
  return { lineSpace, wrapWidth: hasWidth ? docWidth * textPixel(frame) : undefined };
}

/** Height of one line: the scale is percent of the frame's shorter side. A text can't be mirrored. */
export function textLineHeight(frame: Size, { scaleX = 100 }: AssetTransform = {}): number {
  return scaleX > 0 ? (Math.min(frame.width, frame.height) * scaleX) / 100 : 0;
}

/**
 * A caption of scale s is s / ratio percent of the frame's height high.
 * `aspectRatio` is the frame's width divided by its height.
 */
export function getPositionRatio(aspectRatio: number): number {
  return aspectRatio < 1 ? 1 / aspectRatio : 1;
}

/** Breaks a text into lines that fit, and gives the size of the box around them. */
export function layoutText(
  text: string,
  frame: Size,
  lineHeight: number,
  measure: MeasureText,
  { lineSpace = 0, wrapWidth = widestLine(frame) }: LineSettings = {},
): TextLayout {
  const lines = text.split(/\r?\n/).flatMap((line) => breakLines(line, wrapWidth, measure));
  const width = Math.max(...lines.map(measure));
  const lineDistance = lineHeight * (1 + lineSpace / 100);
  return { lines, lineHeight, lineDistance, width, height: lineDistance * lines.length };
}

/** Centres a laid-out text on the position of its transform. */
export function placeText(size: Size, frame: Size, transform: AssetTransform = {}): Placement {
  return place(size, frame, { ...transform, scaleX: 100, scaleY: 100 });
}
