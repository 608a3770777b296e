import { atom } from "jotai";
import { getDraftVideoDuration } from "../model/tracks.ts";
import { draftAtom } from "./model.ts";

/** The playhead, in seconds. */
export const currentTimeAtom = atom(0);

/** Length of the project, in seconds: where the last clip of the main track ends. */
export const durationAtom = atom((get) => getDraftVideoDuration(get(draftAtom)));

export const playerStatusAtom = atom<"playing" | "paused">("paused");

/** Volumes from 0 to 1 by asset id, for the preview alone. */
export const assetAndVolumeRecordAtom = atom<Record<string, number>>({});
