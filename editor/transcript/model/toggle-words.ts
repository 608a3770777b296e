import { atom } from "jotai";
import type { WordState } from "#app/contract";
import type { TimeRange } from "../../model/track-model.ts";
import { toCome } from "../../to-come.ts";
import type { WordAddress } from "./transcript.ts";

export interface WordsChange {
  /** In transcript order; those already in the new state are left alone. */
  words: readonly WordAddress[];
  newState: WordState;
}

/** Cuts words from the film or puts them back, and records the step. */
export const toggleWordsStateAtom = atom(null, (_get, _set, change: WordsChange) => {
  toCome(change);
});

/** Deletes the words of a clip of the main track that is about to be deleted, given its display range. */
export function onMainClipRemoved(range: TimeRange): void {
  toCome(range);
}
