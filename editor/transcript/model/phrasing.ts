import { phraseWords } from "#app/contract";
import type { TranscriptSegment } from "./transcript.ts";
import { hasLetters, isGapWord } from "./words.ts";

/** The transcript in caption lines of at most `maxWords` words. Silences belong to the line before them. */
export function resplitTranscriptByMaxWords(
  transcript: readonly TranscriptSegment[],
  maxWords: number,
): TranscriptSegment[] {
  const words = transcript.flatMap((segment) => segment.words);
  /** Of the spoken words. */
  const places = words.flatMap((word, place) => (hasLetters(word) ? place : []));
  const spokenWords = places.map((place, index) => {
    const { text, punctuation } = words[place];
    const silences = words.slice(place + 1, places[index + 1]).filter(isGapWord);
    const silence = silences.reduce((sum, gap) => sum + gap.end_time - gap.begin_time, 0);
    return { text: text.trim() + punctuation.trim(), silence };
  });

  /** Places of the words that begin a line. What comes before the first spoken word belongs to the first. */
  const starts = words.length > 0 ? [0] : [];
  let spokenCount = 0;
  for (const size of phraseWords(spokenWords, maxWords)) {
    if (spokenCount > 0) starts.push(places[spokenCount]);
    spokenCount += size;
  }
  const end = transcript.at(-1)?.end_time ?? 0;
  return starts.map((start, line) => ({
    begin_time: words[start].begin_time,
    end_time: words[starts[line + 1]]?.begin_time ?? end,
    words: words.slice(start, starts[line + 1]),
  }));
}

/** Whether two transcripts of the same words break them at the same places. */
export function hasSameLines(
  a: readonly TranscriptSegment[],
  b: readonly TranscriptSegment[],
): boolean {
  return (
    a.length === b.length && a.every(({ words }, line) => words.length === b[line].words.length)
  );
}
