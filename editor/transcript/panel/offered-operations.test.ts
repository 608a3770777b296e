import { expect, test } from "vitest";
import { WordState } from "#app/contract";
import { sampleTranscript } from "../../testing/sample-project.ts";
import { mergeSegments } from "../model/rows.ts";
import { validateTranscript } from "../model/valid-transcript.ts";
import { displayedRows } from "./displayed-rows.ts";
import { offeredOperations } from "./offered-operations.ts";
import { TranscriptViewMode } from "./transcript-view-mode.ts";

/** Words in brackets are deleted. */
const transcript = sampleTranscript("so we [went] 700 down", "to the river").map((segment) => ({
  ...segment,
  words: segment.words.map((word) => ({
    ...word,
    state: word.text.startsWith("[") ? WordState.DELETED : WordState.NORMAL,
  })),
}));

test.each([
  ["transcript", "we", "we", "add, correct, delete"],
  ["transcript", "so", "we", "add, correct, delete"],
  ["transcript", "so", "[went]", "delete"],
  ["transcript", "[went]", "[went]", "restore"],
  ["transcript", "", "", "delete"],
  ["transcript", "down", "to", "delete"],
  ["subtitle", "so", "so", "add, correct, merge-down"],
  ["subtitle", "we", "we", "add, correct, split, merge-down"],
  ["subtitle", "the", "river", "add, correct, split"],
  ["subtitle", "down", "to", ""],
] as const)("in the %s view, from %j to %j: %s", (viewMode, from, to, offered) => {
  const rows = displayedRows(mergeSegments(validateTranscript(transcript, []), 1), viewMode);
  const words = rows.flatMap((row) => row.words);
  const isShownAs = (text: string) => (word: (typeof words)[number]) =>
    word.text === text && (text !== "" || word.end_time - word.begin_time === 700);
  const selected = words.slice(
    words.findIndex(isShownAs(from)),
    words.findIndex(isShownAs(to)) + 1,
  );
  const last = selected.at(-1) ?? expect.unreachable();
  expect(offeredOperations(rows, selected, last, TranscriptViewMode[viewMode]).join(", ")).toBe(
    offered,
  );
});
