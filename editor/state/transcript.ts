import { atom } from "jotai";
import type { TranscriptSegment, ValidSegment } from "../transcript/model/transcript.ts";

export const transcriptAtom = atom<TranscriptSegment[]>([]);

/** The transcript with every word's place and its times on the edited timeline. */
export const validTranscriptAtom = atom((): ValidSegment[] => []);

/** Drops what the transcript panel keeps between two renders; written with no value. */
export const clearTranscriptStatesAtom = atom(null, () => {});
