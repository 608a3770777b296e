/*
 * Checks the small rules behind the control bar on plain values, without a player or a page. Fake
 * timers surround each test, so the one on hiding can step through its seconds exactly. The rest
 * call one function with edge values and compare what comes back.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { fontSizeFor } from "./bar/font-size.ts";
import { fractionAlong } from "./base/pointer-fraction.ts";
import { chooseHidden } from "./parts/fit-width.ts";
import { listLevels } from "./state/controls-context.ts";
import { PanelVisibility } from "./state/panel-visibility.ts";
import { percentagesOf } from "./state/progress-context.ts";
import { clockText } from "./timeline/clock-text.ts";

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

test("the bar hides three seconds after the last move, once nothing keeps it", () => {
  let mayHide = false;
  const show = vi.fn();
  const visibility = new PanelVisibility(() => mayHide, show);
  // The timer set by the constructor fires here, may not hide, and starts another three seconds.
  vi.advanceTimersByTime(3000);
  visibility.hide();
  expect(show).not.toHaveBeenCalled();

  mayHide = true;
  // Two seconds into that second round, `restart` drops the last one and counts three anew.
  vi.advanceTimersByTime(2000);
  visibility.restart();
  vi.advanceTimersByTime(2999);
  // One millisecond is left on the timer, so this does nothing.
  visibility.hideWhenIdle();
  expect(show).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1);
  expect(show.mock.calls).toEqual([[false]]);

  // `reveal` stops the timer without setting another, so `hideWhenIdle` finds none and hides at
  // once.
  visibility.reveal();
  visibility.hideWhenIdle();
  expect(show.mock.calls).toEqual([[false], [true], [false]]);
});

// Parts go from the first on until the rest fits. Without the first, 100 - 15 = 85 is left, which
// fits in 85 but not in 84; there the second goes too.
test.each([
  { space: 100, demand: 100, hidden: [false, false, false] },
  { space: 99, demand: 100, hidden: [true, false, false] },
  // 11 counts as 15, and 21 as 25.
  { space: 85, demand: 100, hidden: [true, false, false] },
  { space: 84, demand: 100, hidden: [true, true, false] },
  { space: 0, demand: 100, hidden: [true, true, true] },
])("a row of $demand in $space hides $hidden", ({ space, demand, hidden }) => {
  expect(chooseHidden(space, demand, [11, 21, 30])).toEqual(hidden);
});

test("a pointer is found on a track that is turned with the player", () => {
  const box = {
    left: 10,
    top: 20,
    width: 100,
    height: 50,
  };
  const pointer = { clientX: 35, clientY: 30 };
  // The pointer is 25 of 100 across and 10 of 50 down. Turned by 90 degrees the track runs down
  // the box, hence 0.2; by 180 and 270 it is measured from the other end, hence 0.75 and 0.8.
  const found = [0, 90, 180, 270, 360].map((degrees) => fractionAlong(pointer, box, degrees));
  expect(found).toEqual([0.25, 0.2, 0.75, 0.8, 0.25]);
  // Beyond the end the fraction stops at 1.
  expect(fractionAlong({ clientX: 500, clientY: 0 }, box, 0)).toBe(1);
});

test("qualities are listed from the best, under the best name there is", () => {
  const level = { qualityLabel: "", qualityType: "", bitrate: 1, maxBitrate: 1 };
  const levels = [
    level,
    { ...level, width: 1920, height: 1080 },
    { ...level, qualityType: "HIGH", width: 1, height: 1 },
    { ...level, qualityType: "HIGH", qualityLabel: "Best" },
  ];
  const names = (auto: boolean, count = 4) => {
    const listed = listLevels({ levels: levels.slice(0, count), currentLevel: 0, auto }, "Auto");
    return [listed.currentLevel, ...listed.levels.map(({ val, label }) => `${val} ${label}`)];
  };
  expect(names(false)).toEqual([0, "3 Best", "2 HIGH", "1 1080P", "0 0"]);
  expect(names(true)).toEqual([-1, "-1 Auto", "3 Best", "2 HIGH", "1 1080P", "0 0"]);
  // A single quality gets no automatic entry, whatever `auto` says.
  expect(names(true, 1)).toEqual([0, "0 0"]);
});

test("times and sizes", () => {
  expect([0, 65.9, 3600, Number.NaN].map((time) => clockText(time))).toEqual([
    "0:00",
    "1:05",
    "60:00",
    "0:00",
  ]);
  expect(clockText(3665, true)).toBe("1:01:05");
  const widths = [1280, 1279, 640, 639, 200, 199];
  expect(widths.map(fontSizeFor)).toEqual(["24px", "18px", "18px", "12px", "12px", "11px"]);
  // A film without end is measured against the end of its buffer: 5 of 20 is 25 percent.
  const live = { currentTime: 5, duration: Number.POSITIVE_INFINITY, buffered: { st: 0, ed: 20 } };
  expect(percentagesOf(live)).toEqual({ currentTimePercent: 25, bufferedPercent: 100 });
  const unknown = { currentTime: 0, duration: Number.NaN, buffered: { st: 0, ed: 0 } };
  expect(percentagesOf(unknown)).toEqual({ currentTimePercent: 0, bufferedPercent: 0 });
});
