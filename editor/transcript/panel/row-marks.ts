import { createContext, type ReactNode } from "react";
import type { ValidWord } from "../model/transcript.ts";
import { TranscriptViewMode } from "./transcript-view-mode.ts";

/** What the rows show besides their words. It reaches them past the list, which isn't drawn anew then. */
export interface RowMarks {
  viewMode: TranscriptViewMode;
  /** Keys of words, like the two after it. */
  selectedWords: ReadonlySet<string>;
  matchedWords: ReadonlySet<string>;
  highlightWords: ReadonlySet<string>;
  /** Stands in place of the words that are being corrected. */
  editor?: { words: readonly ValidWord[]; box: ReactNode };
}

const none: ReadonlySet<string> = new Set();

export const RowMarksContext = createContext<RowMarks>({
  viewMode: TranscriptViewMode.transcript,
  selectedWords: none,
  matchedWords: none,
  highlightWords: none,
});
