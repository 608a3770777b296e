import type { Draft } from "immer";
import { atom } from "jotai";
import type { TrackModel } from "../model/track-model.ts";
import type { TranscriptSegment } from "../transcript/model/transcript.ts";
import type { AspectRatio } from "./model.ts";

/** What an Undo brings back. */
export interface HistoryStep {
  draft: TrackModel;
  aspectRatio: AspectRatio;
  transcript: TranscriptSegment[];
  maximumWords: number;
}

export interface History {
  /** The steps that can be undone, the oldest first. */
  past: HistoryStep[];
  /** The steps that can be redone, the next first. */
  future: HistoryStep[];
}

export const historyAtom = atom<History>({ past: [], future: [] });
/** The same history: one edit is one step in both. The Undo and Redo buttons read it. */
export const transcriptHistoryAtom = atom((get) => get(historyAtom));
export const clearTranscriptHistoryAtom = atom(null, () => {});
export const recordHistoryAtom = atom(null, () => {});

/** Watches for another project being opened; called once, before the editor is first shown. */
export function initHistorySubscription(): void {}

/** Starts the history of the project that was just placed in `modelAtom`. */
export function initHistory(): void {}

/** Adds the loaded transcript to the start of the history. */
export function initTranscriptHistory(): void {}

/** Records what was edited since the last step as one step; nothing when nothing has changed. */
export function recordHistory(): void {}

/** Writes the draft and records the step: the whole of an edit that touches nothing else. */
export function editDraft(_recipe: (draft: Draft<TrackModel>) => void): void {}

/** The page's Undo and Redo. */
export function undo(): void {}
export function redo(): void {}

/** The two halves of `undo` and `redo`: transcript and maximum words, track model and aspect ratio. */
export function undoTranscriptAction(): void {}
export function redoTranscriptAction(): void {}
export function undoAction(): void {}
export function redoAction(): void {}
