import { describe, expect, it } from "vitest";
import { WordState } from "#app/contract";
import { sampleTranscript } from "../../testing/sample-project.ts";
import { PENDING_ASSET_ID } from "./broll-indicator.ts";
import { mergeWords } from "./merge-words.ts";
import {
  correctAllGroups,
  correctTranscript,
  mergeTranscript,
  splitTranscript,
} from "./text-edits.ts";
import { copyTranscript, type TranscriptSegment, type TranscriptWord } from "./transcript.ts";
import { validateTranscript } from "./valid-transcript.ts";
import { isCaptionWord, isGapWord, wordsToSentence } from "./words.ts";

/** Word with its times in tenths of a second, silences left out. */
const told = (words: readonly TranscriptWord[]) =>
  words
    .filter((word) => !isGapWord(word))
    .map(({ text, begin_time, end_time }) => `${text} ${begin_time / 100}-${end_time / 100}`);
const linesOf = (transcript: TranscriptSegment[]) =>
  transcript.map(({ words }) => wordsToSentence(words));

describe("a corrected text", () => {
  it.each<[string, string, string[]]>([
    ["a word for a word", "one too three", ["one 0-4", "too 5-9", "three 10-14"]],
    ["two words for one", "one t wo three", ["one 0-4", "t 5-6.33", "wo 6.33-9", "three 10-14"]],
    ["one word for two", "onetwo three", ["onetwo 0-9", "three 10-14"]],
    ["a word more", "one two and three", ["one 0-4", "two 5-7", "and 7-9", "three 10-14"]],
    ["a word less", "one three", ["one 0-9", "three 10-14"]],
    ["another text", "x", ["x 0-14"]],
    ["no text", " ", []],
  ])("gives %s", (_, text, expected) => {
    const [{ words }] = sampleTranscript("one two three");
    const corrected = mergeWords(words, text);
    expect(told(corrected)).toEqual(expected);
    // What wasn't touched is the very same.
    if (expected.at(-1) === "three 10-14") expect(corrected.at(-1)).toBe(words[4]);
  });

  it("is the same list when nothing has changed", () => {
    const [{ words }] = sampleTranscript("one two");
    expect(mergeWords(words, " one\u00a0two\n")).toBe(words);
  });

  it("keeps Chinese words apart, and Korean ones by blanks", () => {
    const [{ words }] = sampleTranscript("你好 世界 再见");
    expect(wordsToSentence(words)).toBe("你好世界再见");
    expect(told(mergeWords(words, "您好世间再见"))).toEqual(["您好 0-4", "世间 5-9", "再见 10-14"]);
    expect(wordsToSentence(sampleTranscript("안녕 세계")[0].words)).toBe("안녕 세계");
  });
});

/** The text in the place of all words of a line that captions show. */
function correctLine(transcript: TranscriptSegment[], text: string): void {
  const shown = validateTranscript(transcript, [])[0].words.filter(isCaptionWord);
  correctTranscript(transcript, mergeWords(shown, text), [shown[0], shown[shown.length - 1]]);
}

describe("a correction across cuts", () => {
  it.each<[string, string[], string[]]>([
    ["as many words", ["1 2 3"], ["1 0-4", "[b] 5-9", "2 10-14", "[d] 15-19", "3 20-24"]],
    ["more", ["an x y z"], ["an 0-4", "[b] 5-9", "x 10-12", "y 12-14", "[d] 15-19", "z 20-24"]],
    // It goes on behind the cut, where it can be cut too.
    ["one", ["x"], ["x 0-4", "[b] 5-9", " 10-14", "[d] 15-19", " 20-24"]],
    ["one after the other", ["x e", "x"], ["x 0-4", "[b] 5-9", " 10-14", "[d] 15-19", " 20-24"]],
    ["one and more again", ["x", "a c"], ["a 0-4", "[b] 5-9", "c 10-14", "[d] 15-19", " 20-24"]],
  ])("leaves them as they are for %s", (_, texts, expected) => {
    const transcript = sampleTranscript("a [b] c [d] e");
    for (const word of transcript[0].words)
      if (word.text.startsWith("[")) word.state = WordState.DELETED;
    for (const text of texts) correctLine(transcript, text);
    expect(told(transcript[0].words)).toEqual(expected);
  });
});

describe("the transcript", () => {
  it("keeps deleted words when its text goes", () => {
    const before = sampleTranscript("one two three", "four");
    const deleted = before[0].words[2];
    deleted.state = WordState.DELETED;
    const transcript = copyTranscript(before);
    const at = (wordIndex: number) => ({ segmentIndex: 0, wordIndex });
    correctTranscript(transcript, [], [at(0), at(5)]);
    expect(transcript[0].words).toEqual([deleted]);
    expect(linesOf(before)).toEqual(["one two three", "four"]);
    expect(linesOf(transcript)).toEqual(["two", "four"]);
    deleted.state = WordState.NORMAL;
    correctTranscript(transcript, [], [at(0), at(0)]);
    expect(linesOf(transcript)).toEqual(["four"]);
  });

  it("loses the marks of replaced words only", () => {
    const transcript = sampleTranscript("one two", "three");
    const trackPosition = { trackType: "audio", track: 0, assetId: PENDING_ASSET_ID, startTime: 0 };
    for (const { words } of transcript) for (const word of words) word.brolls = [{ trackPosition }];
    const range = validateTranscript(transcript, []).flatMap(({ words }) => words);
    const corrected = mergeWords(range, "one 2 three");
    const gone = correctTranscript(transcript, corrected, [range[0], range[5]]);
    expect(gone).toMatchObject([{ text: "two", segmentIndex: 0, wordIndex: 2 }]);
    expect(linesOf(transcript)).toEqual(["one 2", "three"]);
    expect(transcript[0].words.map(({ brolls }) => brolls?.length ?? 0)).toEqual([1, 1, 0, 1]);
  });

  it("is corrected everywhere, but no word twice", () => {
    const transcript = sampleTranscript("a a a b a a");
    const [{ words }] = validateTranscript(transcript, []);
    const groups = [
      [0, 2],
      [2, 4],
      [8, 10],
    ].map((group) => group.map((index) => words[index]));
    correctAllGroups(transcript, groups, "x y z");
    expect(linesOf(transcript)).toEqual(["x y z a b x y z"]);
  });

  it("breaks and joins its lines without losing time", () => {
    const transcript = sampleTranscript("one two", "three");
    splitTranscript(transcript, 0, 2);
    expect(transcript.map(({ begin_time, end_time }) => [begin_time, end_time])).toEqual([
      [0, 500],
      [500, 1000],
      [1000, 1500],
    ]);
    mergeTranscript(transcript, 1, 0);
    mergeTranscript(transcript, 1, 0);
    splitTranscript(transcript, 1, 0);
    expect(linesOf(transcript)).toEqual(["one", "two three"]);
    expect(transcript[1]).toMatchObject({ begin_time: 500, end_time: 1500 });
  });
});
