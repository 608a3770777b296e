/** What the transcript panel does to words. Each edit is one step of the history. */

import { WordState } from "#app/contract";
import { store } from "#app/store";
import type { Edit } from "../model/edit.ts";
import { draftAtom } from "../state/model.ts";
import { validTranscriptAtom } from "../state/transcript.ts";
import { updateSubtitleTrackFromTranscript } from "../transcript/model/captions.ts";
import {
  correctTranscript,
  mergeTranscript,
  splitTranscript,
} from "../transcript/model/text-edits.ts";
import {
  type AddressedWord,
  copyTranscript,
  type TranscriptSegment,
  type TranscriptWord,
  type ValidWord,
  type WordAddress,
} from "../transcript/model/transcript.ts";
import { changeWordStates } from "../transcript/model/word-states.ts";
import { findAdjacentHiddenGapWord, findRestOfWord } from "../transcript/model/words.ts";
import { batchDeleteIndicator } from "./broll-marks.ts";
import { editProject } from "./edit.ts";

/**
 * Cuts words that follow one another from the film, together with the material that was added to them, or puts
 * them back. The short silences beside them go along.
 */
export function changeWords(words: readonly ValidWord[], newState: WordState): void {
  const first = words[0];
  const last = words.at(-1);
  if (!first || !last) return;
  const [verb, gerund] = verbs[newState];
  if (store.get(draftAtom).main.length === 0) {
    console.error(`Draft is empty or undefined, cannot ${verb} word`);
    return;
  }
  attempt(`Error ${gerund} word:`, (edit) => {
    const transcript = store.get(validTranscriptAtom);
    const before = findAdjacentHiddenGapWord(transcript, first, false);
    const after = findAdjacentHiddenGapWord(transcript, last, true);
    const rest = findRestOfWord(transcript, last);
    const changed = [before, ...words, after, ...rest].filter((word) => word !== undefined);
    const isCut = newState === WordState.DELETED;
    const changedEdit = isCut ? batchDeleteIndicator(edit, changed) : edit;
    return changeWordStates(changedEdit, changed, newState);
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
  attempt(">>> [transcript] update transcript failed:", (now) => {
    const transcript = copyTranscript(now.transcript);
    const replaced = edit(transcript);
    return updateSubtitleTrackFromTranscript(
      batchDeleteIndicator({ ...now, transcript }, replaced),
    );
  });
}

function attempt(failure: string, change: (now: Edit) => Edit): void {
  try {
    editProject(change);
  } catch (error) {
    console.error(failure, error);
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
  const first = words[0];
  const last = words.at(-1);
  if (first && last) changeTranscript((copy) => correctTranscript(copy, newWords, [first, last]));
}
