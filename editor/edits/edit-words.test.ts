import { expect, test, vi } from "vitest";
import { WordState } from "#app/contract";
import { store } from "#app/store";
import { transcriptHistoryAtom } from "../state/history.ts";
import { draftAtom } from "../state/model.ts";
import { transcriptAtom, validTranscriptAtom } from "../state/transcript.ts";
import { openSample } from "../testing/sample-project.ts";
import { mergeWords } from "../transcript/model/merge-words.ts";
import { changeTranscript, changeWords, correctWords } from "./edit-words.ts";

test("an edit that fails halfway leaves transcript and film in step", () => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  const transcript = openSample("so we went", "down");
  const draft = store.get(draftAtom);
  changeTranscript((copy) => {
    copy.pop();
    throw new Error("Failed by the test");
  });
  // This one breaks what follows from the transcript.
  changeTranscript((copy) => {
    Object.assign(copy[0], { words: undefined });
    return [];
  });
  expect(store.get(transcriptAtom)).toBe(transcript);
  expect(store.get(draftAtom)).toBe(draft);
  expect(store.get(transcriptHistoryAtom).past).toEqual([]);
});

test("a word that reaches over a cut is deleted and restored with what it says behind the cut", () => {
  openSample("one two three four");
  const wordAt = (index: number) => store.get(validTranscriptAtom)[0].words[index];
  const film = () => store.get(draftAtom).main[0].map(({ base }) => base.base.clipRange);
  changeWords([wordAt(2)], WordState.DELETED);
  const corrected = [wordAt(0), wordAt(4)];
  correctWords(mergeWords(corrected, "onethree"), corrected);
  changeWords([wordAt(0)], WordState.DELETED);
  expect(film()).toEqual([{ startTime: 1.4, endTime: 2 }]);
  changeWords([wordAt(0)], WordState.NORMAL);
  // The silence beside it comes too.
  expect(film()).toEqual([
    { startTime: 0, endTime: 0.5 },
    { startTime: 1, endTime: 2 },
  ]);
});
