import { type FilmStretch, timelineClock } from "../../model/film-time.ts";
import type { TranscriptSegment, ValidSegment } from "./transcript.ts";

/** The transcript with each word's place in it and its times on the edited timeline. */
export function validateTranscript(
  transcript: readonly TranscriptSegment[],
  film: readonly FilmStretch[],
): ValidSegment[] {
  const clock = timelineClock(film);
  return transcript.map((segment, segmentIndex) => ({
    ...segment,
    words: segment.words.map((word, wordIndex) => ({
      ...word,
      segmentIndex,
      wordIndex,
      adjustedBegin: clock(word.begin_time / 1000),
      adjustedEnd: clock(word.end_time / 1000),
    })),
  }));
}
