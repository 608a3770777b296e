import { useMemo, useState } from "react";
import { type ValidWord, wordKey } from "../model/transcript.ts";

/** Places of shown words. The selection began at the first and ends at the second, in any direction. */
interface Range {
  anchor: number;
  focus: number;
  /** The operations bar is open. */
  isOperatorOpen: boolean;
}

export interface WordSelection {
  /** In the order of the transcript. */
  words: ValidWord[];
  /** Their keys. */
  selectedWords: ReadonlySet<string>;
  /** Place of the word at which the selection ends, among the shown ones. */
  focus?: number;
  /** The word at which the operations bar is open. */
  operatorWord?: ValidWord;
  /** Selects a word, or with `isExtending` all from the one where the selection began. */
  select(place: number, isExtending: boolean): void;
  /** What selects has been released: the operations bar opens at the last word. */
  finish(place: number): void;
  closeOperator(): void;
  clear(): void;
}

/**
 * The selected ones of the shown words. An edit ends the selection, because its keys may name other words
 * from then on.
 */
export function useWordSelection(
  shownWords: () => readonly ValidWord[],
  onFinishSelect: (words: ValidWord[], last: ValidWord) => void,
): WordSelection {
  const [range, setRange] = useState<Range>();
  const [lastWords, setLastWords] = useState(() => shownWords);
  if (shownWords !== lastWords) {
    setLastWords(() => shownWords);
    setRange(undefined);
  }

  const { anchor, focus, isOperatorOpen } = range ?? {};
  const words = useMemo(() => wordsBetween(shownWords, anchor, focus), [shownWords, anchor, focus]);
  return {
    words,
    selectedWords: useMemo(() => new Set(words.map(wordKey)), [words]),
    focus,
    operatorWord: isOperatorOpen && focus !== undefined ? shownWords()[focus] : undefined,
    select(place, isExtending) {
      const start = isExtending ? (anchor ?? place) : place;
      if (place !== focus || start !== anchor || isOperatorOpen)
        setRange({ anchor: start, focus: place, isOperatorOpen: false });
    },
    finish(place) {
      const start = anchor ?? place;
      setRange({ anchor: start, focus: place, isOperatorOpen: true });
      onFinishSelect(wordsBetween(shownWords, start, place), shownWords()[place]);
    },
    closeOperator: () => setRange((last) => last && { ...last, isOperatorOpen: false }),
    clear: () => setRange(undefined),
  };
}

function wordsBetween(
  words: () => readonly ValidWord[],
  one: number | undefined,
  other: number | undefined,
): ValidWord[] {
  if (one === undefined || other === undefined) return [];
  return words().slice(Math.min(one, other), Math.max(one, other) + 1);
}
