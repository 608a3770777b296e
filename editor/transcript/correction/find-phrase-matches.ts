import { WordType } from "#app/contract";
import type { MergedSegment, ValidWord } from "../model/transcript.ts";
import { hasLetters, isCaptionWord, wordsToSentence } from "../model/words.ts";

export interface PhraseMatches {
  /** Each a phrase of words that follow one another in one row. */
  matchedGroups: ValidWord[][];
  /** The group that is the selection itself. */
  currentMatchIndex: number;
}

/**
 * Finds where else the selected words are said: the same number of words, with the same letters. Silences
 * and deleted words between them don't count.
 */
export function findPhraseMatches(
  rows: readonly MergedSegment[],
  selected: readonly ValidWord[],
): PhraseMatches {
  const phrase = selected.filter(isText);
  const target = wordsToSentence(phrase);
  const matchedGroups: ValidWord[][] = [];
  let currentMatchIndex = 0;
  if (phrase.length === 0) return { matchedGroups, currentMatchIndex };
  for (const row of rows) {
    const words = row.words.filter(isText);
    for (let start = 0; start + phrase.length <= words.length; start++) {
      const group = words.slice(start, start + phrase.length);
      if (wordsToSentence(group) !== target) continue;
      if (isSamePlace(group[0], phrase[0])) currentMatchIndex = matchedGroups.length;
      matchedGroups.push(group);
    }
  }
  return { matchedGroups, currentMatchIndex };
}

function isText(word: ValidWord): boolean {
  return word.word_type === WordType.WORD && isCaptionWord(word) && hasLetters(word);
}

function isSamePlace(a: ValidWord, b: ValidWord): boolean {
  return a.segmentIndex === b.segmentIndex && a.wordIndex === b.wordIndex;
}
