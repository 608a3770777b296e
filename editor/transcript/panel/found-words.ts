import type { ValidWord } from "../model/transcript.ts";

/** What a tool has found; the list marks it. */
export interface FoundWords {
  matchedWords: readonly ValidWord[];
  /** The match at which the user looks; the list brings it into view. */
  highlightWords: readonly ValidWord[];
}

export const nothingFound: FoundWords = { matchedWords: [], highlightWords: [] };
