import type { TrackModel } from "../../model/track-model.ts";
import { toCome } from "../../to-come.ts";
import type { TranscriptSegment } from "./transcript.ts";

export interface UpdateOptions {
  /** The clips also take the times that their words now have. */
  adjustTimeRange: boolean;
}

/** Brings one kind of clips in line with the transcript. */
export type DraftUpdater = (
  model: TrackModel,
  transcript: TranscriptSegment[],
  options: UpdateOptions,
) => TrackModel;

/** Brings the draft in line with the changed transcript; the caller records the step. */
export function updateDraftOnTranscriptChange(
  updaters: DraftUpdater[],
  options: UpdateOptions,
): void {
  toCome(updaters, options);
}

/** Builds the captions anew, in the style that they have. */
export const updateSubtitleTrackFromTranscript: DraftUpdater = (model) => toCome(model);

/** Puts B-roll back to the words that it belongs to. */
export const updateSubTrackFromTranscript: DraftUpdater = (model) => toCome(model);
