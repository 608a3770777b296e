import { WordState, WordType } from "#app/contract";
import { shareTime } from "./share-time.ts";
import type { TranscriptWord } from "./transcript.ts";
import { hasLetters, isCJK, isGapWord, wordsToSentence } from "./words.ts";

/**
 * The words with an edited text; the very same list when the text is what they say already. Words at
 * both ends that the text still has stay as they are; what is new in between shares the time of the
 * words that it replaces.
 */
export function mergeWords<Word extends TranscriptWord>(
  words: Word[],
  text: string,
): (Word | TranscriptWord)[] {
  let rest = text.replace(/\s+/g, " ").trim();
  if (rest === wordsToSentence(words)) return words;
  if (!rest) return [];

  const spoken = words.filter(hasLetters);
  if (spoken.length === 0) return words;
  let from = 0;
  let to = spoken.length;
  while (from < to && startsWith(rest, spoken[from])) {
    rest = rest.slice(textOf(spoken[from]).length).trimStart();
    from++;
  }
  while (to > from && endsWith(rest, spoken[to - 1])) {
    rest = rest.slice(0, rest.length - textOf(spoken[to - 1]).length).trimEnd();
    to--;
  }

  // What was put between two words has no time of its own, and what was taken out leaves some: a
  // neighbour shares.
  if (!rest || from === to) {
    if (from > 0) {
      from--;
      rest = wordsToSentence([spoken[from], { text: rest }]);
    } else {
      rest = wordsToSentence([{ text: rest }, spoken[to]]);
      to++;
    }
  }
  const next = spoken[to];
  const before = next ? words.slice(0, words.indexOf(next)) : words;
  // The last one may go on behind a cut, without letters.
  const end_time = before.findLast((word) => !isGapWord(word))?.end_time ?? 0;
  const retold = retell(spoken.slice(from, to), end_time, rest);
  return [...spoken.slice(0, from), ...retold, ...spoken.slice(to)];
}

/** New words that say the text in the time of the old ones, up to `end_time`. */
function retell(old: TranscriptWord[], end_time: number, text: string): TranscriptWord[] {
  const pieces = piecesOf(text, old);
  const isOneToOne = pieces.length === old.length;
  const words = pieces.map((piece, index) => {
    // What was written after the old words comes after the last new one.
    const isEnd = isOneToOne || index === pieces.length - 1;
    const told = isOneToOne ? old[index] : old[old.length - 1];
    return {
      text: piece,
      punctuation: isEnd && !/\p{P}$/u.test(piece) ? told.punctuation : "",
      begin_time: told.begin_time,
      end_time: told.end_time,
      state: WordState.NORMAL,
      word_type: WordType.WORD,
    };
  });
  if (isOneToOne) return words;
  return shareTime(words, { begin_time: old[0].begin_time, end_time });
}

/** A text without blanks is cut into words as long as the old ones. */
function piecesOf(text: string, words: TranscriptWord[]): string[] {
  if (text.includes(" ") || !isCJK(text)) return text.split(" ");
  const characters = [...text];
  const pieces = words.map((word) => characters.splice(0, [...textOf(word)].length).join(""));
  pieces[pieces.length - 1] += characters.join("");
  return pieces.filter(Boolean);
}

function textOf(word: TranscriptWord): string {
  return word.text.trim();
}

/** Whether a text begins with a whole word. */
function startsWith(text: string, word: TranscriptWord): boolean {
  const start = textOf(word);
  return text.startsWith(start) && (isCJK(start) || /^( |$)/.test(text.slice(start.length)));
}

function endsWith(text: string, word: TranscriptWord): boolean {
  const end = textOf(word);
  const before = text.slice(0, text.length - end.length);
  return text.endsWith(end) && (isCJK(end) || /(^| )$/.test(before));
}
