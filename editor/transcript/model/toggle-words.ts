import { atom, type Getter } from "jotai";
import { store } from "#app";
import { WordState } from "#app/contract";
import { filmShownDuring, filmStretches, shiftStretches } from "../../model/film-time.ts";
import { newMainClip } from "../../model/new-clips.ts";
import { sealModel, type TimeRange } from "../../model/track-model.ts";
import { recordHistoryAtom } from "../../state/history.ts";
import { draftAtom, type KeptLooks, keptLooksAtom, mediaOverviewAtom } from "../../state/model.ts";
import { projectMetaAtom } from "../../state/project.ts";
import { transcriptAtom } from "../../state/transcript.ts";
import { buildCaptions } from "./captions.ts";
import type { WordAddress } from "./transcript.ts";
import { addressesOf, changeWordStates, withStates } from "./word-states.ts";

export interface WordsChange {
  /** Those already in the new state are left alone. */
  words: readonly WordAddress[];
  newState: WordState;
}

/** Cuts words from the film or puts them back, and records the step. */
export const toggleWordsStateAtom = atom(null, (get, set, { words, newState }: WordsChange) => {
  const looks = presentLooks(get);
  const before = { draft: get(draftAtom), transcript: get(transcriptAtom) };
  const after = changeWordStates(before, words, newState, looks);
  if (!after) return;
  set(keptLooksAtom, looks);
  set(draftAtom, after.draft);
  set(transcriptAtom, after.transcript);
  set(recordHistoryAtom);
});

/**
 * Deletes the words of a clip of the main track that is about to be deleted, given its display range.
 * The captions already take the times that the film then has; the caller records the step.
 */
export function onMainClipRemoved(range: TimeRange): void {
  const [draft, transcript] = [store.get(draftAtom), store.get(transcriptAtom)];
  const looks = presentLooks(store.get);
  const film = filmStretches(draft.main);
  const gone = filmShownDuring(film, range);
  // A word that the clip's edge cuts in two belongs to the longer half.
  const isGone = (time: number) =>
    gone.some((part) => part.startTime <= time && time < part.endTime);
  const words = addressesOf(
    transcript,
    ({ begin_time, end_time, state }) =>
      state === WordState.NORMAL && isGone((begin_time + end_time) / 2000),
  );
  const left = withStates(transcript, words, WordState.DELETED);
  const shift = { t: range.startTime, delta: range.startTime - range.endTime };
  const captions = buildCaptions(
    left,
    shiftStretches(film, shift),
    draft.subtitle[0] ?? [],
    looks.captions,
  );
  store.set(keptLooksAtom, looks);
  store.set(transcriptAtom, left);
  store.set(draftAtom, sealModel({ ...draft, subtitle: [captions] }));
}

/** The looks that clips have now or had last; at worst those of the film as it came. */
function presentLooks(get: Getter): KeptLooks {
  const { main, subtitle } = get(draftAtom);
  const { film, captions } = get(keptLooksAtom);
  const [first = captions[0], second = captions[1]] = subtitle[0] ?? [];
  return {
    film: main[0]?.[0] ?? { ...(film ?? newFilm(get)), ...get(mediaOverviewAtom) },
    captions: [first, second].filter((clip) => clip !== undefined),
  };
}

function newFilm(get: Getter) {
  const { file_url: url, width = 0, height = 0, duration } = get(projectMetaAtom);
  const spoken = (get(transcriptAtom).at(-1)?.end_time ?? 0) / 1000;
  return newMainClip({ url, width, height, duration: duration ?? spoken });
}
