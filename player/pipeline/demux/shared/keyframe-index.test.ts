import { expect, test } from "vitest";
import { createVideoTrack } from "../../records/tracks.ts";
import { buildVideoFrameList, KeyframeIndex } from "./keyframe-index.ts";

test("a time is loaded from the key picture before it", () => {
  const keyframes = [0, 2, 4].map((time) => ({ time, position: time * 100 }));
  const found = [-1, 0, 1.9, 2, 3, 4, 9].map(
    (time) => KeyframeIndex.getPosByTime(keyframes, time)?.time,
  );
  expect(found).toEqual([0, 0, 0, 2, 2, 4, 4]);
  expect(KeyframeIndex.getPosByTime([], 1)).toBeUndefined();
});

test("frames are numbered in presentation order", () => {
  const track = createVideoTrack(Number.POSITIVE_INFINITY);
  track.samples = [0, 80, 40].map((pts, i) => ({
    dts: i * 40,
    pts,
    cts: pts - i * 40,
    originDTS: 0,
    originPTS: 0,
    units: [],
    key: i === 0,
    size: 0,
  }));
  expect(buildVideoFrameList(track, 10)).toEqual([
    { index: 10, dts: 0, pts: 0, duration: 0 },
    { index: 11, dts: 0.08, pts: 0.04, duration: 0 },
    { index: 12, dts: 0.04, pts: 0.08, duration: 0 },
  ]);
});
