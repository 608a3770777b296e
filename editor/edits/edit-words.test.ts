import { expect, test, vi } from "vitest";
import { store } from "#app/store";
import { transcriptHistoryAtom } from "../state/history.ts";
import { draftAtom } from "../state/model.ts";
import { transcriptAtom } from "../state/transcript.ts";
import { openSample } from "../testing/sample-project.ts";
import { changeTranscript } from "./edit-words.ts";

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
