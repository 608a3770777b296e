import { closeness, leadsOn } from "./leading-words.ts";
import { isUnfinishedSentence } from "./sentences.ts";

/** Where captions break: the first ones, which the service makes, and those of the editor. */

interface PhrasedWord {
  /** With its punctuation. */
  text: string;
  /** Milliseconds until the next word. */
  silence: number;
}

/** A caption goes on over such a silence only to spare a scrap of a word or two. */
const LONG_SILENCE = 500;
/** And over this one never. */
const LONGEST_SILENCE = 2000;
const SCRAP = 2;
/** More than all other reasons together can be worth: a line ends with "the" only where it has to. */
const HANGING = 1000;

/**
 * The numbers of words in the lines that read best: each has at most `mostWords`, ends with a sentence if
 * it can, else with a comma or a pause, else between two phrases, begins no other sentence that it can't end,
 * and isn't much shorter than the others.
 * @param fullnessOf how much of its room a line takes with so many words from a place on. Beyond 1 they
 *   don't fit.
 */
export function phraseWords(
  words: readonly PhrasedWord[],
  mostWords: number,
  fullnessOf = (_start: number, size: number) => size / mostWords,
): number[] {
  const breaks = words.map((_, index) => breakAfter(words, index));
  /** The best way to break the words from each on: its price, and the size of its first line. */
  const best = Array.from({ length: words.length + 1 }, () => ({ price: 0, size: 0 }));
  for (let start = words.length - 1; start >= 0; start--) {
    let found = { price: Number.POSITIVE_INFINITY, size: 1 };
    let bridged = 0;
    let holdsSentence = false;
    for (let size = 1; size <= mostWords && start + size <= words.length; size++) {
      const fullness = fullnessOf(start, size);
      if (fullness > 1 && size > 1) break;
      const end = start + size - 1;
      const isWhole = breaks[end].isSentence && (start === 0 || breaks[start - 1].isSentence);
      const price =
        bridged +
        breaks[end].price +
        linePrice(Math.min(1, fullness)) +
        (size <= SCRAP && !isWhole ? 2 : 0) +
        (holdsSentence && !breaks[end].isSentence ? 3 : 0) +
        best[end + 1].price;
      // Of equal ways the one with the longer first line, whatever the sums have lost.
      if (price < found.price + 1e-9) found = { price, size };
      bridged += breaks[end].bridge;
      holdsSentence ||= breaks[end].isSentence;
    }
    best[start] = found;
  }

  const sizes: number[] = [];
  for (let start = 0; start < words.length; start += best[start].size) sizes.push(best[start].size);
  return sizes;
}

/** Fewer lines are better, and among as many those of even length. */
const linePrice = (fullness: number) => 1 + (1 - fullness) ** 2 / 2;

/** Whether a word with its punctuation is the last of its sentence. */
export function endsSentence(text: string, next: string): boolean {
  if (!/[.!?…。！？]["'”’»)\]]*$/.test(text)) return false;
  // What is heard as a sentence of its own begins with a capital.
  const goesOn = text.endsWith(".") && /^[\p{Ll}\d]/u.test(next);
  return !goesOn && !isUnfinishedSentence(text, ` ${next}`);
}

interface Break {
  /** Of a line that ends here. */
  price: number;
  /** Of a line that goes on here. */
  bridge: number;
  isSentence: boolean;
}

function breakAfter(words: readonly PhrasedWord[], index: number): Break {
  const { text, silence } = words[index];
  const next = words[index + 1];
  const isSentence = !next || endsSentence(text, next.text);
  if (!next || silence >= LONGEST_SILENCE)
    return { price: 0, bridge: Number.POSITIVE_INFINITY, isSentence };
  const isHanging = !isSentence && leadsOn(text, next.text);
  if (silence >= LONG_SILENCE) return { price: isHanging ? HANGING : 0, bridge: 1.9, isSentence };
  if (isHanging) return { price: HANGING, bridge: 0, isSentence };
  if (isSentence) return { price: 0, bridge: 0, isSentence };
  if (/[,;:–—，；：、]["'”’»)\]]*$/.test(text)) return { price: 1, bridge: 0, isSentence };
  // Within a phrase, too, words stand a little apart.
  const apartness = Math.max(0, Math.min(1, (silence - 100) / 300));
  const price = 2 + 5 * closeness(text, next.text, words[index + 2]?.text);
  return { price: price - (price - 1) * apartness, bridge: 0, isSentence };
}
