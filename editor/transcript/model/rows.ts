import type { WordState } from "#app/contract";
import { toCome } from "../../to-come.ts";
import type { MergedSegment, TranscriptSegment, ValidSegment } from "./transcript.ts";

/** The rows of the transcript panel: whole segments, gathered up to `wordCount` words. */
export function mergeSegments(transcript: ValidSegment[], wordCount: number): MergedSegment[] {
  return toCome(transcript, wordCount);
}

/** Every word's state by its key. */
export function transcriptToWordStateMap(
  transcript: readonly TranscriptSegment[],
): Map<string, WordState> {
  return toCome(transcript);
}
