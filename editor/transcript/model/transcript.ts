/** The speech of the film: segments of timed words, silences included. Times are milliseconds of the film. */

import type { WordState, WordType } from "#app/contract";

export interface TranscriptWord {
  /** As recognised or corrected; spaces around it mean nothing. */
  text: string;
  /** Written after the word. */
  punctuation: string;
  begin_time: number;
  end_time: number;
  state: WordState;
  word_type: WordType;
  /** Marks of inserted material (`BrollIndicator`); other entries are carried along. */
  brolls?: unknown[];
}

/** One caption line. */
export interface TranscriptSegment {
  begin_time: number;
  end_time: number;
  words: TranscriptWord[];
}

/** Where a word stands in the transcript. */
export interface WordAddress {
  segmentIndex: number;
  wordIndex: number;
}

export type AddressedWord = TranscriptWord & WordAddress;

/** A word with its place in the transcript and on the edited timeline (seconds). */
export interface ValidWord extends TranscriptWord, WordAddress {
  /** A deleted word begins and ends where it was cut. */
  adjustedBegin: number;
  adjustedEnd: number;
}

export interface ValidSegment extends TranscriptSegment {
  /** Seconds of the edited timeline. */
  adjustedBegin: number;
  adjustedEnd: number;
  wordCount: number;
  /** Made when they are first asked for: a long film has 60,000, of which a page shows few. */
  readonly words: ValidWord[];
}

/** A display row of the transcript panel: whole segments that follow one another. */
export type MergedSegment = ValidSegment;

/** Keys are asked for all words after each edit, so they are made once. */
const keys: string[][] = [];

/** Names a word in selections, maps and elements: "12-3" is word 3 of segment 12. */
export function wordKey({ segmentIndex, wordIndex }: WordAddress): string {
  keys[segmentIndex] ??= [];
  keys[segmentIndex][wordIndex] ??= `${segmentIndex}-${wordIndex}`;
  return keys[segmentIndex][wordIndex];
}

export function parseWordKey(key: string): WordAddress {
  const [segmentIndex = Number.NaN, wordIndex = Number.NaN] = key.split("-").map(Number);
  return { segmentIndex, wordIndex };
}

/**
 * A copy for the edits that work in place. They replace words and never change one, so the copy shares
 * them.
 */
export function copyTranscript(transcript: readonly TranscriptSegment[]): TranscriptSegment[] {
  return transcript.map((segment) => ({ ...segment, words: [...segment.words] }));
}
