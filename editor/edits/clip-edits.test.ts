import { beforeEach, describe, expect, it } from "vitest";
import { WordState } from "#app/contract";
import { store } from "#app/store";
import { ClipId } from "../model/clip-id.ts";
import { newSoundClip, newTextClip } from "../model/new-clips.ts";
import { type TrackKind, tracksOf } from "../model/track-model.ts";
import { Direction } from "../model/tracks.ts";
import { editDraft, transcriptHistoryAtom, undo } from "../state/history.ts";
import { draftAtom, selectedClipsAtom } from "../state/model.ts";
import { currentTimeAtom, durationAtom, soughtTimeAtom } from "../state/playback.ts";
import { transcriptAtom } from "../state/transcript.ts";
import { openSample, sampleMaterial } from "../testing/sample-project.ts";
import {
  canDeleteAtom,
  canSplitAtom,
  deleteClip,
  landClip,
  selectAdjacentClip,
  splitClip,
} from "./clip-edits.ts";

const clipType = { main: "video", text: "text", music: "audio", audio: "audio" } as const;

function select(trackType: keyof typeof clipType, trackIndex: number, clipIndex: number) {
  const id = new ClipId({ trackType, trackIndex, clipIndex, clipType: clipType[trackType] });
  store.set(selectedClipsAtom, [id]);
  return id;
}
const rangesOn = (kind: TrackKind) =>
  tracksOf(store.get(draftAtom), kind).map((track) =>
    track.map(({ base }) => [base.base.displayRange.startTime, base.base.displayRange.endTime]),
  );
const sourcesOn = (kind: TrackKind) =>
  tracksOf(store.get(draftAtom), kind).map((track) =>
    track.map(({ base }) => [base.base.clipRange.startTime, base.base.clipRange.endTime]),
  );
const steps = () => store.get(transcriptHistoryAtom).past.length;
const splitAt = (...times: number[]) => {
  for (const time of times) {
    store.set(selectedClipsAtom, []);
    store.set(currentTimeAtom, time);
    splitClip();
  }
  store.set(selectedClipsAtom, []);
};
const text = (startTime: number, endTime: number) =>
  newTextClip({ text: "", startTime, endTime, positionY: 50, fontId: "-1", scale: 10 }, "text");

beforeEach(() => {
  // Six words, half a second each.
  openSample("one two three four five six");
  store.set(selectedClipsAtom, []);
});

describe("splitting", () => {
  it("is done where the playhead was sent, before the frame there is drawn", () => {
    store.set(currentTimeAtom, 0.5);
    store.set(soughtTimeAtom, 2);
    splitClip();
    store.set(soughtTimeAtom, undefined);
    expect(rangesOn("main")[0][0]).toEqual([0, 2]);
  });

  it("makes two clips of the one under the playhead and selects the left one", () => {
    store.set(currentTimeAtom, 2);
    splitClip();
    expect([rangesOn("main"), sourcesOn("main")]).toEqual(
      Array(2).fill([
        [
          [0, 2],
          [2, 3],
        ],
      ]),
    );
    const [left, right] = store.get(draftAtom).main[0];
    expect(left.base.base.id).not.toBe(right.base.base.id);
    expect(store.get(selectedClipsAtom)).toEqual([select("main", 0, 0)]);
    expect(steps()).toBe(1);

    // Now the playhead is at the selected clip's end.
    splitClip();
    expect(steps()).toBe(1);
  });

  it("is for the film alone", () => {
    editDraft(({ music }) => {
      music[0] = [newSoundClip(sampleMaterial(3, "MATERIAL_TYPE_AUDIO"), 0)];
    });
    select("music", 0, 0);
    store.set(currentTimeAtom, 2);
    expect(store.get(canSplitAtom)).toBe(false);
    splitClip();
    expect(rangesOn("music")).toEqual([[[0, 3]]]);
  });
});

