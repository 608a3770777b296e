import { expect, test } from "vitest";
import { WordState } from "#app/contract";
import { sampleTranscript } from "../../testing/sample-project.ts";
import { mergeSegments } from "../model/rows.ts";
import { validateTranscript } from "../model/valid-transcript.ts";
import { findSmartTrimMatches, type MatchGroup } from "./find-smart-trim-matches.ts";

/** Rows of one line each; a comma is a word's punctuation, brackets mean that it is deleted. */
function rowsOf(...lines: string[]) {
  const transcript = sampleTranscript(...lines);
  for (const word of transcript.flatMap(({ words }) => words)) {
    if (word.text.startsWith("[")) word.state = WordState.DELETED;
    [, word.text, word.punctuation] = /^\[?(.*?)(,?)\]?$/.exec(word.text) ?? [];
  }
  return mergeSegments(validateTranscript(transcript, []), 1);
}

/** Texts of each group; a silence is its length. */
const told = (groups: Iterable<MatchGroup>) =>
  [...groups].map((group) =>
    group.map(({ text, begin_time, end_time }) => text || end_time - begin_time).join(" "),
  );

test("silences are longer than asked for", () => {
  const rows = rowsOf("a 1000 b 1100 c", "2500");
  expect(told(findSmartTrimMatches(rows, { longerThan: 1, fillerWords: [] }).silences)).toEqual([
    "1100",
    "2500",
  ]);
  expect(findSmartTrimMatches(rows, { fillerWords: ["a"] }).silences).toEqual([]);
});

test.each<[string, string[], string[], Record<string, string[]>]>([
  [
    "in any case, with the short silence after them",
    ["Um so um"],
    ["um"],
    { um: ["Um 100", "um 100"] },
  ],
  ["under the entry as it is written", ["uh"], ["UH", "uh"], { UH: ["uh 100"] }],
  ["as phrases", ["so you know it"], ["you know"], { "you know": ["you 100 know 100"] }],
  ["in Chinese, which has no blanks", ["你 知道 吗"], ["你知道"], { 你知道: ["你 100 知道 100"] }],
  ["in one row", ["so you", "know it"], ["you know"], {}],
  ["not across a silence that is shown", ["you 600 know"], ["you know"], {}],
  ["not across deleted words", ["you [know]"], ["you know"], {}],
  ["not after a comma that the entry lacks", ["you, know"], ["you know"], {}],
  [
    "with the comma of their first word",
    ["you, know"],
    ["you, know"],
    { "you, know": ["you 100 know 100"] },
  ],
])("filler words are found %s", (_, lines, fillerWords, expected) => {
  const { fillers } = findSmartTrimMatches(rowsOf(...lines), { fillerWords });
  expect(Object.fromEntries([...fillers].map(([entry, groups]) => [entry, told(groups)]))).toEqual(
    expected,
  );
});
