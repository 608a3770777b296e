import type { SKRSContext2D } from "@napi-rs/canvas";
import { layoutText, type Size } from "#draft";
import { directionOf, type TextFonts } from "#platform/render-engine/drawing";
import { registerFonts } from "../render/canvas-fonts.ts";
import type { Box } from "./cut-out.ts";

/** Height of the letters, in parts of the box's height and width. */
const largestLetters = { width: 0.12, height: 0.5 };
/** In parts of the box's shorter side. Smaller ones can't be read. */
const SMALLEST_LETTERS = 0.035;
const LINE_DISTANCE = 1.25;
/** More can't be read in one picture. */
const MOST_CHARACTERS = 5000;

let fonts: TextFonts | undefined;
/** The fonts are read when the first text is written. */
function fontOf(text: string, size: number): string {
  fonts ??= registerFonts({});
  return `700 ${size}px ${fonts.familyOf(undefined, true, text)}`;
}

/** Writes a text as large as its box allows. What is too long for it ends in "…". */
export function writeText(
  context: SKRSContext2D,
  text: string,
  box: Box,
  align: "left" | "center",
): void {
  const { lines, size } = fitLines(context, text.trim(), box);
  context.font = fontOf(text, size);
  context.textAlign = align;
  context.direction = directionOf(text);
  context.textBaseline = "middle";
  const step = size * LINE_DISTANCE;
  const top = box.y + (box.height - lines.length * step) / 2;
  const x = align === "left" ? box.x : box.x + box.width / 2;
  for (const [index, line] of lines.entries()) {
    context.fillText(line, x, top + (index + 0.5) * step);
  }
}

/** From the largest letters to the smallest, each by the same part smaller. */
const SIZE_STEPS = 32;

function fitLines(context: SKRSContext2D, text: string, { width, height }: Size) {
  const measure = rulerOf(context, text);
  const smallest = Math.min(width, height) * SMALLEST_LETTERS;
  const largest = Math.max(
    smallest,
    Math.min(width * largestLetters.width, height * largestLetters.height),
  );
  const shown = text.slice(0, MOST_CHARACTERS);
  const wrapAt = (step: number) => {
    const size = largest * (smallest / largest) ** (step / SIZE_STEPS);
    const { lines } = layoutText(shown, { width, height }, size, (part) => measure(part) * size);
    return { lines, size, room: Math.floor(height / (size * LINE_DISTANCE)) };
  };
  let [large, small] = [-1, SIZE_STEPS];
  let fitted = wrapAt(small);
  while (small - large > 1) {
    const step = (large + small) >> 1;
    const tried = wrapAt(step);
    const isFitting = tried.lines.length <= tried.room;
    if (isFitting) fitted = tried;
    if (isFitting) small = step;
    else large = step;
  }
  const { lines, size, room } = fitted;
  if (lines.length <= room) return { lines, size };
  return { lines: [...lines.slice(0, room - 1), `${lines[room - 1]}…`], size };
}

const unspaced = String.raw`\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\p{Script=Thai}`;
/** One character of a script without blanks, with its marks, or several of another one. */
const measured = new RegExp(String.raw`[${unspaced}]\p{M}*|[^${unspaced}]{1,16}`, "gu");

/** Adds up widths, in parts of the letters' height. To measure each line anew takes seconds for a long text. */
function rulerOf(context: SKRSContext2D, whole: string): (text: string) => number {
  const widths = new Map<string, number>();
  context.font = fontOf(whole, 100);
  return (text) => {
    let sum = 0;
    for (const [part] of text.matchAll(measured)) {
      const width = widths.get(part) ?? context.measureText(part).width / 100;
      widths.set(part, width);
      sum += width;
    }
    return sum;
  };
}
