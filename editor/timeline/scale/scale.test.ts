import { describe, expect, it, test } from "vitest";
import { computeLevels, keepLevel } from "./levels.ts";
import { rulerTicks } from "./ruler-ticks.ts";
import { followPlayhead, leftAfterWheel, leftAfterZoom, thumbOf } from "./scroll.ts";
import { chooseTickStep } from "./tick-steps.ts";

test.each([
  [1, 0.04],
  [3, 0.2],
  [7, 0.5],
  [25, 2],
  [75, 5],
  [2000, 180],
  [60_000, 5400],
])("%d seconds on the screen have a label every %d", (seconds, step) => {
  expect(chooseTickStep(seconds)).toBe(step);
});

describe("the zoom levels", () => {
  it("lead from the whole project to one second", () => {
    const levels = computeLevels(60, 1012);
    expect(levels.map(({ unitLength }) => unitLength)).toEqual([
      13.4933, 26.6316, 56.2222, 112.4444, 253, 506, 1012,
    ]);
    expect(levels.map(({ unitTime }) => unitTime)).toEqual([
      0.5, 0.2, 0.1, 0.05, 0.02, 0.02, 0.004,
    ]);
    expect(levels.map(({ unitNum }) => unitNum)).toEqual([10, 10, 10, 10, 5, 10, 5]);
    expect(levels.map(({ isOneScreen }) => isOneScreen).indexOf(false)).toBe(1);

    expect(computeLevels(10_800, 1012)).toHaveLength(10);
    expect(computeLevels(10_800, 1012).at(-1)?.unitLength).toBe(1012);
    // Too short to be zoomed, it is shown as a longer one would be.
    expect(computeLevels(0.5, 1012)).toMatchObject([{ unitTime: 1 }]);
  });

  it("keep the scale that the user has chosen when the project's length changes", () => {
    const chosen = computeLevels(60, 1012)[3];
    const { levels, index } = keepLevel(computeLevels(50, 1012), chosen);
    expect(levels[index]).toMatchObject({ unitLength: 112.4444, isOneScreen: false });
    const scales = levels.map(({ unitLength }) => unitLength);
    expect(scales).toEqual(scales.toSorted((a, b) => a - b));

    const same = computeLevels(60, 1012);
    expect(keepLevel(same, chosen)).toEqual({ levels: same, index: 3 });
    expect(keepLevel(same, { ...chosen, unitLength: 5000 })).toMatchObject({ index: 7 });
  });
});

describe("the ruler", () => {
  const [whole, , , , frames, , second] = computeLevels(60, 1012);
  const ticks = (level: typeof whole, contentLeft = 0) =>
    rulerTicks({ level, contentLeft, contentWidth: level.unitLength * 60 + 200, width: 300 });

  it("begins at the gutter and has a label at every tenth tick", () => {
    expect(ticks(whole)[0]).toEqual({ x: 28, length: 16, label: "00:00" });
    expect(ticks(whole)[5].length).toBe(4);
    expect(ticks(whole)[10]).toMatchObject({ x: expect.closeTo(95.47), label: "00:05" });
  });

  it("draws only what is in view, and no tick between frames", () => {
    const shown = ticks(frames, 10_000);
    expect(shown.every(({ x }) => x >= 0 && x <= 300)).toBe(true);
    expect(shown[1].x - shown[0].x).toBeCloseTo(253 * 0.04);
    expect(ticks(second).map(({ label }) => label)).toEqual([
      "00:00",
      "00:00.04",
      "00:00.08",
      "00:00.12",
      "00:00.16",
      "00:00.20",
      "00:00.24",
    ]);
  });
});

describe("the view", () => {
  const view = { left: 100, width: 1000 };

  it("follows the playhead when it leaves the first 80 percent", () => {
    expect(followPlayhead(view, 8, 100)).toBe(100);
    expect(followPlayhead(view, 9, 100)).toBe(128);
    expect(followPlayhead(view, 0, 100)).toBe(0);
  });

  it("is zoomed about the playhead, or about its middle when that is out of view", () => {
    const zoom = { from: 100, to: 200, time: 5, duration: 60 };
    const placeOf = (time: number, scale: number, left: number) => time * scale - left;
    expect(placeOf(5, 200, leftAfterZoom(view, zoom))).toBe(placeOf(5, 100, view.left));
    const far = leftAfterZoom(view, { ...zoom, time: 50 });
    expect(placeOf(5.72, 200, far)).toBeCloseTo(placeOf(5.72, 100, view.left));
    expect(leftAfterZoom(view, { ...zoom, to: 15 })).toBe(0);
  });

  it("follows the wheel as the scrollbar's thumb does, but never leaps", () => {
    expect(leftAfterWheel(view, 2000, 10)).toBe(120);
    expect(leftAfterWheel(view, 2000, 1e4)).toBe(1000);
    expect(leftAfterWheel(view, 2000, -1e4)).toBe(0);
    expect(leftAfterWheel(view, 1e7, 10)).toBe(180);
    expect(leftAfterWheel({ left: 0, width: 1000 }, 1000, 10)).toBe(0);
    expect(thumbOf({ left: 1e7 - 1000, width: 1000 }, 1e7)).toEqual({ left: 988, width: 12 });
  });
});
