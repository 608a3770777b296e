import { toCome } from "../../to-come.ts";
import type { TranscriptWord, ValidSegment, ValidWord, WordAddress } from "./transcript.ts";

/** A silence. */
export function isGapWord(word: TranscriptWord): boolean {
  return toCome(word);
}

/** A silence long enough to be shown. */
export function isShowedGapWord(word: TranscriptWord): boolean {
  return toCome(word);
}

/** A silence that is cut and restored with the word beside it. */
export function isHiddenGapWord(word: TranscriptWord): boolean {
  return toCome(word);
}

/** The hidden silence right after (`forward`) or before a word. */
export function findAdjacentHiddenGapWord(
  transcript: readonly ValidSegment[],
  word: WordAddress,
  forward: boolean,
): ValidWord | undefined {
  return toCome(transcript, word, forward);
}

/** Whether a text is written without blanks between its words. */
export function isCJK(text: string): boolean {
  return toCome(text);
}

/** The words as one text, without their punctuation. */
export function wordsToSentence(words: readonly TranscriptWord[]): string {
  return toCome(words);
}
