/** Edits of the transcript's text. Those that take a transcript work in place, on a `copyTranscript`. */

import { toCome } from "../../to-come.ts";
import type {
  AddressedWord,
  TranscriptSegment,
  TranscriptWord,
  ValidWord,
  WordAddress,
} from "./transcript.ts";

/** Joins a caption line with the next one. */
export function mergeTranscript(
  transcript: TranscriptSegment[],
  segmentIndex: number,
  wordIndex: number,
): void {
  toCome(transcript, segmentIndex, wordIndex);
}

/** Breaks a caption line before a word. */
export function splitTranscript(
  transcript: TranscriptSegment[],
  segmentIndex: number,
  wordIndex: number,
): void {
  toCome(transcript, segmentIndex, wordIndex);
}

/** The words with an edited text; the very same list when the text is what they say already. */
export function mergeWords(words: TranscriptWord[], text: string): TranscriptWord[] {
  return toCome(words, text);
}

/**
 * Replaces the words from the first to the last; deleted ones among them stay as they are. Gives the
 * replaced words whose marked clips have to go.
 */
export function correctTranscript(
  transcript: TranscriptSegment[],
  newWords: TranscriptWord[],
  range: [first: WordAddress, last: WordAddress],
): AddressedWord[] {
  return toCome(transcript, newWords, range);
}

/** Gives each group of words the text. A group that shares a word with an earlier one is left alone. */
export function correctAllGroups(
  transcript: TranscriptSegment[],
  groups: readonly ValidWord[][],
  text: string,
): void {
  toCome(transcript, groups, text);
}
