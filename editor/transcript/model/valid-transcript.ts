import { type FilmStretch, timelineClock } from "../../model/film-time.ts";
import { lazily } from "../../model/lazily.ts";
import type { TranscriptSegment, ValidSegment } from "./transcript.ts";

/** The transcript with each word's place in it and its times on the edited timeline. */
export function validateTranscript(
  transcript: readonly TranscriptSegment[],
  film: readonly FilmStretch[],
): ValidSegment[] {
  const clock = timelineClock(film);
  return transcript.map(({ begin_time, end_time, words }, segmentIndex) => {
    const validWords = lazily(() =>
      // Field by field: adding to a copy made by "..." takes V8 thirty times as long.
      words.map((word, wordIndex) => ({
        text: word.text,
        punctuation: word.punctuation,
        begin_time: word.begin_time,
        end_time: word.end_time,
        state: word.state,
        word_type: word.word_type,
        brolls: word.brolls,
        segmentIndex,
        wordIndex,
        adjustedBegin: clock(word.begin_time / 1000),
        adjustedEnd: clock(word.end_time / 1000),
      })),
    );
    return {
      begin_time,
      end_time,
      adjustedBegin: clock(begin_time / 1000),
      adjustedEnd: clock(end_time / 1000),
      wordCount: words.length,
      get words() {
        return validWords();
      },
    };
  });
}
