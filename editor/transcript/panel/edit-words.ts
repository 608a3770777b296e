/** What the transcript panel does to words. Each edit is one step of the history. */

import { store } from "#app";
import { WordState } from "#app/contract";
import { recordHistory } from "../../state/history.ts";
import { draftAtom } from "../../state/model.ts";
import { transcriptAtom, validTranscriptAtom } from "../../state/transcript.ts";
import { batchDeleteIndicator } from "../model/broll-marks.ts";
import { correctTranscript, mergeTranscript, splitTranscript } from "../model/text-edits.ts";
import { toggleWordsStateAtom } from "../model/toggle-words.ts";
import {
  type AddressedWord,
  copyTranscript,
  type TranscriptSegment,
  type TranscriptWord,
  type ValidWord,
  type WordAddress,
} from "../model/transcript.ts";
import {
  updateDraftOnTranscriptChange,
  updateSubTrackFromTranscript,
  updateSubtitleTrackFromTranscript,
} from "../model/update-draft.ts";
import { findAdjacentHiddenGapWord } from "../model/words.ts";

/**
 * Cuts words that follow one another from the film, or puts them back, with the short silences beside
 * them. Material that was added to them goes with several words, and stays when one word is cut.
 */
export function changeWords(words: readonly ValidWord[], newState: WordState): void {
  const [first, last] = [words[0], words.at(-1)];
  if (!first || !last) return;
  const [verb, gerund] = verbs[newState];
  if (store.get(draftAtom).main.length === 0) {
    console.error(`Draft is empty or undefined, cannot ${verb} word`);
    return;
  }
  wholly(`Error ${gerund} word:`, () => {
    const transcript = store.get(validTranscriptAtom);
    const before = findAdjacentHiddenGapWord(transcript, first, false);
    const after = findAdjacentHiddenGapWord(transcript, last, true);
    const changed = [before, ...words, after].filter((word) => word !== undefined);
    if (newState === WordState.DELETED && words.length > 1)
      batchDeleteIndicator(changed, { modifyDraft: true, modifyTranscript: true });
    store.set(toggleWordsStateAtom, { words: changed, newState });
  });
}

const verbs: Record<WordState, [verb: string, gerund: string]> = {
  DELETED: ["delete", "deleting"],
  NORMAL: ["restore", "restoring"],
};

/**
 * Edits the text by changing a copy of the transcript in place; captions and marks follow. The edit
 * gives the words whose material has to go.
 */
export function changeTranscript(
  edit: (transcript: TranscriptSegment[]) => readonly AddressedWord[],
): void {
  wholly(">>> [transcript] update transcript failed:", () => {
    const copy = copyTranscript(store.get(transcriptAtom));
    const replaced = edit(copy);
    store.set(transcriptAtom, copy);
    batchDeleteIndicator(replaced, { modifyDraft: true, modifyTranscript: false });
    updateDraftOnTranscriptChange(
      [updateSubtitleTrackFromTranscript, updateSubTrackFromTranscript],
      { adjustTimeRange: true },
    );
    recordHistory();
  });
}

/** An edit that fails halfway leaves everything as it was: words and film must not disagree. */
function wholly(failure: string, edit: () => void): void {
  const [transcript, draft] = [store.get(transcriptAtom), store.get(draftAtom)];
  try {
    edit();
  } catch (error) {
    console.error(failure, error);
    store.set(transcriptAtom, transcript);
    store.set(draftAtom, draft);
  }
}

/** Begins a new caption line with the word. */
export function breakLine({ segmentIndex, wordIndex }: WordAddress): void {
  changeTranscript((copy) => {
    splitTranscript(copy, segmentIndex, wordIndex);
    return [];
  });
}

/** Joins the word's caption line with the next one. */
export function mergeDown({ segmentIndex, wordIndex }: WordAddress): void {
  changeTranscript((copy) => {
    mergeTranscript(copy, segmentIndex, wordIndex);
    return [];
  });
}

/** Takes words that follow one another out of the transcript; the film keeps them. */
export function deleteLine(words: readonly WordAddress[]): void {
  correctWords([], words);
}

/** Puts other words in the place of some that follow one another. */
export function correctWords(
  newWords: readonly TranscriptWord[],
  words: readonly WordAddress[],
): void {
  const [first, last] = [words[0], words.at(-1)];
  if (first && last) changeTranscript((copy) => correctTranscript(copy, newWords, [first, last]));
}
