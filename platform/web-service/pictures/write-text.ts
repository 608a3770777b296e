import type { SKRSContext2D } from "@napi-rs/canvas";
import { layoutText, type Size } from "#draft";
import { directionOf } from "#platform/render-engine/drawing";
import { registerFonts } from "../render/canvas-fonts.ts";
import type { Box } from "./cut-out.ts";

/** Height of the letters, in parts of the box's height and width. */
const largestLetters = { width: 0.12, height: 0.5 };
/** In parts of the box's shorter side. Smaller ones can't be read. */
const smallestLetters = 0.035;
const lineDistance = 1.25;

let families: string | undefined;
/** The fonts are read when the first text is written. */
function fontOf(size: number): string {
  families ??= registerFonts({}).familyOf(undefined, true);
  return `700 ${size}px ${families}`;
}

/** Writes a text as large as its box allows. What is too long for it ends in "…". */
export function writeText(
  context: SKRSContext2D,
  text: string,
  box: Box,
  align: "left" | "center",
): void {
  const { lines, size } = fitLines(context, text.trim(), box);
  context.font = fontOf(size);
  context.textAlign = align;
  context.direction = directionOf(text);
  context.textBaseline = "middle";
  const step = size * lineDistance;
  const top = box.y + (box.height - lines.length * step) / 2;
  const x = align === "left" ? box.x : box.x + box.width / 2;
  for (const [index, line] of lines.entries()) {
    context.fillText(line, x, top + (index + 0.5) * step);
  }
}

function fitLines(context: SKRSContext2D, text: string, { width, height }: Size) {
  const wrap = (size: number) => {
    context.font = fontOf(size);
    return layoutText(text, { width, height }, size, (part) => context.measureText(part).width);
  };
  const smallest = Math.min(width, height) * smallestLetters;
  const largest = Math.min(width * largestLetters.width, height * largestLetters.height);
  for (let size = largest; size > smallest; size *= 0.92) {
    const { lines } = wrap(size);
    if (lines.length * size * lineDistance <= height) return { lines, size };
  }
  const { lines } = wrap(smallest);
  const room = Math.floor(height / (smallest * lineDistance));
  if (lines.length <= room) return { lines, size: smallest };
  return { lines: [...lines.slice(0, room - 1), `${lines[room - 1]}…`], size: smallest };
}
