/*
 * Builds small drafts, turns each into a scene with buildScene and checks the clips that
 * soundClipsOf makes of both. The cases cover how long fades get, when two clips count as one
 * sound that goes on, and how the work grows with the number of cuts. The file table is written by
 * hand under the key "a", so no sound is decoded.
 */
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
  // With [0, 3] only one fade is asked for, so it may use the whole clip, and the other side gets
  // the 0.005 s of a cut. With [3, 3] both are asked for and each is held to half of 4 s, which is
  // 2.
  const [fadeInDuration, fadeOutDuration] = asked;
  const sound = { path: "a", base: { base, volume: 1, fadeInDuration, fadeOutDuration } };
  const draft = { audioAssets: [sound] };
  const files = new Map([
    ["a", { path: "a.m4a", start: 0, firstPicture: 0, duration: 4, channels: 2 }],
  ]);
  const [clip] = soundClipsOf(draft, buildScene(draft), files);
  expect([clip?.fadeIn, clip?.fadeOut]).toEqual(heard.map((seconds) => seconds * SAMPLE_RATE));
});

test("a sound that is only split goes on, from the volume before to the next", () => {
  const clip = (id: number, startTime: number, volume: number) => {
    const range = { startTime, endTime: startTime + 1 };
    return { path: "a", base: { base: { id, clipRange: range, displayRange: range }, volume } };
  };
  // Clip 2 starts at second 1 of film and source, just where clip 1 ends, so clip 1 needs no fade
  // out. Clip 3 comes from volume 1 down to 0.3, and nothing follows it, so it fades out.
  const draft = { audioAssets: [clip(1, 0, 1), clip(2, 1, 1), clip(3, 2, 0.3)] };
  const files = new Map([
    ["a", { path: "a.m4a", start: 0, firstPicture: 0, duration: 4, channels: 2 }],
  ]);
  const clips = soundClipsOf(draft, buildScene(draft), files);
  expect(clips.map((one) => [one.volumeBefore, one.volume, one.fadeOut > 0])).toEqual([
    [0, 1, false],
    [1, 1, false],
    [1, 0.3, true],
  ]);
});

test("the sounds of a film with thousands of cuts are found at once", () => {
  const cuts = 10_000;
  const audioAssets = Array.from({ length: cuts }, (_, index) => {
    // Every second one plays its source on.
    const from = index + (index % 2 ? 0 : 0.5);
    // Clip 0 plays source 0.5 to 1 and clip 1 plays 1 to 1.5, so they join. Clip 2 jumps to 2.5.
    const clipRange = { startTime: from, endTime: from + 0.5 };
    const displayRange = { startTime: index / 2, endTime: (index + 1) / 2 };
    return { path: "a", base: { base: { id: index + 1, clipRange, displayRange }, volume: 1 } };
  });
  const draft = { audioAssets };
  const files = new Map([
    ["a", { path: "a.m4a", start: 0, firstPicture: 0, duration: cuts, channels: 2 }],
  ]);
  const scene = buildScene(draft);
  // Processor time, unlike time on the clock, leaves out waiting for other programs. It comes in
  // microseconds.
  const begin = process.cpuUsage();
  const clips = soundClipsOf(draft, scene, files);
  // It once took 40 s.
  expect(process.cpuUsage(begin).user / 1e6).toBeLessThan(2);
  // The odd clips take over a volume, and the even ones before them leave out their fade.
  expect(clips.filter(({ volumeBefore }) => volumeBefore > 0)).toHaveLength(cuts / 2);
  expect(clips.filter(({ fadeOut }) => fadeOut === 0)).toHaveLength(cuts / 2);
});