describe("deleting", () => {
  it("takes the words of a piece of the film along and closes the gap, in one step", () => {
    splitAt(1, 2);
    const before = steps();
    select("main", 0, 1);
    deleteClip();
    expect([rangesOn("main"), sourcesOn("main")]).toEqual([
      [
        [
          [0, 1],
          [1, 2],
        ],
      ],
      [
        [
          [0, 1],
          [2, 3],
        ],
      ],
    ]);
    expect(store.get(durationAtom)).toBe(2);
    const deleted = store
      .get(transcriptAtom)
      .flatMap(({ words }) => words)
      .filter((word) => word.text && word.state === WordState.DELETED);
    expect(deleted.map((word) => word.text)).toEqual(["three", "four"]);
    expect(store.get(selectedClipsAtom)).toEqual([]);
    expect(steps()).toBe(before + 1);
    undo();
    expect(rangesOn("main")).toEqual([
      [
        [0, 1],
        [1, 2],
        [2, 3],
      ],
    ]);
  });

  it("leaves the last piece of the film, and the only music track", () => {
    select("main", 0, 0);
    expect(store.get(canDeleteAtom)).toBe(false);
    deleteClip();
    expect(rangesOn("main")).toEqual([[[0, 3]]]);

    editDraft((model) => {
      model.music[0] = [newSoundClip(sampleMaterial(3, "MATERIAL_TYPE_AUDIO"), 0)];
      model.text = [[text(0, 1)], [text(0, 1)]];
    });
    select("music", 0, 0);
    deleteClip();
    select("text", 1, 0);
    deleteClip();
    expect([rangesOn("music"), rangesOn("text")]).toEqual([[[]], [[[0, 1]]]]);
  });
});

it("selects the next and the previous clip, if any is selected", () => {
  splitAt(1);
  selectAdjacentClip(Direction.NEXT);
  expect(store.get(selectedClipsAtom)).toEqual([]);
  select("main", 0, 0);
  selectAdjacentClip(Direction.NEXT);
  selectAdjacentClip(Direction.NEXT);
  expect(store.get(selectedClipsAtom)[0].clipIndex).toBe(1);
  selectAdjacentClip(Direction.PREV);
  expect(store.get(selectedClipsAtom)[0].clipIndex).toBe(0);
});

describe("a clip that lands", () => {
  const land = (trackIndex: number, isNewTrack: boolean, startTime: number) => {
    const id = select("text", 0, 0);
    const [clip] = store.get(draftAtom).text[0];
    landClip(id, clip, { trackIndex, isNewTrack, startTime });
  };
  beforeEach(() =>
    editDraft((model) => {
      model.text = [[text(0, 1), text(2, 3)], [text(0, 1)]];
    }),
  );

  it.each([
    [
      "behind its neighbour",
      [0, false, 5],
      [
        [
          [2, 3],
          [5, 6],
        ],
        [[0, 1]],
      ],
      "text_0_1_text",
    ],
    [
      "on another track",
      [1, false, 2],
      [
        [[2, 3]],
        [
          [0, 1],
          [2, 3],
        ],
      ],
      "text_1_1_text",
    ],
    ["on a new track below", [0, true, 2], [[[2, 3]], [[2, 3]], [[0, 1]]], "text_0_0_text"],
  ] as const)("%s is selected there, in one step", (_, [track, isNew, time], ranges, address) => {
    const before = steps();
    land(track, isNew, time);
    expect(rangesOn("text")).toEqual(ranges);
    expect(store.get(selectedClipsAtom).map(({ key }) => key)).toEqual([address]);
    expect(steps()).toBe(before + 1);
  });

  it("takes the track that it empties away, and makes no step where it was", () => {
    editDraft(({ text: tracks }) => {
      tracks[0].pop();
    });
    const before = steps();
    land(0, false, 0);
    expect(steps()).toBe(before);
    land(1, false, 4);
    expect(rangesOn("text")).toEqual([
      [
        [0, 1],
        [4, 5],
      ],
    ]);
  });
});
