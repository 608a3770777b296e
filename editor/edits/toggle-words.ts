import { atom } from "jotai";
import { WordState } from "#app/contract";
import type { Edit } from "../model/edit.ts";
import { filmStretches, lengthOf, shiftStretches, timelineClock } from "../model/film-time.ts";
import type { TimeRange } from "../model/track-model.ts";
import type { TranscriptWord, WordAddress } from "../transcript/model/transcript.ts";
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
  const film = filmStretches(draft.main);
  const removal = { t: range.startTime, delta: -lengthOf(range) };
  const before = timelineClock(film);
  const after = timelineClock(shiftStretches(film, removal));
  const words = addressesOf(transcript, (word) => {
    const left = timeShown(word, after);
    const isCut = left < timeShown(word, before);
    // A word goes with the larger part of it.
    const isGone = isCut && left < (word.end_time - word.begin_time) / 2000;
    return isGone && word.state === WordState.NORMAL;
  });
  return { ...edit, draft, transcript: withStates(transcript, words, WordState.DELETED) };
}

/** Seconds of a word that the film shows. */
function timeShown({ begin_time, end_time }: TranscriptWord, clock: (time: number) => number) {
  const begin = clock(begin_time / 1000);
  return clock(end_time / 1000) - begin;
}
