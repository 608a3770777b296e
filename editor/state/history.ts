/**
 * The history of the open project. One edit is one step, whatever it touches: track model, aspect ratio,
 * transcript or maximum words. Steps share all that no edit has changed.
 */

import type { Draft } from "immer";
import { atom, type Getter, type Setter } from "jotai";
import { store } from "#app/store";
import type { AspectRatio } from "../model/aspect-ratio.ts";
import { isSameEdit, withMediaOverview } from "../model/media-overview.ts";
import type { TrackModel } from "../model/track-model.ts";
import type { TranscriptSegment } from "../transcript/model/transcript.ts";
import { aspectRatioAtom, draftAtom, maximumWordsAtom, mediaOverviewAtom } from "./model.ts";
import { projectMetaAtom } from "./project.ts";
import { transcriptAtom } from "./transcript.ts";

/** What an edit has left. */
export interface HistoryStep {
  draft: TrackModel;
  aspectRatio: AspectRatio;
  /** Missing for a project without speech. */
  transcript?: TranscriptSegment[];
  maximumWords: number;
}

/** Track model and aspect ratio are one half of a step, transcript and maximum words the other. */
type Half = "draft" | "transcript";

interface History {
  projectId: string;
  /** The first is the project as it was opened. */
  steps: HistoryStep[];
  /** The step that each half of the page shows. They differ only in the middle of an Undo or Redo. */
  shown: Record<Half, number>;
}

/** The end is for the memory's sake: a step of a three-hour film may take a megabyte. */
const MOST_STEPS = 200;

const noHistory: History = { projectId: "", steps: [], shown: { draft: 0, transcript: 0 } };
const stateAtom = atom(noHistory);

/** The steps that can be undone and redone. */
export const historyAtom = atom((get) => stepsAround(get(stateAtom), "draft"));
/** The same steps: the Undo and Redo buttons read this one. */
export const transcriptHistoryAtom = atom((get) => stepsAround(get(stateAtom), "transcript"));

function stepsAround({ steps, shown }: History, half: Half) {
  return { past: steps.slice(0, shown[half]), future: steps.slice(shown[half] + 1) };
}

/** Empties the history; written with no value. */
export const clearTranscriptHistoryAtom = atom(null, (_get, set) => set(stateAtom, noHistory));

/** Whether the draft holds an edit that isn't over yet: a clip is being moved, or a value dragged. */
const isEditGoingOnAtom = atom(false);

/** Records what was edited since the last step as one step; nothing when nothing has changed. */
export const recordHistoryAtom = atom(null, (get, set) => {
  const { projectId, steps, shown } = get(stateAtom);
  // In the middle of an Undo, film and words are of two steps.
  if (shown.draft !== shown.transcript) return;
  set(isEditGoingOnAtom, false);
  const last = steps[shown.draft];
  const step = presentStep(get, last?.transcript !== undefined);
  if (last && isSameStep(last, step)) return;
  const recorded = [...steps.slice(0, shown.draft + 1), step].slice(-MOST_STEPS - 1);
  const newest = recorded.length - 1;
  set(stateAtom, { projectId, steps: recorded, shown: { draft: newest, transcript: newest } });
});

/** Before another edit begins, the one that goes on becomes a step of its own. */
const endEditAtom = atom(null, (get, set) => {
  if (get(isEditGoingOnAtom)) set(recordHistoryAtom);
});

/** The edit as it is. */
export function presentStep(get: Getter, hasTranscript: boolean): HistoryStep {
  return {
    draft: get(draftAtom),
    aspectRatio: get(aspectRatioAtom),
    maximumWords: get(maximumWordsAtom),
    ...(hasTranscript && { transcript: get(transcriptAtom) }),
  };
}

export function isSameStep(a: HistoryStep, b: HistoryStep): boolean {
  return (
    isSameEdit(a.draft, b.draft) &&
    a.transcript === b.transcript &&
    a.maximumWords === b.maximumWords &&
    a.aspectRatio.num === b.aspectRatio.num &&
    a.aspectRatio.den === b.aspectRatio.den
  );
}

