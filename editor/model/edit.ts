import type { TranscriptSegment } from "../transcript/model/transcript.ts";
import type { TrackModel } from "./track-model.ts";

/** Film and words, which have to agree. */
export interface Edit {
  draft: TrackModel;
  transcript: TranscriptSegment[];
}
