import { expect, test } from "vitest";
import { buildScene } from "#platform/render-engine/drawing";
import { soundClipsOf } from "./sound-clips.ts";
import { SAMPLE_RATE } from "./sound-reader.ts";

test.each([
  { asked: [0, 3], heard: [0.005, 3] },
  { asked: [5, 0], heard: [4, 0.005] },
  { asked: [3, 3], heard: [2, 2] },
])("fades of $asked seconds take $heard of a clip of 4, as in the preview", ({ asked, heard }) => {
  const range = { startTime: 0, endTime: 4 };
  const base = { id: 1, clipRange: range, displayRange: range };
  const [fadeInDuration, fadeOutDuration] = asked;
  const sound = { path: "a", base: { base, volume: 1, fadeInDuration, fadeOutDuration } };
  const draft = { audioAssets: [sound] };
  const files = new Map([["a", { path: "a.m4a", duration: 4, channels: 2 }]]);
  const [clip] = soundClipsOf(draft, buildScene(draft), files);
  expect([clip?.fadeIn, clip?.fadeOut]).toEqual(heard.map((seconds) => seconds * SAMPLE_RATE));
});

test("a sound that is only split goes on, from the volume before to the next", () => {
  const clip = (id: number, startTime: number, volume: number) => {
    const range = { startTime, endTime: startTime + 1 };
    return { path: "a", base: { base: { id, clipRange: range, displayRange: range }, volume } };
  };
  const draft = { audioAssets: [clip(1, 0, 1), clip(2, 1, 1), clip(3, 2, 0.3)] };
  const files = new Map([["a", { path: "a.m4a", duration: 4, channels: 2 }]]);
  const clips = soundClipsOf(draft, buildScene(draft), files);
  expect(clips.map((one) => [one.volumeBefore, one.volume, one.fadeOut > 0])).toEqual([
    [0, 1, false],
    [1, 1, false],
    [1, 0.3, true],
  ]);
});