const moveAtom = atom(null, (get, set, by: 1 | -1, halves: Half[]) => {
  // An edit that is still to be recorded becomes a step first, so that it isn't lost.
  set(recordHistoryAtom);
  const { steps, shown, ...history } = get(stateAtom);
  const moved = { ...shown };
  for (const half of halves) {
    const step = steps[shown[half] + by];
    if (!step) continue;
    moved[half] += by;
    show[half](step, get, set);
  }
  set(stateAtom, { ...history, steps, shown: moved });
});

const show: Record<Half, (step: HistoryStep, get: Getter, set: Setter) => void> = {
  draft({ draft, aspectRatio }, get, set) {
    set(draftAtom, withMediaOverview(draft, get(mediaOverviewAtom)));
    set(aspectRatioAtom, aspectRatio);
  },
  transcript({ transcript, maximumWords }, _get, set) {
    if (transcript) set(transcriptAtom, transcript);
    set(maximumWordsAtom, maximumWords);
  },
};

/**
 * Empties the history as soon as another project is opened, so that no Undo brings one project's film
 * into the other. Called once, before the editor is first shown.
 */
export function initHistorySubscription(): void {
  store.sub(projectMetaAtom, () => {
    if (store.get(projectMetaAtom).project_id !== store.get(stateAtom).projectId)
      store.set(clearTranscriptHistoryAtom);
  });
}

/** Starts the history of the project that was just placed in `modelAtom`. */
export function initHistory(): void {
  const { project_id: projectId } = store.get(projectMetaAtom);
  store.set(stateAtom, { ...noHistory, projectId, steps: [presentStep(store.get, false)] });
}

/** Adds the loaded transcript to the start of the history; starts it anew if it is another project's. */
export function initTranscriptHistory(): void {
  const { project_id } = store.get(projectMetaAtom);
  if (store.get(stateAtom).projectId !== project_id) initHistory();
  const history = store.get(stateAtom);
  if (history.steps.length <= 1)
    store.set(stateAtom, { ...history, steps: [presentStep(store.get, true)] });
}

/** Records an edit that has been written to the store. */
export function recordHistory(): void {
  store.set(recordHistoryAtom);
}

/** Writes an edit through the functions that it gets. */
type WriteEdit = (get: Getter, set: Setter) => void;

const wholeEditAtom = atom(null, (get, set, write: WriteEdit) => {
  set(endEditAtom);
  write(get, set);
  set(recordHistoryAtom);
});

/**
 * Makes one step of all that `write` does. Whoever follows the store hears of it once the step is recorded:
 * nobody sees half of an edit, or can make a step of it.
 */
export function editInOneStep(write: WriteEdit): void {
  store.set(wholeEditAtom, write);
}

/** Changes the draft in place, or returns the one to take its place. */
export type DraftRecipe = (draft: Draft<TrackModel>) => void;

/** The whole of an edit that touches nothing but the draft. */
export function editDraft(recipe: DraftRecipe): void {
  editInOneStep((_get, set) => set(draftAtom, recipe));
}

/** Writes the draft in the middle of an edit. `recordHistory` ends it. */
export function changeDraft(recipe: DraftRecipe): void {
  store.set(draftAtom, recipe);
  store.set(isEditGoingOnAtom, true);
}

/** The page's Undo and Redo. */
export const undo = () => store.set(moveAtom, -1, ["transcript", "draft"]);
export const redo = () => store.set(moveAtom, 1, ["transcript", "draft"]);

/** The halves of `undo` and `redo`; who calls one has to call the other right after it. */
export const undoTranscriptAction = () => store.set(moveAtom, -1, ["transcript"]);
export const redoTranscriptAction = () => store.set(moveAtom, 1, ["transcript"]);
export const undoAction = () => store.set(moveAtom, -1, ["draft"]);
export const redoAction = () => store.set(moveAtom, 1, ["draft"]);
