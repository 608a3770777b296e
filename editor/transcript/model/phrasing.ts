import { toCome } from "../../to-come.ts";
import type { TranscriptSegment } from "./transcript.ts";

/** The transcript in caption lines of at most `maxWords` words, broken where the speech pauses. */
export function resplitTranscriptByMaxWords(
  transcript: readonly TranscriptSegment[],
  maxWords: number,
): TranscriptSegment[] {
  return toCome(transcript, maxWords);
}
