import { WordState, WordType } from "#app/contract";
import type { TranscriptWord, ValidSegment, ValidWord, WordAddress } from "./transcript.ts";

/** Silences are shown from this length on, in milliseconds. */
const GAP_WORD_SHOW_THRESHOLD = 500;

/**
 * Recognised words may lie this far apart (milliseconds); what is between belongs to the first of them. Where
 * more is missing, words were taken out of the transcript.
 */
export const SMALLEST_HOLE = 40;

/** A silence. */
export function isGapWord(word: Pick<TranscriptWord, "word_type">): boolean {
  return word.word_type === WordType.SILENCE;
}

/** A silence long enough to be shown. */
export function isShowedGapWord(word: TranscriptWord): boolean {
  return isGapWord(word) && word.end_time - word.begin_time >= GAP_WORD_SHOW_THRESHOLD;
}

/** A silence that is cut and restored with the word beside it. */
export function isHiddenGapWord(word: TranscriptWord): boolean {
  return isGapWord(word) && !isShowedGapWord(word);
}

/** Silences have none, and a word that reaches over a cut goes on behind it without any. */
export function hasLetters(word: Pick<TranscriptWord, "text">): boolean {
  return word.text.trim() !== "";
}

/** A word that takes no place on the page. */
export function isInvisible(word: TranscriptWord): boolean {
  return !hasLetters(word) && !isShowedGapWord(word);
}

/** A word that captions show. */
export function isCaptionWord(word: TranscriptWord): boolean {
  return !isGapWord(word) && word.state === WordState.NORMAL;
}

/** The hidden silence right after (`forward`) or before a word. */
export function findAdjacentHiddenGapWord(
  transcript: readonly ValidSegment[],
  { segmentIndex, wordIndex }: WordAddress,
  forward: boolean,
): ValidWord | undefined {
  const step = forward ? 1 : -1;
  const adjacent =
    transcript[segmentIndex]?.words[wordIndex + step] ??
    transcript[segmentIndex + step]?.words.at(forward ? 0 : -1);
  return adjacent && isHiddenGapWord(adjacent) ? adjacent : undefined;
}

/** How a word goes on behind the cuts that it reaches over. */
export function findRestOfWord(
  transcript: readonly ValidSegment[],
  { segmentIndex, wordIndex }: WordAddress,
): ValidWord[] {
  const rest: ValidWord[] = [];
  for (let index = segmentIndex; index < transcript.length; index++) {
    const from = index === segmentIndex ? wordIndex + 1 : 0;
    for (const word of transcript[index].words.slice(from)) {
      if (hasLetters(word) && word.state === WordState.NORMAL) return rest;
      if (!hasLetters(word) && !isGapWord(word)) rest.push(word);
    }
  }
  return rest;
}

/** Whether a text is Chinese, Japanese or Korean. */
export function isCJK(text: string): boolean {
  return /[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\p{Script=Hangul}]/u.test(text);
}

/** Korean has its own letters, but puts blanks between words like most languages. */
export function isFollowedByBlank(text: string): boolean {
  return !isCJK(text) || /\p{Script=Hangul}/u.test(text);
}

/** The words as one text, without their punctuation. */
export function wordsToSentence(words: readonly Pick<TranscriptWord, "text">[]): string {
  let sentence = "";
  for (const word of words) {
    const text = word.text.trim();
    if (text) sentence += isFollowedByBlank(text) ? `${text} ` : text;
  }
  return sentence.trimEnd();
}
