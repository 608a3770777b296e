/** The marks that tie inserted material to words, and the clips that they stand for. */

import type { BrollMaterial } from "../../model/raw-material.ts";
import type { TimeRange, TrackClip } from "../../model/track-model.ts";
import { toCome } from "../../to-come.ts";
import type { BrollIndicator } from "./broll-indicator.ts";
import type { AddressedWord } from "./transcript.ts";

export interface Modified {
  modifyDraft: boolean;
  modifyTranscript: boolean;
}

export type BrollChange = Modified & { wordId: string } & (
    | { action: "accept"; material: BrollMaterial }
    | { action: "reject" }
  );

/** Adds material to a word, or removes it again, and records the step. */
export function updateTranscriptBroll(indicator: BrollIndicator, change: BrollChange): void {
  toCome(indicator, change);
}

/** Removes the marks of these words and their clips; the caller records the step. */
export function batchDeleteIndicator(words: readonly AddressedWord[], modified: Modified): void {
  toCome(words, modified);
}

/** Removes marks and clips from a stretch of the timeline that is about to be deleted. */
export function deleteBrollByRange(displayRange: TimeRange): void {
  toCome(displayRange);
}

/** Removes the mark of a deleted clip from its word. */
export function deleteBrollIndicatorByClip(clip: TrackClip): void {
  toCome(clip);
}

/** Tells the mark of a clip that the clip now starts elsewhere. */
export function relocateBrollIndicatorStartTimeByClip(clip: TrackClip, startSeconds: number): void {
  toCome(clip, startSeconds);
}
