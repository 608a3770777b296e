import {
  type ProjectTranscription,
  type ProjectTranscriptSegment,
  type ProjectTranscriptWord,
  phraseWords,
  WordState,
  WordType,
} from "#app/contract";
import type { Size } from "#draft";
import { captionRoom } from "./caption-room.ts";
import type { SpokenWord } from "./spoken-word.ts";

/** In a caption, which a segment is at first. */
const MOST_WORDS = 12;
/** Of a caption in its first look, in percent of the frame's shorter side. */
const CAPTION_SCALE = 5.8;
/** A shorter silence isn't worth a word of its own: the words beside it share it. */
const SHORTEST_SILENCE = 100;

interface CaptionedFilm extends Size {
  /** In seconds. */
  duration: number;
}

/**
 * The transcript of a film. Its segments and words, silences included, follow one another from 0 to the
 * end without a hole.
 */
export function buildTranscript(
  words: readonly SpokenWord[],
  film: CaptionedFilm,
): ProjectTranscription {
  const duration = Math.round(1000 * film.duration);
  const segments: ProjectTranscriptSegment[] = [];
  let segment: ProjectTranscriptWord[] = [];
  let spoken = 0;
  let time = 0;
  const add = (end_time: number, text: string, punctuation?: string) => {
    const word_type = text ? WordType.WORD : WordType.SILENCE;
    segment.push({
      begin_time: time,
      end_time,
      text,
      punctuation,
      word_type,
      state: WordState.NORMAL,
    });
    time = end_time;
  };
  const endSegment = () => {
    const [first] = segment;
    if (first) segments.push({ begin_time: first.begin_time, end_time: time, words: segment });
    segment = [];
    spoken = 0;
  };

  // The picture may end before the sound.
  const seen = words.filter(({ begin_time }) => begin_time < duration);
  const written = seen.map(({ text }) => `${text} `);
  const sizes = phraseWords(
    seen.map(({ text, end_time }, index) => ({
      text,
      silence: (seen[index + 1]?.begin_time ?? duration) - end_time,
    })),
    MOST_WORDS,
    captionRoom(written, film, CAPTION_SCALE),
  );
  for (const [index, word] of seen.entries()) {
    if (word.begin_time - time >= SHORTEST_SILENCE) add(word.begin_time, "");
    const next = Math.min(seen[index + 1]?.begin_time ?? duration, duration);
    const end = Math.min(word.end_time, next);
    const { text, punctuation } = splitPunctuation(word.text);
    const silence = next - end;
    if (silence >= SHORTEST_SILENCE) {
      add(end, text, punctuation);
      add(next, "");
    } else {
      add(next === duration ? duration : Math.round((end + next) / 2), text, punctuation);
    }
    spoken++;
    if (spoken === sizes[segments.length]) endSegment();
  }
  if (time < duration) add(duration, "");
  endSegment();
  return { version: 1, model_type: "speech", max_words_length: MOST_WORDS, segments };
}

/** "film," is the word "film" with a comma after it. */
function splitPunctuation(written: string): { text: string; punctuation?: string } {
  const [, text = written, punctuation] =
    /^(.*?[\p{L}\p{N}%$€£])([^\p{L}\p{N}]*)$/u.exec(written) ?? [];
  return { text, punctuation: punctuation || undefined };
}
