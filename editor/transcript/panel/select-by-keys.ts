import type { KeyboardEvent, RefObject } from "react";
import { store } from "#app/store";
import { currentTimeAtom } from "../../state/playback.ts";
import { type ValidWord, wordKey } from "../model/transcript.ts";
import { isInvisible } from "../model/words.ts";
import { findWordBeside } from "./nearest-word.ts";
import type { WordSelection } from "./use-word-selection.ts";

interface KeySelectionOptions {
  list: RefObject<HTMLElement | null>;
  shownWords: () => readonly ValidWord[];
  selection: WordSelection;
  /** Place of the word with this key among the shown ones. */
  placeOf: (key: string) => number;
  onMove: (word: ValidWord) => void;
  onDelete: () => void;
  /** The keyboard goes on in the operations bar. */
  onEnter: () => void;
}

/**
 * What the keys do while the list has the focus: arrows choose a word, with Shift all up to it; Enter leads
 * to the operations bar, Delete deletes, Escape ends the selection.
 */
export function selectByKeys({
  list,
  shownWords,
  selection,
  placeOf,
  onMove,
  onDelete,
  onEnter,
}: KeySelectionOptions) {
  const { focus, select, finish, clear } = selection;

  /** The place to which an arrow key leads. */
  const placeAfter = (key: string): number => {
    const words = shownWords();
    if (focus === undefined) return placeOfPlayhead(words);
    const isForward = key === "ArrowRight" || key === "ArrowDown";
    if (list.current && (key === "ArrowUp" || key === "ArrowDown")) {
      const beside = findWordBeside(list.current, wordKey(words[focus]), isForward);
      return beside === undefined ? focus : placeOf(beside);
    }
    const step = isForward ? 1 : -1;
    let place = focus + step;
    while (words[place] && isInvisible(words[place])) place += step;
    return words[place] ? place : focus;
  };

  const isArrow = (key: string) => /^Arrow(Left|Right|Up|Down)$/.test(key);

  const onKeyDown = (press: KeyboardEvent) => {
    const { key, ctrlKey, metaKey, altKey, shiftKey, target } = press;
    // Buttons and the text field inside have keys of their own.
    if (target !== list.current || ctrlKey || metaKey || altKey) return;
    if (isArrow(key)) {
      const place = placeAfter(key);
      const word = shownWords()[place];
      if (!word) return;
      select(place, shiftKey);
      onMove(word);
    } else if (focus === undefined) return;
    else if (key === "Delete" || key === "Backspace") onDelete();
    else if (key === "Escape") clear();
    else if (key === "Enter") onEnter();
    else return;
    // The page's shortcuts leave such a press alone.
    press.preventDefault();
  };

  const onKeyUp = ({ key, target }: KeyboardEvent) => {
    if (target === list.current && isArrow(key) && focus !== undefined) finish(focus);
  };

  return { onKeyDown, onKeyUp };
}

/** The arrow keys begin there while nothing is selected. */
function placeOfPlayhead(words: readonly ValidWord[]): number {
  const time = store.get(currentTimeAtom);
  const place = words.findIndex(({ adjustedEnd }) => time < adjustedEnd);
  return Math.max(place, 0);
}
