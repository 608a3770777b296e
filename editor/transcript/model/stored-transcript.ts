import type { ProjectTranscription } from "#app/contract";
import { toCome } from "../../to-come.ts";
import type { TranscriptSegment } from "./transcript.ts";

/** The transcript of a stored record, its words complete and marked. */
export function readTranscription(transcription: ProjectTranscription): TranscriptSegment[] {
  return toCome(transcription);
}

/** The text that `saveProject` takes as `transcription`. */
export function serializeTranscriptToBase64(
  transcript: TranscriptSegment[],
  details: Pick<ProjectTranscription, "version" | "model_type" | "max_words_length">,
): string {
  return toCome(transcript, details);
}
