import { describe, expect, it } from "vitest";
import { sampleTranscript } from "../../testing/sample-project.ts";
import { resplitTranscriptByMaxWords } from "./phrasing.ts";
import { mergeSegments } from "./rows.ts";
import type { TranscriptSegment } from "./transcript.ts";
import { validateTranscript } from "./valid-transcript.ts";
import { findAdjacentHiddenGapWord, wordsToSentence } from "./words.ts";

const linesOf = (transcript: TranscriptSegment[]) =>
  transcript.map(({ words }) => wordsToSentence(words));

/** As `sampleTranscript`, with a full stop or comma at the end of a word as its punctuation. */
function punctuated(...lines: string[]): TranscriptSegment[] {
  const transcript = sampleTranscript(...lines);
  for (const word of transcript.flatMap(({ words }) => words))
    [, word.text, word.punctuation] = /^(.*?)([.,]?)$/.exec(word.text) ?? [];
  return transcript;
}

describe("caption lines", () => {
  it.each<[string, string[], number, string[]]>([
    ["of even length", ["a b c d e f g h i j k"], 5, ["a b c d", "e f g h", "i j k"]],
    ["joined from shorter ones", ["a b", "c", "d e"], 5, ["a b c d e"]],
    ["that end with a sentence", ["a b c. D e f. G h. I"], 5, ["a b c", "D e f", "G h I"]],
    ["that break at a comma", ["a b c, d e f g h"], 5, ["a b c", "d e f g h"]],
    ["that end with a long silence", ["a b c 500 d e f g"], 8, ["a b c", "d e f g"]],
    [
      "that don't break where a phrase falters",
      ["a b c d e f g h. I j k l 220 m n o p, q r s t u v w x."],
      12,
      ["a b c d e f g h", "I j k l m n o p", "q r s t u v w x"],
    ],
    [
      "that begin no sentence which they can't end",
      ["a b c. D e f g h i j."],
      5,
      ["a b c", "D e f g", "h i j"],
    ],
    [
      "without scraps of a word",
      ["a 500 b c d e. F g h i j k"],
      5,
      ["a b c d e", "F g h", "i j k"],
    ],
  ])("%s", (_, lines, most, expected) => {
    const transcript = punctuated(...lines);
    const split = resplitTranscriptByMaxWords(transcript, most);
    expect(linesOf(split)).toEqual(expected);
    expect(split.flatMap(({ words }) => words)).toEqual(transcript.flatMap(({ words }) => words));
    split.slice(1).forEach(({ begin_time }, index) => {
      expect(split[index].end_time).toBe(begin_time);
    });
  });
});

describe("the transcript panel", () => {
  it("shows a line as a row, or as many whole lines as have forty words together", () => {
    const valid = validateTranscript(sampleTranscript("a b", "c", "d e f g"), []);
    expect(mergeSegments(valid, 1).map(({ words }) => words)).toEqual(
      valid.map(({ words }) => words),
    );
    // Silences count: they are drawn too.
    const rows = mergeSegments(valid, 6);
    expect(linesOf(rows)).toEqual(["a b c", "d e f g"]);
    expect(rows[0]).toMatchObject({ begin_time: 0, end_time: 1500 });
  });

  it("takes a short silence along with the word beside it, also from the next line", () => {
    const valid = validateTranscript(sampleTranscript("a 600", "300 b"), []);
    const find = (segmentIndex: number, wordIndex: number, forward: boolean) =>
      findAdjacentHiddenGapWord(valid, { segmentIndex, wordIndex }, forward)?.begin_time;
    expect(find(0, 0, true)).toBe(400);
    expect(find(0, 0, false)).toBeUndefined();
    expect(find(0, 1, true), "a silence that is shown").toBeUndefined();
    expect(find(0, 2, true)).toBe(1100);
    expect(find(1, 2, true)).toBeUndefined();
  });
});
