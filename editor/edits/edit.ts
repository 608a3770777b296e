/** The one way to edit film and words together. */

import { type Draft, produce } from "immer";
import type { Edit } from "../model/edit.ts";
import { withMediaOverview } from "../model/media-overview.ts";
import type { TrackModel } from "../model/track-model.ts";
import { editInOneStep } from "../state/history.ts";
import { draftAtom, mediaOverviewAtom } from "../state/model.ts";
import { transcriptAtom } from "../state/transcript.ts";
import { relocateMarks } from "../transcript/model/change-marks.ts";

/** Changes film and words as one step of the history. An edit that fails changes nothing. */
export function editProject(change: (now: Edit) => Edit): void {
  editInOneStep((get, set) => {
    const now = { draft: get(draftAtom), transcript: get(transcriptAtom) };
    const { draft, transcript } = change(now);
    // A film that was cut whole comes back without them.
    set(draftAtom, withMediaOverview(draft, get(mediaOverviewAtom)));
    set(transcriptAtom, relocateMarks(transcript, draft));
  });
}

/** The edit with its draft changed in place. */
export function withDraft(edit: Edit, recipe: (draft: Draft<TrackModel>) => void): Edit {
  return { ...edit, draft: produce(edit.draft, recipe) };
}
