import { describe, expect, it } from "vitest";
import { WordState } from "#app/contract";
import { store } from "#app/store";
import { ClipId } from "../model/clip-id.ts";
import { newTextClip } from "../model/new-clips.ts";
import type { TextClip, TrackClip } from "../model/track-model.ts";
import { editDraft } from "../state/history.ts";
import { showMediaOverview } from "../state/media-overview.ts";
import { draftAtom, selectedClipsAtom } from "../state/model.ts";
import { currentTimeAtom } from "../state/playback.ts";
import { transcriptAtom, validTranscriptAtom } from "../state/transcript.ts";
import { openSample } from "../testing/sample-project.ts";
import { addressesOf } from "../transcript/model/word-states.ts";
import { deleteClip, splitClip } from "./clip-edits.ts";
import { toggleWordsStateAtom } from "./toggle-words.ts";

/** Deletes or restores the words with these texts, and the silences after them. */
function toggle(newState: WordState, ...texts: string[]) {
  const words = addressesOf(store.get(transcriptAtom), ({ text }) => texts.includes(text));
  const silences = words.map((word) => ({ ...word, wordIndex: word.wordIndex + 1 }));
  store.set(toggleWordsStateAtom, { words: [...words, ...silences], newState });
}
const cut = (...texts: string[]) => toggle(WordState.DELETED, ...texts);
const restore = (...texts: string[]) => toggle(WordState.NORMAL, ...texts);

const placesOf = (track: TrackClip[]) =>
  track.map(({ base: { base } }) => [base.displayRange.startTime, base.displayRange.endTime]);
const film = () => store.get(draftAtom).main[0];
const captions = () =>
  store.get(draftAtom).subtitle[0].map(({ base }) => {
    const { startTime, endTime } = base.base.displayRange;
    return [base.compInfo.layerInfos[0].textInfo.text, startTime, endTime];
  });
const text = (startTime: number, endTime: number): TextClip =>
  newTextClip({ text: "", startTime, endTime, positionY: 50, fontId: "-1", scale: 10 }, "text");

describe("deleting words", () => {
  it("cuts them from film and captions, and restoring puts them back", () => {
    openSample("one two three", "four five");
    const [before, shown] = [film(), captions()];
    cut("two", "four");
    expect(placesOf(film())).toEqual([
      [0, 0.5],
      [0.5, 1],
      [1, 1.5],
    ]);
    expect(captions()).toEqual([
      ["one three", 0, 0.9],
      ["five", 1, 1.4],
    ]);
    const [{ words }] = store.get(validTranscriptAtom);
    expect(words.slice(2, 5)).toMatchObject([
      { adjustedBegin: 0.5, adjustedEnd: 0.5 },
      { adjustedBegin: 0.5, adjustedEnd: 0.5 },
      { text: "three", wordIndex: 4, adjustedBegin: 0.5, adjustedEnd: 0.9 },
    ]);
    restore("two", "three", "four");
    expect(film()).toEqual(before);
    expect(captions()).toEqual(shown);
  });

  it("keeps the looks of film and captions even when nothing is left", () => {
    openSample("one", "two", "three");
    editDraft(({ main, subtitle: [track] }) => {
      main[0][0].base.volume = 0.5;
      track.forEach((clip, index) => {
        clip.base.propertyKeyFrames[0].assetTransform.positionY = index % 2 ? 90 : 80;
        clip.base.compInfo.layerInfos[0].textInfo.italic = true;
        clip.metadata = { fontStyleId: "12" };
      });
    });
    const before = store.get(draftAtom);
    cut("one", "two", "three");
    expect([film(), captions()]).toEqual([[], []]);
    restore("three", "two");
    restore("one");
    expect(film()).toEqual(before.main[0]);
    const looks = store.get(draftAtom).subtitle[0].map(({ base, metadata }) => ({
      y: base.propertyKeyFrames[0].assetTransform.positionY,
      isItalic: base.compInfo.layerInfos[0].textInfo.italic,
      ...metadata,
    }));
    const look = { isItalic: true, fontStyleId: "12" };
    expect(looks).toEqual([
      { y: 80, ...look },
      { y: 90, ...look },
      { y: 80, ...look },
    ]);
  });

  it("restores a film with the thumbnails and waveform that came while nothing was left of it", () => {
    openSample("one");
    cut("one");
    showMediaOverview({ urls: ["https://host/sprite"] }, "https://host/wave");
    restore("one");
    expect(film()).toMatchObject([
      {
        spriteInfo: [{ url: "https://host/sprite" }],
        audioInfo: { audioWaveformUrl: "https://host/wave" },
      },
    ]);
  });

  it("moves what lies over the film, and leaves it its length where there is room", () => {
    openSample("one two three four five six");
    editDraft((draft) => {
      draft.text = [[text(0.2, 1), text(1.1, 1.9), text(2, 5)]];
    });
    const before = placesOf(store.get(draftAtom).text[0]);
    cut("two", "three");
    // The first runs into the second, which lay on "three" and now stands at the cut.
    expect(placesOf(store.get(draftAtom).text[0])).toEqual([
      [0.2, 0.5],
      [0.5, 1],
      [1, 4],
    ]);
    restore("two", "three");
    expect(placesOf(store.get(draftAtom).text[0])).toEqual(before);

    cut("two", "three");
    editDraft((draft) => {
      draft.text[0][1].base.base.displayRange = { startTime: 0.6, endTime: 0.9 };
    });
    restore("two", "three");
    expect(placesOf(store.get(draftAtom).text[0])[1], "placed by hand").toEqual([1.6, 1.9]);
  });
});

it("leaves what begins where the film was split, when something behind it is cut", () => {
  openSample("one two three four");
  // Not quite 0.3, as times of the player may be.
  store.set(currentTimeAtom, 0.1 + 0.2);
  splitClip();
  editDraft((draft) => {
    draft.text = [[text(0.3, 0.5)]];
  });
  cut("four");
  expect(placesOf(store.get(draftAtom).text[0])).toEqual([[0.3, 0.5]]);
});

describe("deleting a clip of the film", () => {
  /** Cuts the film at these times and deletes the clip that begins at the first. */
  const deleteClipBetween = (...times: number[]) => {
    editDraft(({ main: [track] }) => {
      const [clip] = track;
      const ends = [...times, clip.base.base.clipRange.endTime];
      const clips = ends.map((endTime, index) => {
        const range = { startTime: ends[index - 1] ?? 0, endTime };
        const source = { ...clip.base.base, id: index + 1, clipRange: range, displayRange: range };
        return { ...clip, base: { ...clip.base, base: source } };
      });
      track.splice(0, 1, ...clips);
    });
    store.set(selectedClipsAtom, [
      new ClipId({ trackType: "main", trackIndex: 0, clipIndex: 1, clipType: "video" }),
    ]);
    deleteClip();
  };

  it("deletes the words that it mostly held", () => {
    openSample("one two three four");
    // In the last quarter of "two".
    deleteClipBetween(0.8);
    expect(captions()).toEqual([["one two", 0, 0.8]]);
    restore("three");
    expect(captions()).toEqual([["one two three", 0, 1.2]]);
  });

  it("leaves a word that loses a frame", () => {
    openSample("one two three four");
    // In the middle of "two".
    deleteClipBetween(0.68, 0.72);
    expect(captions()).toEqual([["one two three four", 0, 1.86]]);
  });
});
