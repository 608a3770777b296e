import { type Size, textLineHeight, widestLine } from "#draft";
import type { TextFonts } from "#platform/render-engine/drawing";
import { createCanvas } from "../media/canvas.ts";
import { registerFonts } from "../render/canvas-fonts.ts";

/** Width to height of the narrowest frame in which a caption has room on one line. */
const NARROWEST_WIDE = 1.5;

/**
 * How much of a caption's room the words take, so many of them from a place on. Beyond 1 they don't fit:
 * wide films have captions of one line, others of two at most.
 * @param words with the blanks between them
 * @param scale of the caption, in percent of the frame's shorter side
 */
export function captionRoom(
  words: readonly string[],
  frame: Size,
  scale: number,
): (start: number, size: number) => number {
  const mostLines = frame.width / frame.height >= NARROWEST_WIDE ? 1 : 2;
  const lineWidth = widestLine(frame);
  const widths = widthsOf(words, textLineHeight(frame, { scaleX: scale }));

  return (start, size) => {
    let lines = 1;
    let width = 0;
    let whole = 0;
    for (const word of widths.slice(start, start + size)) {
      const isFull = width > 0 && width + word > lineWidth;
      if (isFull) lines++;
      width = isFull ? word : width + word;
      whole += word;
    }
    return lines > mostLines ? Number.POSITIVE_INFINITY : whole / lineWidth / mostLines;
  };
}

let fonts: TextFonts | undefined;

/** In the face and weight that captions have at first. */
function widthsOf(words: readonly string[], lineHeight: number): number[] {
  fonts ??= registerFonts({});
  const ruler = createCanvas(1, 1).getContext("2d");
  ruler.font = `700 ${lineHeight}px ${fonts.familyOf(undefined, true)}`;
  const known = new Map<string, number>();
  return words.map((word) => {
    const width = known.get(word) ?? ruler.measureText(word).width;
    known.set(word, width);
    return width;
  });
}
