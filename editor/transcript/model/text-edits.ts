/** Edits of the transcript's text. They work in place, on a `copyTranscript`. */

import { WordState } from "#app/contract";
import { isBrollIndicator } from "./broll-indicator.ts";
import { mergeWords } from "./merge-words.ts";
import { shareTimeAroundCuts } from "./share-time.ts";
import {
  type AddressedWord,
  type TranscriptSegment,
  type TranscriptWord,
  type ValidWord,
  type WordAddress,
  wordKey,
} from "./transcript.ts";
import { hasLetters } from "./words.ts";

/** Joins a caption line with the next one; `wordIndex` may be any word of the line. */
export function mergeTranscript(
  transcript: TranscriptSegment[],
  segmentIndex: number,
  _wordIndex: number,
): void {
  const [segment, next] = transcript.slice(segmentIndex, segmentIndex + 2);
  if (!next) return;
  const words = [...segment.words, ...next.words];
  transcript.splice(segmentIndex, 2, { ...segment, end_time: next.end_time, words });
}

/** Breaks a caption line before a word. */
export function splitTranscript(
  transcript: TranscriptSegment[],
  segmentIndex: number,
  wordIndex: number,
): void {
  const segment = transcript[segmentIndex];
  const word = segment?.words[wordIndex];
  if (!word || wordIndex === 0) return;
  transcript.splice(
    segmentIndex,
    1,
    { ...segment, end_time: word.begin_time, words: segment.words.slice(0, wordIndex) },
    { ...segment, begin_time: word.begin_time, words: segment.words.slice(wordIndex) },
  );
}

/**
 * Replaces the words from the first to the last. Deleted words among them keep their place and state, or
 * their film could never be restored. Gives the replaced words whose marked clips have to go.
 */
export function correctTranscript(
  transcript: TranscriptSegment[],
  newWords: readonly TranscriptWord[],
  [first, last]: [first: WordAddress, last: WordAddress],
): AddressedWord[] {
  const isInRange = ({ segmentIndex, wordIndex }: WordAddress) =>
    (segmentIndex > first.segmentIndex || wordIndex >= first.wordIndex) &&
    (segmentIndex < last.segmentIndex || wordIndex <= last.wordIndex);
  const inRange: { word: TranscriptWord; address: WordAddress }[] = [];
  for (let segmentIndex = first.segmentIndex; segmentIndex <= last.segmentIndex; segmentIndex++) {
    for (const [wordIndex, word] of transcript[segmentIndex].words.entries()) {
      const address = { segmentIndex, wordIndex };
      if (isInRange(address)) inRange.push({ word, address });
    }
  }

  const placed = placeWords(
    newWords,
    inRange.map(({ word }) => word),
  );
  const staysWithin = (word: TranscriptWord) =>
    word.state === WordState.DELETED ||
    (!hasLetters(word) && placed.length > 0 && !placed.some((other) => overlaps(other, word)));

  let next = 0;
  for (let index = first.segmentIndex; index <= last.segmentIndex; index++) {
    const segment = transcript[index];
    const words = segment.words.filter(
      (word, wordIndex) => !isInRange({ segmentIndex: index, wordIndex }) || staysWithin(word),
    );
    const isLast = index === last.segmentIndex;
    while (next < placed.length && (isLast || placed[next].begin_time < segment.end_time)) {
      words.push(placed[next]);
      next++;
    }
    words.sort((a, b) => a.begin_time - b.begin_time);
    transcript[index] = { ...segment, words };
  }
  closeSegments(transcript, first.segmentIndex, last.segmentIndex);

  return inRange
    .filter(({ word }) => word.brolls?.some(isBrollIndicator))
    .filter(({ word }) => !placed.includes(word) && !staysWithin(word))
    .map(({ word, address }) => ({ ...word, ...address }));
}

/** Gives each group of words the text. A group that shares a word with an earlier one is left alone. */
export function correctAllGroups(
  transcript: TranscriptSegment[],
  groups: readonly ValidWord[][],
  text: string,
): void {
  const taken = new Set<string>();
  const apart = groups.filter((group) => {
    const keys = group.map(wordKey);
    if (keys.some((key) => taken.has(key))) return false;
    for (const key of keys) taken.add(key);
    return true;
  });
  // From the back, so that the places of the words before stay true.
  for (const group of apart.reverse()) {
    const words = mergeWords(group, text);
    const last = group.at(-1);
    if (words !== group && last) correctTranscript(transcript, words, [group[0], last]);
  }
}

/** New words as they stand among the old ones. Those that stay as they are keep their marks. */
function placeWords(
  newWords: readonly TranscriptWord[],
  old: readonly TranscriptWord[],
): TranscriptWord[] {
  const words = newWords.map(
    (word) => old.find((other) => isSameWord(other, word)) ?? plainWord(word),
  );
  const isNew = (word: TranscriptWord) => !old.includes(word);
  const from = words.findIndex(isNew);
  const to = words.findLastIndex(isNew);
  if (from < 0) return words;
  const replaced = old.filter(
    ({ begin_time, end_time }) =>
      begin_time >= words[from].begin_time && end_time <= words[to].end_time,
  );
  const around = shareTimeAroundCuts(words.slice(from, to + 1), replaced);
  return [...words.slice(0, from), ...around, ...words.slice(to + 1)];
}

function isSameWord(a: TranscriptWord, b: TranscriptWord): boolean {
  return a.begin_time === b.begin_time && a.end_time === b.end_time && a.text === b.text;
}

/** A word without the fields that screens add to their copies. */
function plainWord({ text, punctuation, begin_time, end_time, word_type }: TranscriptWord) {
  return { text, punctuation, begin_time, end_time, state: WordState.NORMAL, word_type };
}

function overlaps(a: TranscriptWord, b: TranscriptWord): boolean {
  return a.begin_time < b.end_time && b.begin_time < a.end_time;
}

/** Drops segments without words and lets each end where the next begins, so that no time is lost. */
function closeSegments(transcript: TranscriptSegment[], from: number, to: number): void {
  for (let index = to; index >= from; index--)
    if (transcript[index].words.length === 0) transcript.splice(index, 1);
  for (let index = Math.max(from, 1); index <= Math.min(to + 1, transcript.length - 1); index++) {
    const begin_time = transcript[index].words[0].begin_time;
    transcript[index] = { ...transcript[index], begin_time };
    transcript[index - 1] = { ...transcript[index - 1], end_time: begin_time };
  }
}
