/** Brings the draft in line with an edited transcript. */

import { store } from "#app";
import { filmStretches } from "../../model/film-time.ts";
import { sealModel } from "../../model/track-model.ts";
import { draftAtom, keptLooksAtom } from "../../state/model.ts";
import { transcriptAtom } from "../../state/transcript.ts";
import { buildCaptions } from "./captions.ts";
import { relocateMarks } from "./change-marks.ts";
import type { Edit } from "./word-states.ts";

export interface UpdateOptions {
  /** Clips take the times that their words have. */
  adjustTimeRange: true;
}

export type DraftUpdater = (edit: Edit) => Edit;

/** Applies the updaters in their order to draft and transcript; the caller records the step. */
export function updateDraftOnTranscriptChange(
  updaters: readonly DraftUpdater[],
  _options: UpdateOptions,
): void {
  const edit = { draft: store.get(draftAtom), transcript: store.get(transcriptAtom) };
  const { draft, transcript } = updaters.reduce((last, update) => update(last), edit);
  store.set(draftAtom, draft);
  store.set(transcriptAtom, transcript);
}

/** Builds the captions anew, in the look that they have. */
export function updateSubtitleTrackFromTranscript({ draft, transcript }: Edit): Edit {
  const kept = store.get(keptLooksAtom).captions;
  const film = filmStretches(draft.main);
  const captions = buildCaptions(transcript, film, draft.subtitle[0] ?? [], kept);
  return { draft: sealModel({ ...draft, subtitle: [captions] }), transcript };
}

/** Lets the words with B-roll know where its clips lie now. */
export function updateSubTrackFromTranscript({ draft, transcript }: Edit): Edit {
  return { draft, transcript: relocateMarks(transcript, draft) };
}
