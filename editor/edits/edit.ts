/** The one way to edit film and words together. */

import { type Draft, produce } from "immer";
import { atom } from "jotai";
import { store } from "#app/store";
import type { Edit } from "../model/edit.ts";
import { withMediaOverview } from "../model/media-overview.ts";
import type { TrackModel } from "../model/track-model.ts";
import { endEditAtom, recordHistoryAtom } from "../state/history.ts";
import { draftAtom, mediaOverviewAtom } from "../state/model.ts";
import { transcriptAtom } from "../state/transcript.ts";
import { relocateMarks } from "../transcript/model/change-marks.ts";

/** Changes film and words as one step of the history. An edit that fails changes nothing. */
export function editProject(change: (now: Edit) => Edit): void {
  store.set(editAtom, change);
}

const editAtom = atom(null, (get, set, change: (now: Edit) => Edit) => {
  set(endEditAtom);
  const { draft, transcript } = change({ draft: get(draftAtom), transcript: get(transcriptAtom) });
  // A film that was cut whole comes back without them.
  set(draftAtom, withMediaOverview(draft, get(mediaOverviewAtom)));
  set(transcriptAtom, relocateMarks(transcript, draft));
  set(recordHistoryAtom);
});

/** The edit with its draft changed in place. */
export function withDraft(edit: Edit, recipe: (draft: Draft<TrackModel>) => void): Edit {
  return { ...edit, draft: produce(edit.draft, recipe) };
}
