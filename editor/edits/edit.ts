/** The one way to edit film and words together. */

import { type Draft, produce } from "immer";
import { atom, type Getter } from "jotai";
import { store } from "#app/store";
import { newMainClip } from "../model/new-clips.ts";
import type { KeptLooks, TrackModel } from "../model/track-model.ts";
import { recordHistoryAtom } from "../state/history.ts";
import { draftAtom, keptLooksAtom, mediaOverviewAtom } from "../state/model.ts";
import { projectMetaAtom } from "../state/project.ts";
import { transcriptAtom } from "../state/transcript.ts";
import { relocateMarks } from "../transcript/model/change-marks.ts";
import type { Edit } from "../transcript/model/word-states.ts";

/** Changes film and words as one step of the history. An edit that fails changes nothing. */
export function editProject(change: (now: Edit) => Edit): void {
  store.set(editAtom, change);
}

const editAtom = atom(null, (get, set, change: (now: Edit) => Edit) => {
  const looks = presentLooks(get);
  const { draft, transcript } = change({
    draft: get(draftAtom),
    transcript: get(transcriptAtom),
    looks,
  });
  set(keptLooksAtom, looks);
  set(draftAtom, draft);
  set(transcriptAtom, relocateMarks(transcript, draft));
  set(recordHistoryAtom);
});

/** The edit with its draft changed in place. */
export function withDraft(edit: Edit, recipe: (draft: Draft<TrackModel>) => void): Edit {
  return { ...edit, draft: produce(edit.draft, recipe) };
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
