import { beforeEach, expect, it } from "vitest";
import { WordState } from "#app/contract";
import { store } from "#app/store";
import { transcriptHistoryAtom, undo } from "../state/history.ts";
import { draftAtom } from "../state/model.ts";
import { transcriptAtom, validTranscriptAtom } from "../state/transcript.ts";
import { openSample, sampleMaterial } from "../testing/sample-project.ts";
import { storedTranscript } from "../testing/stored-texts.ts";
import {
  type BrollIndicator,
  type BrollTrackKind,
  isBrollIndicator,
  PENDING_ASSET_ID,
} from "../transcript/model/broll-indicator.ts";
import { readTranscription } from "../transcript/model/stored-transcript.ts";
import { batchDeleteIndicator, deleteBrollByRange, updateTranscriptBroll } from "./broll-marks.ts";
import { editProject } from "./edit.ts";
import { toggleWordsStateAtom } from "./toggle-words.ts";

/** Adds material of a second to a word of "one two three". */
function accept(wordIndex: number, trackType: BrollTrackKind = "video") {
  const { adjustedBegin: startTime } = store.get(validTranscriptAtom)[0].words[wordIndex];
  const mediaType = trackType === "audio" ? "MATERIAL_TYPE_AUDIO" : "MATERIAL_TYPE_VIDEO";
  const trackPosition = { trackType, track: 0, assetId: PENDING_ASSET_ID, startTime };
  const wordId = `0-${wordIndex}`;
  const material = sampleMaterial(1, mediaType);
  const indicator = { brollType: "video", mediaType, trackPosition } as const;
  updateTranscriptBroll(indicator, { action: "accept", material, wordId });
}

/** The marks by their word. */
const marks = (): [string, BrollIndicator][] =>
  store
    .get(transcriptAtom)
    .flatMap(({ words }) =>
      words.flatMap(({ text, brolls = [] }) =>
        brolls.filter(isBrollIndicator).map((mark): [string, BrollIndicator] => [text, mark]),
      ),
    );
const clips = () => store.get(draftAtom).video.flat();
const [one, two, three] = [0, 2, 4];

beforeEach(() => void openSample("one two three"));

it("ties a clip to its word, in one step", () => {
  accept(two);
  const [[word, mark]] = marks();
  expect(word).toBe("two");
  expect(clips()).toMatchObject([
    { type: "video", base: { base: { id: mark.trackPosition.assetId } } },
  ]);
  expect(clips()[0].base.base.displayRange).toEqual({ startTime: 0.5, endTime: 1.5 });
  expect(store.get(transcriptHistoryAtom).past).toHaveLength(1);

  updateTranscriptBroll(mark, { action: "reject", wordId: "0-2" });
  expect([marks(), clips()]).toEqual([[], []]);
  undo();
  expect([marks().length, clips().length]).toEqual([1, 1]);
});

it("keeps the clip with its word through cuts, also of the word itself", () => {
  accept(two);
  accept(three);
  const places = () => clips().map(({ base }) => base.base.displayRange.startTime);
  const toggle = (newState: WordState, wordIndex: number) =>
    store.set(toggleWordsStateAtom, { words: [{ segmentIndex: 0, wordIndex }], newState });
  toggle(WordState.DELETED, one);
  expect(places()).toEqual([0.1, 0.6]);
  expect(marks().map(([, { trackPosition }]) => trackPosition.startTime)).toEqual([0.1, 0.6]);

  toggle(WordState.DELETED, two);
  // As after reopening, when only the marks tell where a clip belongs.
  store.set(draftAtom, ({ video }) => {
    for (const clip of video.flat()) clip.home = undefined;
  });
  toggle(WordState.NORMAL, two);
  toggle(WordState.NORMAL, one);
  expect(places()).toEqual([0.5, 1]);
});

it("goes with the stretch of the timeline that it lies on, or with its words", () => {
  for (const word of [one, two, three]) accept(word);
  const middle = { startTime: 0.5, endTime: 0.9 };
  editProject((edit) => deleteBrollByRange(edit, middle));
  expect(marks().map(([word]) => word)).toEqual(["one", "three"]);
  expect(clips()).toHaveLength(2);
  editProject((edit) => batchDeleteIndicator(edit, edit.transcript[0].words));
  expect([marks(), clips()]).toEqual([[], []]);
});

it("are stored by the keys of their words", () => {
  accept(two, "audio");
  store.set(transcriptAtom, ([segment]) => [
    { ...segment, words: segment.words.with(0, { ...segment.words[0], text: "“één”" }) },
  ]);
  const transcript = store.get(transcriptAtom);
  const details = { version: 3, model_type: "speech", max_words_length: 9 };
  const record = storedTranscript(transcript, details);
  expect(record).toMatchObject(details);
  expect(Object.keys(JSON.parse(record.brolls ?? ""))).toEqual(["0-2"]);
  expect(readTranscription(record)).toEqual(transcript);
});
