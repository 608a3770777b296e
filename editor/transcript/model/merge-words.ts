import { WordState, WordType } from "#app/contract";
import type { TranscriptWord } from "./transcript.ts";
import { isCJK, isGapWord, wordsToSentence } from "./words.ts";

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

  const spoken = words.filter((word) => !isGapWord(word));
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
  return [...spoken.slice(0, from), ...retell(spoken.slice(from, to), rest), ...spoken.slice(to)];
}

/** New words that say the text in the time of the old ones. */
function retell(words: TranscriptWord[], text: string): TranscriptWord[] {
  const pieces = piecesOf(text, words);
  const isOneToOne = pieces.length === words.length;
  const times = isOneToOne ? words : shareTime(pieces, words);
  return pieces.map((piece, index) => {
    // What was written after the old words comes after the last new one.
    const isEnd = isOneToOne || index === pieces.length - 1;
    const { punctuation } = isOneToOne ? words[index] : words[words.length - 1];
    return {
      text: piece,
      punctuation: isEnd && !/\p{P}$/u.test(piece) ? punctuation : "",
      begin_time: times[index].begin_time,
      end_time: times[index].end_time,
      state: WordState.NORMAL,
      word_type: WordType.WORD,
    };
  });
}

type Times = Pick<TranscriptWord, "begin_time" | "end_time">;

/** Longer words get more of the time. */
function shareTime(pieces: string[], words: TranscriptWord[]): Times[] {
  const begin = words[0].begin_time;
  const end = words[words.length - 1].end_time;
  const perLetter = (end - begin) / pieces.join("").length;
  let letters = 0;
  return pieces.map((piece) => {
    const begin_time = Math.round(begin + letters * perLetter);
    letters += piece.length;
    return { begin_time, end_time: Math.round(begin + letters * perLetter) };
  });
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
