import { describe, expect, it } from "vitest";
import { sampleMaterial, sampleModel, sampleTranscript } from "../testing/sample-project.ts";
import { ClipId, clipAt } from "./clip-id.ts";
import { appendMusicTrackClip, newOverlayClip, newSoundClip, newTextClip } from "./new-clips.ts";
import { getSafeFpsTime } from "./time-grid.ts";
import { secondToFrame, secondToTimePoint } from "./time-text.ts";
import type { SoundClip, TextClip, TrackClip } from "./track-model.ts";
import {
  addNewClip,
  Direction,
  findAdjacentClip,
  getAvailableTrackIndex,
  removeClips,
  syncTrackTimelines,
  updateObjList,
} from "./tracks.ts";

const text = (startTime: number, endTime: number): TextClip =>
  newTextClip({ text: "", startTime, endTime, positionY: 50, fontId: "-1", scale: 10 }, "text");
const places = (track: TrackClip[]) =>
  track.map(({ base: { base } }) => [base.displayRange.startTime, base.displayRange.endTime]);
const emptyModel = () => structuredClone(sampleModel(sampleTranscript("one two three")));

describe("tracks", () => {
  it("take a new clip at their end, or anywhere that there is room", () => {
    const range = { startTime: 4, endTime: 7 };
    expect(getAvailableTrackIndex([], range)).toBe(-1);
    expect(getAvailableTrackIndex([[text(3, 6)], [text(8, 9)], [text(0, 4)]], range)).toBe(2);

    const model = emptyModel();
    model.text = [[text(3, 6)], [text(0, 2), text(8, 9)]];
    expect(addNewClip(model, "text", text(4, 7))).toMatchObject({ trackIndex: 1, clipIndex: 1 });
    expect(places(model.text[1])).toEqual([
      [0, 2],
      [4, 7],
      [8, 9],
    ]);
    expect(addNewClip(model, "text", text(4, 7)).trackIndex).toBe(2);
    expect(addNewClip(model, "text", text(0, 1), 2)).toMatchObject({ trackIndex: 2, clipIndex: 0 });
  });

  it("go with their last clip, unless they are the only one", () => {
    const model = emptyModel();
    model.text = [[text(0, 1)], [text(0, 1), text(2, 3)]];
    const idsOf = (track: TrackClip[]) => new Set(track.map(({ base }) => base.base.id));
    removeClips(model, ["text"], idsOf(model.text[0]));
    expect(model.text.map((track) => track.length)).toEqual([2]);
    removeClips(model, ["text"], idsOf(model.text[0]));
    expect(model.text).toEqual([[]]);
  });

  it("close up behind a deleted clip of the film, with what lies over it", () => {
    const model = emptyModel();
    const [clip] = model.main[0];
    model.main[0] = [
      [0, 2],
      [2, 5],
      [5, 9],
    ].map(([startTime, endTime]) => {
      const source = { clipRange: { startTime, endTime }, displayRange: { startTime, endTime } };
      return { ...clip, base: { ...clip.base, base: { ...clip.base.base, ...source } } };
    });
    model.text = [[text(1, 1.5), text(3, 4), text(6, 7)]];
    const music = newSoundClip(sampleMaterial(9, "MATERIAL_TYPE_AUDIO"), 6);
    model.music = [[music]];
    syncTrackTimelines(model, [{ t: 2, delta: -3 }]);
    model.main[0].splice(1, 1);
    expect(places(model.main[0])).toEqual([
      [0, 2],
      [2, 6],
    ]);
    expect(places(model.text[0])).toEqual([
      [1, 1.5],
      [2, 3],
      [3, 4],
    ]);
    expect(model.music).toEqual([[music]]);
  });

  it("are put in order", () => {
    const track = [text(5, 6), text(1, 3)];
    updateObjList(track, false);
    expect(places(track)).toEqual([
      [1, 3],
      [5, 6],
    ]);
    const inOrder = [...track];
    updateObjList(track, false);
    expect(track.every((clip, index) => clip === inOrder[index])).toBe(true);
    updateObjList(track, true);
    expect(places(track)).toEqual([
      [0, 2],
      [2, 3],
    ]);
  });

  it("hold a piece of music until the film ends, or in full behind that", () => {
    const track: SoundClip[] = [];
    const piece = sampleMaterial(60, "MATERIAL_TYPE_AUDIO");
    for (let count = 0; count < 3; count++) appendMusicTrackClip(track, piece, 100);
    expect(places(track)).toEqual([
      [0, 60],
      [60, 100],
      [100, 160],
    ]);
    // Next to nothing is left of the film.
    const other: SoundClip[] = [];
    for (let count = 0; count < 2; count++) appendMusicTrackClip(other, piece, 60.01);
    expect(places(other)[1]).toEqual([60, 120]);
  });

  it("name their clips by address", () => {
    const model = emptyModel();
    model.video = [[newOverlayClip(sampleMaterial(2, "MATERIAL_TYPE_IMAGE"), 0)]];
    const address = { trackType: "video", trackIndex: 0, clipIndex: 0, clipType: "image" } as const;
    const id = new ClipId(address);
    expect(id.isIn([new ClipId(address)])).toBe(true);
    expect(id.equals(new ClipId({ ...address, clipType: "video" }))).toBe(false);
    expect(clipAt(model, id)).toBe(model.video[0][0]);
    expect(clipAt(model, { ...address, clipIndex: 1 })).toBeUndefined();
    expect(findAdjacentClip(model, id, Direction.NEXT)).toBe(id);
  });
});

describe("time texts", () => {
  it.each([
    [0, "00:00:00.00", "00:00"],
    [5.08, "00:00:05.08", "00:05.08"],
    [59.999, "00:01:00.00", "01:00"],
    [3725.5, "01:02:05.52", "1:02:05.50"],
  ])("of %d s", (seconds, frame, point) => {
    expect([secondToFrame(seconds), secondToTimePoint(seconds)]).toEqual([frame, point]);
  });

  it("lie on the frame grid", () => {
    expect([0.05, 0.07, 1.119].map(getSafeFpsTime)).toEqual([0.04, 0.08, 1.12]);
  });
});
