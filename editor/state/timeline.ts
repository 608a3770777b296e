import { atom } from "jotai";

/** Scale of the timeline: pixels for each second. */
export const unitLengthAtom = atom(100);

/** Seconds between two ticks of the ruler. */
export const unitTimeAtom = atom(0.1);

/** 10 for few ticks, 5 for many. */
export const unitNumAtom = atom<5 | 10>(10);

/** 0 shows the whole project; higher is closer. */
export const zoomLevelAtom = atom(0);

export const zoomLevelCountAtom = atom(1);
