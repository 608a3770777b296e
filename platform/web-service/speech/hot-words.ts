import type { SpokenWord } from "./spoken-word.ts";

/** A hot word may be heard as so many words. */
const MOST_PARTS = 3;

/** Writes the user's own words as the user does: "lu mora," becomes "Lumora,". */
export function spellHotWords(words: SpokenWord[], hotWords: readonly string[]): SpokenWord[] {
  const spellings = new Map(hotWords.map((word) => [lettersOf(word), word.trim()]));
  spellings.delete("");
  if (spellings.size === 0) return words;

  const spelled: SpokenWord[] = [];
  for (let at = 0; at < words.length; ) {
    const { word, length } = findHotWord(words.slice(at, at + MOST_PARTS), spellings);
    if (word) spelled.push(word);
    at += length;
  }
  return spelled;
}

function findHotWord(words: SpokenWord[], spellings: Map<string, string>) {
  for (let length = words.length; length > 0; length--) {
    const parts = words.slice(0, length);
    const heard = parts.map(({ text }) => text).join("");
    const spelling = spellings.get(lettersOf(heard));
    const last = parts.at(-1);
    if (!spelling || !last) continue;
    const punctuation = /[^\p{L}\p{N}]*$/u.exec(heard)?.[0] ?? "";
    return {
      word: { ...last, ...parts[0], text: spelling + punctuation, end_time: last.end_time },
      length,
    };
  }
  return { word: words[0], length: 1 };
}

const lettersOf = (text: string) => text.toLowerCase().replace(/[^\p{L}\p{N}]/gu, "");
