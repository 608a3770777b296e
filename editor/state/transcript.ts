import { atom } from "jotai";
import { selectAtom } from "jotai/utils";
import { filmStretches, isSameStretches } from "../model/film-time.ts";
import type { TranscriptSegment } from "../transcript/model/transcript.ts";
import { validateTranscript } from "../transcript/model/valid-transcript.ts";
import { brollPanelOpenAtom, onViewBroll } from "./material.ts";
import { draftAtom } from "./model.ts";

export const transcriptAtom = atom<TranscriptSegment[]>([]);

/** Changes with a cut, and not with a volume. */
const filmStretchesAtom = selectAtom(draftAtom, ({ main }) => filmStretches(main), isSameStretches);

/** The transcript with every word's place and its times on the edited timeline. */
export const validTranscriptAtom = atom((get) =>
  validateTranscript(get(transcriptAtom), get(filmStretchesAtom)),
);

/** Drops what the user was about to do with a word, so that the next project starts clean. */
export const clearTranscriptStatesAtom = atom(null, (_get, set) => {
  set(brollPanelOpenAtom, false);
  set(onViewBroll, null);
});
