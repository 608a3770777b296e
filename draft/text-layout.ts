/** How a text of the draft is laid out, shared by the engine and the editor's on-canvas frame. */

import type { AssetTransform, TextInfoModel } from "./draft.generated.js";
import { type Placement, place, type Size } from "./frame-geometry.ts";

/** Lines are wrapped at this part of the frame's width. */
const MAX_WIDTH = 0.9;

/** Width of a text in the text's font at a font size of `lineHeight`. */
type MeasureText = (text: string) => number;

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

/** What a text says about its lines. `pixel` is one of the page's, in which the draft counts widths. */
export function lineSettingsOf(
  { lineSpace, autoWrap }: TextInfoModel,
  pixel: number,
): LineSettings {
  const { hadAdjustMaxWidth, docWidth = 0 } = autoWrap ?? {};
  const hasWidth = hadAdjustMaxWidth && docWidth > 0;
  return { lineSpace, wrapWidth: hasWidth ? docWidth * pixel : undefined };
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
  { lineSpace = 0, wrapWidth = frame.width * MAX_WIDTH }: LineSettings = {},
): TextLayout {
  const lines = text.split(/\r?\n/).flatMap((line) => wrap(line, wrapWidth, measure));
  const width = Math.max(...lines.map(measure));
  const lineDistance = lineHeight * (1 + lineSpace / 100);
  return { lines, lineHeight, lineDistance, width, height: lineDistance * lines.length };
}

/** Centres a laid-out text on the position of its transform. */
export function placeText(size: Size, frame: Size, transform: AssetTransform = {}): Placement {
  return place(size, frame, { ...transform, scaleX: 100, scaleY: 100 });
}

/** Characters of scripts that are written without blanks. */
const unspaced = String.raw`\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\p{Script=Thai}`;
/** They never end a line, and those that close never begin one. */
const opening = "（［｛〈《「『【〔“‘";
const closing = "）］｝〉》」』】〕”’、。，．：；！？…";
/** Two of them also close, as in „German“: then no such character follows. */
const inWords = `[“‘](?![${unspaced}])`;

/** What stays on one line: a word, or one character of such a script, with its marks and the blanks before. */
const piece = new RegExp(
  String.raw`\s*[${opening}]*(?:[${unspaced}]\p{M}*|(?:[^\s${unspaced}${opening}]|${inWords})+)[${closing}]*|\s*[${opening}]+|\s+$`,
  "gu",
);

function wrap(line: string, maxWidth: number, measure: MeasureText): string[] {
  if (measure(line) <= maxWidth) return [line];
  const lines: string[] = [];
  let current = "";
  for (const [word] of line.matchAll(piece)) {
    if (measure(current + word) <= maxWidth) {
      current += word;
      continue;
    }
    if (current.trim()) lines.push(current.trimEnd());
    current = word.trimStart();
    while (measure(current) > maxWidth) {
      const head = longestHead(current, maxWidth, measure);
      if (head === current) break;
      lines.push(head);
      current = current.slice(head.length);
    }
  }
  if (current.trim() || lines.length === 0) lines.push(current.trimEnd());
  return lines;
}

/** As many of a word's characters as fit, at least one. */
function longestHead(word: string, maxWidth: number, measure: MeasureText): string {
  let head = "";
  for (const character of word) {
    if (head && measure(head + character) > maxWidth) break;
    head += character;
  }
  return head;
}
