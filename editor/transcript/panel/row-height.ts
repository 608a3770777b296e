import type { MergedSegment } from "../model/transcript.ts";
import { isCJK } from "../model/words.ts";

/** Of a row as it is drawn, in pixels. */
const AROUND_TEXT = 36;
const LINE_HEIGHT = 32;
const LETTER_WIDTH = 8;
const SIDE_MARGINS = 48;

/** How high a row will about be, before it is drawn and measured. */
export function guessRowHeight({ words }: MergedSegment, width: number): number {
  let letters = 0;
  for (const { text } of words) letters += isCJK(text) ? 2 * text.length : text.length + 1;
  const lines = Math.ceil((letters * LETTER_WIDTH) / (width - SIDE_MARGINS));
  return AROUND_TEXT + lines * LINE_HEIGHT;
}
