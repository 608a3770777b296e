import { beforeEach, describe, expect, it } from "vitest";
import { WordState } from "#app/contract";
import { store } from "#app/store";
import { toggleWordsStateAtom } from "../edits/toggle-words.ts";
import { openSample } from "../testing/sample-project.ts";
import {
  changeDraft,
  editDraft,
  initHistory,
  initHistorySubscription,
  recordHistory,
  redo,
  redoAction,
  redoTranscriptAction,
  transcriptHistoryAtom,
  undo,
  undoAction,
  undoTranscriptAction,
} from "./history.ts";
import { showMediaOverview } from "./media-overview.ts";
import { aspectRatioAtom, draftAtom, maximumWordsAtom } from "./model.ts";
import { projectMetaAtom } from "./project.ts";
import { transcriptAtom } from "./transcript.ts";

const steps = () => {
  const { past, future } = store.get(transcriptHistoryAtom);
  return [past.length, future.length];
};
const setVolume = (volume: number) =>
  editDraft(({ main }) => {
    main[0][0].base.volume = volume;
  });
const volume = () => store.get(draftAtom).main[0][0].base.volume;

beforeEach(() => void openSample("one two three"));

describe("the history", () => {
  it("takes back and redoes one edit at a time, whatever the edit touched", () => {
    expect(steps()).toEqual([0, 0]);
    undo();
    redo();
    expect(steps()).toEqual([0, 0]);

    const words = [{ segmentIndex: 0, wordIndex: 2 }];
    store.set(toggleWordsStateAtom, { words, newState: WordState.DELETED });
    setVolume(0.5);
    store.set(aspectRatioAtom, { num: 1, den: 1 });
    store.set(maximumWordsAtom, 7);
    recordHistory();
    expect(steps()).toEqual([3, 0]);

    undo();
    expect(store.get(aspectRatioAtom)).toEqual({ num: 16, den: 9 });
    expect([volume(), store.get(maximumWordsAtom)]).toEqual([0.5, 32]);
    undo();
    expect(volume()).toBe(1);
    expect(store.get(transcriptAtom)[0].words[2].state).toBe(WordState.DELETED);
    undoTranscriptAction();
    // Whoever follows the store may try.
    recordHistory();
    undoAction();
    expect(store.get(transcriptAtom)[0].words[2].state).toBe(WordState.NORMAL);
    expect(steps()).toEqual([0, 3]);

    redoTranscriptAction();
    redoAction();
    expect(store.get(draftAtom).main[0]).toHaveLength(2);
    setVolume(2);
    expect(steps()).toEqual([2, 0]);
  });

  it("makes no step of an edit that changes nothing", () => {
    setVolume(1);
    store.set(aspectRatioAtom, { num: 16, den: 9 });
    recordHistory();
    store.set(toggleWordsStateAtom, {
      words: [
        { segmentIndex: 0, wordIndex: 0 },
        { segmentIndex: 7, wordIndex: 0 },
      ],
      newState: WordState.NORMAL,
    });
    expect(steps()).toEqual([0, 0]);
  });

  it("leaves thumbnails and waveform that came meanwhile", () => {
    setVolume(0.5);
    showMediaOverview({ urls: ["https://host/sprite"] }, "https://host/wave");
    recordHistory();
    expect(steps()).toEqual([1, 0]);
    undo();
    expect(store.get(draftAtom).main[0][0]).toMatchObject({
      base: { volume: 1 },
      spriteInfo: [{ url: "https://host/sprite" }],
      audioInfo: { audioWaveformUrl: "https://host/wave" },
    });
  });

  it("doesn't lose an edit that is still to be recorded", () => {
    store.set(draftAtom, ({ main }) => {
      main[0][0].base.volume = 0;
    });
    undo();
    expect([volume(), ...steps()]).toEqual([1, 0, 1]);
    redo();
    expect(volume()).toBe(0);
  });

  it("takes back a quick edit by itself, and not the one that was going on", () => {
    changeDraft(({ main }) => {
      main[0][0].base.volume = 0;
    });
    const words = [{ segmentIndex: 0, wordIndex: 2 }];
    store.set(toggleWordsStateAtom, { words, newState: WordState.DELETED });
    changeDraft(({ main }) => {
      main[0][0].base.volume = 0.5;
    });
    setVolume(1);
    expect(steps()).toEqual([4, 0]);
    undo();
    undo();
    undo();
    expect(volume()).toBe(0);
    expect(store.get(transcriptAtom)[0].words[2].state).toBe(WordState.NORMAL);
  });

  it("ends with its project", () => {
    initHistorySubscription();
    setVolume(0.5);
    store.set(projectMetaAtom, (meta) => ({ ...meta, project_id: "another" }));
    expect(steps()).toEqual([0, 0]);
    // A project without speech never sets a transcript; the one before may still be there.
    initHistory();
    store.set(transcriptAtom, []);
    setVolume(0.7);
    undo();
    expect(store.get(transcriptAtom)).toEqual([]);
  });
});
