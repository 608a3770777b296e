import { describe, expect, it } from "vitest";
import { newSoundClip, newTextClip } from "../../model/new-clips.ts";
import { sampleMaterial } from "../../testing/sample-project.ts";
import { findSpriteFrameRange } from "./sprite-frames.ts";
import { trimClip } from "./trim.ts";

describe("an edge of a clip", () => {
  const room = { startTime: 1, endTime: 20 };
  /** From 4 to 7, over the first 3 of 5 seconds. */
  const sound = newSoundClip(sampleMaterial(5, "MATERIAL_TYPE_AUDIO"), 4, 3);
  const text = newTextClip(
    { text: "", startTime: 4, endTime: 7, positionY: 50, fontId: "-1", scale: 10 },
    "text",
  );
  const rangesOf = ({ base }: typeof sound | typeof text) => {
    const { displayRange, clipRange } = base.base;
    return [displayRange, clipRange].map(({ startTime, endTime }) => [startTime, endTime]);
  };

  it("stops at the neighbours, at the ends of the source, and before nothing is left", () => {
    const cases = [
      [trimClip(sound, "start", 1, room), [5, 7], [1, 3]],
      [trimClip(sound, "start", -2, room), [4, 7], [0, 3]],
      [trimClip(sound, "start", 9, room), [6.8, 7], [2.8, 3]],
      [trimClip(sound, "end", -9, room), [4, 4.2], [0, 0.2]],
      [trimClip(sound, "end", 9, room), [4, 9], [0, 5]],
      [trimClip(sound, "end", 9, { startTime: 0, endTime: 8 }), [4, 8], [0, 4]],
      [trimClip(text, "start", -9, room), [1, 7], [0, 6]],
      [trimClip(text, "end", 99, room), [4, 20], [0, 16]],
    ] as const;
    for (const [clip, ...ranges] of cases) expect(rangesOf(clip)).toEqual(ranges);
  });

  it("leaves the clip itself when nothing has moved", () => {
    expect(trimClip(sound, "start", 0, room)).toBe(sound);
    expect(trimClip(sound, "start", -1, room)).toBe(sound);
  });
});

describe("the pictures along a film", () => {
  /** A film of 40 seconds with a picture for each; two sheets of 20. */
  const sheets = ["a", "b"].map((url) => ({
    url,
    column: 20,
    unitWidth: 160,
    unitHeight: 90,
    intervalTime: 1000,
  }));
  const between = (scale: number, from: number, to: number) =>
    findSpriteFrameRange(sheets, { duration: 40, scale, height: 45 }, from, to).map(
      ({ url, column }) => `${url}${column}`,
    );

  it("are those of the moments in view", () => {
    expect(between(80, 0, 160)).toEqual(["a0", "a1"]);
    expect(between(80, 1590, 1650)).toEqual(["a19", "b0"]);
    // Each picture of the sheet fills several places, or stands for its neighbours.
    expect(between(800, 1600, 1700)).toEqual(["a2", "a2"]);
    expect(between(8, 0, 1e6)).toEqual(["a5", "a15", "b5", "b15"]);
    // The last place is cut off by the end of the film; the others don't shift for it.
    expect(between(9, 0, 1e6)).toEqual(["a4", "a13", "b2", "b11", "b19"]);
  });

  it("are none without sheets, or before their size is known", () => {
    expect(findSpriteFrameRange([], { duration: 40, scale: 8, height: 45 }, 0, 100)).toEqual([]);
    const [sheet] = sheets;
    const unknown = [{ ...sheet, unitWidth: 0, unitHeight: 0 }];
    expect(findSpriteFrameRange(unknown, { duration: 40, scale: 8, height: 45 }, 0, 9)).toEqual([]);
  });
});
