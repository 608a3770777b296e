import { expect, test } from "vitest";
import { FrameIndex } from "./frame-index.ts";

const frames = new FrameIndex(Float64Array.of(0.04, 0.08, 0.12, 0.16));

test.each([
  [0, 0],
  [0.04, 0],
  [0.0785, 0],
  [0.0795, 1],
  [0.13, 2],
  [9, 3],
])("at %s s picture %s is shown", (sec, index) => {
  expect(frames.timeToIndex(sec)).toBe(index);
});

test("pictures have neighbours, but for the first and the last", () => {
  expect([frames.getNextFramePTSByTime(0.1), frames.getPrevFramePTSByTime(0.1)]).toEqual([
    0.12, 0.04,
  ]);
  expect([frames.getNextFramePTSByTime(1), frames.getPrevFramePTSByTime(0)]).toEqual([-1, -1]);
});

test("a list that begins empty grows", () => {
  const growing = new FrameIndex([]);
  expect(growing.timeToIndex(3)).toBe(-1);
  growing.update([0, 1].map((index) => ({ index, pts: index, dts: index, duration: 1 })));
  growing.update([{ index: 2, pts: 2, dts: 2, duration: 1 }]);
  expect([growing.totalVideoFrames, growing.timeToIndex(1.5)]).toEqual([3, 1]);
});
