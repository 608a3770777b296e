import { atom } from "jotai";
import { getDraftVideoDuration } from "../model/tracks.ts";
import { draftAtom } from "./model.ts";

/** The time of the frame that is shown, in seconds. */
export const currentTimeAtom = atom(0);

/** Where the page has sent the playhead, while the frame there isn't drawn yet. */
export const soughtTimeAtom = atom<number | undefined>(undefined);

/** The playhead as the user has placed it: edits happen there, however long its frame takes. */
export const playheadAtom = atom((get) => get(soughtTimeAtom) ?? get(currentTimeAtom));

/** Length of the project, in seconds: where the last clip of the main track ends. */
export const durationAtom = atom((get) => getDraftVideoDuration(get(draftAtom)));

/** Whether the preview has drawn the film since the project was opened. */
export const hasPictureAtom = atom(false);

export const playerStatusAtom = atom<"playing" | "paused">("paused");

/** Volumes from 0 to 1 by asset id, for the preview alone. */
export const assetAndVolumeRecordAtom = atom<Record<string, number>>({});
