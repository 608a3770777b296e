import { atom } from "jotai";
import { WordState } from "#app/contract";
import type { Edit } from "../model/edit.ts";
import { filmShownDuring, filmStretches } from "../model/film-time.ts";
import type { TimeRange } from "../model/track-model.ts";
import type { WordAddress } from "../transcript/model/transcript.ts";
import { addressesOf, changeWordStates, withStates } from "../transcript/model/word-states.ts";
import { editProject } from "./edit.ts";

interface WordsChange {
  /** Those already in the new state are left alone. */
  words: readonly WordAddress[];
  newState: WordState;
}

/** Cuts words from the film or puts them back, as one step. */
export const toggleWordsStateAtom = atom(null, (_get, _set, { words, newState }: WordsChange) =>
  editProject((edit) => changeWordStates(edit, words, newState)),
);

/** The edit without the words that a clip of the film says during this time of the timeline. */
export function onMainClipRemoved({ draft, transcript, ...edit }: Edit, range: TimeRange): Edit {
  const gone = filmShownDuring(filmStretches(draft.main), range);
  // A word that the clip's edge cuts in two belongs to the longer half.
  const isGone = (time: number) =>
    gone.some((part) => part.startTime <= time && time < part.endTime);
  const words = addressesOf(
    transcript,
    ({ begin_time, end_time, state }) =>
      state === WordState.NORMAL && isGone((begin_time + end_time) / 2000),
  );
  return { ...edit, draft, transcript: withStates(transcript, words, WordState.DELETED) };
}
