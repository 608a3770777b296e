/** The transcript as the service keeps it. */

import {
  type ProjectTranscription,
  type ProjectTranscriptWord,
  WordState,
  WordType,
} from "#app/contract";
import { toBase64 } from "../../model/base64.ts";
import type { BrollMarks } from "./broll-indicator.ts";
import { type TranscriptSegment, type TranscriptWord, wordKey } from "./transcript.ts";

/** The transcript of a stored record, its words complete and marked. */
export function readTranscription({ segments, brolls }: ProjectTranscription): TranscriptSegment[] {
  const marks: BrollMarks = JSON.parse(brolls || "{}");
  const transcript = segments.map((segment, segmentIndex) => ({
    ...segment,
    words: segment.words.map(
      (word, wordIndex): TranscriptWord => ({
        text: word.text,
        punctuation: word.punctuation ?? "",
        begin_time: word.begin_time,
        end_time: word.end_time,
        state: word.state ?? WordState.NORMAL,
        word_type: word.word_type ?? WordType.WORD,
        brolls: marks[wordKey({ segmentIndex, wordIndex })],
      }),
    ),
  }));
  return transcript.filter(({ words }) => words.length > 0);
}

type Details = Pick<ProjectTranscription, "version" | "model_type" | "max_words_length">;

/** Segments that are written at once, which takes less than a frame. */
const PIECE = 20;

/** The text that `saveProject` takes as `transcription`. */
export function serializeTranscriptToBase64(
  transcript: readonly TranscriptSegment[],
  details: Details,
): Promise<Blob> {
  return toBase64(transcriptPieces(transcript, details));
}

/** The JSON text of the stored record. */
export function* transcriptPieces(
  transcript: readonly TranscriptSegment[],
  details: Details,
): Generator<Uint8Array> {
  const encoder = new TextEncoder();
  const marks: BrollMarks = {};
  const textOf = (segment: TranscriptSegment, segmentIndex: number) => {
    const words = segment.words.map(({ brolls, ...word }, wordIndex) => {
      if (brolls?.length) marks[wordKey({ segmentIndex, wordIndex })] = brolls;
      return storedWord(word);
    });
    return JSON.stringify({ ...segment, words });
  };
  yield encoder.encode('{"segments":[');
  for (let from = 0; from < transcript.length; from += PIECE) {
    const texts = transcript
      .slice(from, from + PIECE)
      .map((segment, index) => textOf(segment, from + index));
    yield encoder.encode((from > 0 ? "," : "") + texts.join());
  }
  const others = JSON.stringify({ ...details, brolls: JSON.stringify(marks) });
  yield encoder.encode(`],${others.slice(1)}`);
}

/** Without what goes without saying: a long film has 60,000 words and silences. */
function storedWord({
  text,
  begin_time,
  end_time,
  punctuation,
  state,
  word_type,
}: Omit<TranscriptWord, "brolls">): ProjectTranscriptWord {
  const word: ProjectTranscriptWord = { text, begin_time, end_time };
  if (punctuation) word.punctuation = punctuation;
  if (state !== WordState.NORMAL) word.state = state;
  if (word_type !== WordType.WORD) word.word_type = word_type;
  return word;
}
