import type { Stretch } from "./sound.ts";
import type { SpokenPiece, SpokenWord } from "./spoken-word.ts";

export type Times = Pick<SpokenWord, "begin_time" | "end_time">;

/** A pause rather lies behind a mark that is so many letters off than behind a word without one. */
const MARK_WORTH = 12;

/** Likely times of a piece's words: each takes as long as its letters, and pauses mostly lie behind a mark. */
export function estimateTimes({
  start,
  end,
  speech,
  words,
}: Omit<SpokenPiece, "text"> & { words: readonly string[] }): Times[] {
  const parts = speech.length > 0 ? speech : [{ start, end }];
  const left = [...words];
  return parts.flatMap((part, index) => {
    const secondsLeft = parts.slice(index).reduce((sum, next) => sum + next.end - next.start, 0);
    const isLast = index === parts.length - 1;
    const count = isLast ? left.length : countWords(left, (part.end - part.start) / secondsLeft);
    return spread(left.splice(0, count), part);
  });
}

const lettersOf = (words: readonly string[]) =>
  words.reduce((sum, word) => sum + word.length + 1, 0);

/** How many words are said before a pause that comes after such a share of their time. */
function countWords(words: readonly string[], share: number): number {
  const expected = share * lettersOf(words);
  let best = { count: 0, price: Number.POSITIVE_INFINITY };
  let letters = 0;
  for (const [index, word] of words.entries()) {
    letters += word.length + 1;
    const price = Math.abs(letters - expected) + (/[.,?!;:]$/.test(word) ? 0 : MARK_WORTH);
    if (price < best.price) best = { count: index + 1, price };
  }
  return best.count;
}

function spread(words: readonly string[], { start, end }: Stretch): Times[] {
  const letterTime = (end - start) / lettersOf(words);
  let time = start;
  return words.map((word) => {
    const begin_time = Math.round(1000 * time);
    time += letterTime * (word.length + 1);
    return { begin_time, end_time: Math.round(1000 * time) };
  });
}
