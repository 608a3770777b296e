/** New words take the time of those that they replace. */

import { WordState } from "#app/contract";
import type { TranscriptWord } from "./transcript.ts";
import { isGapWord, SMALLEST_HOLE, wordsToSentence } from "./words.ts";

type Times = Pick<TranscriptWord, "begin_time" | "end_time">;

/** Milliseconds. Nobody could hear a shorter word, or cut it from the film. */
const SHORTEST_WORD = 10;

/** The words one after the other in this time. Longer ones get more of it. */
export function shareTime(
  words: readonly TranscriptWord[],
  { begin_time, end_time }: Times,
): TranscriptWord[] {
  const time = end_time - begin_time;
  if (time < words.length * SHORTEST_WORD) return [{ ...asOneWord(words), begin_time, end_time }];

  const allLetters = words.reduce((sum, { text }) => sum + text.length, 0);
  let letters = 0;
  let begin = begin_time;
  return words.map((word, index) => {
    letters += word.text.length;
    const share = Math.round(begin_time + (time * letters) / allLetters);
    const latest = end_time - (words.length - 1 - index) * SHORTEST_WORD;
    const end = Math.min(Math.max(share, begin + SHORTEST_WORD), latest);
    const timed = { ...word, begin_time: begin, end_time: end };
    begin = end;
    return timed;
  });
}

function asOneWord(words: readonly TranscriptWord[]): TranscriptWord {
  const { punctuation } = words[words.length - 1];
  return { ...words[0], text: wordsToSentence(words), punctuation };
}

/**
 * New words in the place of old ones between which something was cut or taken out: they are said before and
 * behind it. Where they are too few for that, the last one goes on without letters.
 */
export function shareTimeAroundCuts(
  words: readonly TranscriptWord[],
  old: readonly TranscriptWord[],
): readonly TranscriptWord[] {
  const stretches = saidTogether(old);
  const isWithin = (word: TranscriptWord) =>
    stretches.some(
      ({ begin_time, end_time }) => begin_time <= word.begin_time && word.end_time <= end_time,
    );
  if (words.every(isWithin)) return words;

  const last = words[words.length - 1];
  let rest = words;
  return stretches.flatMap((stretch, index) => {
    if (rest.length === 0) return { ...last, ...stretch, text: "", punctuation: "" };
    const behind = stretches.slice(index + 1);
    const isBefore = (word: TranscriptWord) =>
      behind.length === 0 || (word.begin_time + word.end_time) / 2 < behind[0].begin_time;
    // Every stretch gets a word, as far as there are any.
    const most = Math.max(rest.length - behind.length, 1);
    const count = Math.min(Math.max(rest.filter(isBefore).length, 1), most);
    const here = rest.slice(0, count);
    rest = rest.slice(count);
    return shareTime(here, stretch);
  });
}

/** When the words are said, one after the other with nothing missing between them. */
function saidTogether(words: readonly TranscriptWord[]): Times[] {
  const stretches: Times[] = [];
  let isOpen = false;
  let end = 0;
  for (const { begin_time, end_time, state, ...word } of words) {
    if (state === WordState.DELETED || begin_time - end > SMALLEST_HOLE) isOpen = false;
    end = end_time;
    if (state === WordState.DELETED || isGapWord(word)) continue;
    if (isOpen) stretches[stretches.length - 1].end_time = end_time;
    else stretches.push({ begin_time, end_time });
    isOpen = true;
  }
  return stretches;
}
