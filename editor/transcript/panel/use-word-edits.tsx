import { useState } from "react";
import { WordState } from "#app/contract";
import { store } from "#app/store";
import { breakLine, changeWords, correctWords, mergeDown } from "../../edits/edit-words.ts";
import { validTranscriptAtom } from "../../state/transcript.ts";
import { InlineCorrection } from "../correction/inline-correction.tsx";
import type { ValidWord } from "../model/transcript.ts";
import { findRestOfWord } from "../model/words.ts";
import type { WordSelection } from "./use-word-selection.ts";

interface WordEditsOptions {
  selection: WordSelection;
  /** Runs an edit and ends the selection with it. */
  finish: (edit: () => void) => void;
  onWordClick: (word: ValidWord) => void;
  /** The user wants this text wherever the words are said. */
  onViewMatches: (text: string, words: readonly ValidWord[]) => void;
}

/**
 * The edits of the selected words: what each button of the operations bar does, and the text field while they
 * are being corrected.
 */
export function useWordEdits({ selection, finish, onWordClick, onViewMatches }: WordEditsOptions) {
  const [corrected, setCorrected] = useState<ValidWord[]>();
  const isCorrecting = corrected === selection.words;

  const changeSelected = (newState: WordState) =>
    finish(() => {
      changeWords(selection.words, newState);
      if (selection.words.length === 1) onWordClick(selection.words[0]);
    });
  const operations = {
    correct: () => {
      selection.closeOperator();
      setCorrected(selection.words);
    },
    delete: () => changeSelected(WordState.DELETED),
    restore: () => changeSelected(WordState.NORMAL),
    split: (word: ValidWord) => finish(() => breakLine(word)),
    "merge-down": (word: ValidWord) => finish(() => mergeDown(word)),
  };
  if (!isCorrecting) return { operations, editor: undefined };

  const last = corrected[corrected.length - 1];
  const words = [...corrected, ...findRestOfWord(store.get(validTranscriptAtom), last)];
  const box = (
    <InlineCorrection
      words={words}
      onCorrect={(newWords) => finish(() => correctWords(newWords, words))}
      onCancel={() => finish(() => {})}
      onViewMatches={(text) => finish(() => onViewMatches(text, corrected))}
    />
  );
  return { operations, editor: { words, box } };
}
