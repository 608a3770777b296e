import type { MergedSegment } from "../model/transcript.ts";
import { isCJK } from "../model/words.ts";

/** Of a row as it is drawn, in pixels. Only guesses need them, so they may be a little off. */
const AROUND_TEXT = 52;
const LINE_HEIGHT = 32;
const LETTER_WIDTH = 8;
const SIDE_MARGINS = 48;

/**
 * Heights of the list's rows. A row is measured when it is drawn. Until then it counts as high as it was
 * before the last edit, which keeps the text where it is, or as its words let expect.
 */
export class RowHeights {
  #measured = new Set<number>();
  #rows: readonly MergedSegment[];
  #width: number;
  #known: Map<number, number>;

  /** @param known heights by the rows' begin in the film, for as long as the width stays */
  constructor(rows: readonly MergedSegment[], width: number, known: Map<number, number>) {
    this.#rows = rows;
    this.#width = width;
    this.#known = known;
  }

  hasFixedWidth = () => true;
  hasFixedHeight = () => false;
  getWidth = () => this.#width;

  has(index: number): boolean {
    return this.#measured.has(index);
  }

  set(index: number, _column: number, _width: number, height: number): void {
    this.#measured.add(index);
    this.#known.set(this.#rows[index].begin_time, height);
  }

  getHeight(index: number): number {
    const row = this.#rows[index];
    return this.#known.get(row.begin_time) ?? guessHeight(row, this.#width);
  }
}

function guessHeight({ words }: MergedSegment, width: number): number {
  let letters = 0;
  for (const { text } of words) letters += isCJK(text) ? 2 * text.length : text.length + 1;
  const lines = Math.ceil((letters * LETTER_WIDTH) / (width - SIDE_MARGINS));
  return AROUND_TEXT + lines * LINE_HEIGHT;
}
