import type { TranscriptSegment, TranscriptWord } from "./transcript.ts";
import { isGapWord } from "./words.ts";

/** After such a silence a caption doesn't go on, in milliseconds. The first captions break there, too. */
const LONG_SILENCE = 500;

/**
 * The transcript in caption lines of at most `maxWords` words. A line takes whole sentences where they
 * fit; a sentence too long for a line is broken into even parts, at a comma if there is one near.
 */
export function resplitTranscriptByMaxWords(
  transcript: readonly TranscriptSegment[],
  maxWords: number,
): TranscriptSegment[] {
  const lines: TranscriptWord[][] = [];
  let room = 0;
  for (const { words, isAfterSilence } of sentencesOf(transcript)) {
    const fits = !isAfterSilence && countWords(words) <= room;
    if (fits) lines.at(-1)?.push(...words);
    else lines.push(...breakEvenly(words, maxWords));
    room = maxWords - countWords(lines.at(-1) ?? []);
  }
  const end = transcript.at(-1)?.end_time ?? 0;
  return lines.map((words, index) => ({
    begin_time: words[0].begin_time,
    end_time: lines[index + 1]?.[0].begin_time ?? end,
    words,
  }));
}

interface Sentence {
  words: TranscriptWord[];
  isAfterSilence: boolean;
}

/** Silences belong to the sentence before them. */
function sentencesOf(transcript: readonly TranscriptSegment[]): Sentence[] {
  const sentences: Sentence[] = [{ words: [], isAfterSilence: false }];
  let [isOver, isAfterSilence] = [false, false];
  for (const word of transcript.flatMap(({ words }) => words)) {
    if (isGapWord(word)) isAfterSilence ||= word.end_time - word.begin_time >= LONG_SILENCE;
    else {
      if (isOver || isAfterSilence) sentences.push({ words: [], isAfterSilence });
      isOver = /[.!?…。！？]$/.test(word.text.trim() + word.punctuation.trim());
      isAfterSilence = false;
    }
    sentences.at(-1)?.words.push(word);
  }
  return sentences.filter(({ words }) => words.length > 0);
}

function breakEvenly(words: TranscriptWord[], maxWords: number): TranscriptWord[][] {
  let left = countWords(words);
  /** Lines that are needed from the present one on. */
  let needed = Math.ceil(left / maxWords);
  let size = Math.ceil(left / needed);
  const lines: TranscriptWord[][] = [[]];
  let [count, isAfterComma] = [0, false];
  for (const word of words) {
    if (isSpoken(word)) {
      const isEarlyBreak = isAfterComma && count >= size / 2 && left <= (needed - 1) * maxWords;
      if (count === size || isEarlyBreak) {
        lines.push([]);
        needed = Math.ceil(left / maxWords);
        size = Math.ceil(left / needed);
        count = 0;
      }
      count++;
      left--;
      isAfterComma = word.punctuation.trim() !== "";
    }
    lines.at(-1)?.push(word);
  }
  return lines;
}

function countWords(words: readonly TranscriptWord[]): number {
  return words.filter(isSpoken).length;
}

function isSpoken(word: TranscriptWord): boolean {
  return !isGapWord(word) && word.text.trim() !== "";
}
