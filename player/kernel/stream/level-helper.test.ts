import { expect, test } from "vitest";
import { DefaultLogger } from "#logging";
import { LiveShiftType } from "#player/base";
import { Fragment } from "../source/fragment.ts";
import { PlaylistLevel } from "../source/level.ts";
import { mergePlaylistUpdate, updateFragmentTiming } from "./level-helper.ts";

/** A live window of fragments of two seconds. */
function windowOf(first: number, last: number): PlaylistLevel {
  const level = new PlaylistLevel("live.m3u8");
  for (let sn = first; sn <= last; sn++)
    level.fragments.push(
      Object.assign(new Fragment(), { sn, start: (sn - first) * 2, duration: 2 }),
    );
  return Object.assign(level, { startSN: first, endSN: last, averagetargetduration: 2 });
}

test("times found in a fragment reach it behind a gap in a live stream that is kept", () => {
  const level = windowOf(1, 3);
  mergePlaylistUpdate(DefaultLogger, level, windowOf(10, 12), LiveShiftType.VESK);
  const fragment = level.fragments[4];
  if (!fragment) throw new Error("not kept");
  const found = { startPTS: 8.5, endPTS: 10.5, startDTS: 8.5, endDTS: 10.5 };
  updateFragmentTiming(DefaultLogger, level, fragment, found);
  expect(level.fragments.map(({ sn }) => sn)).toEqual([1, 2, 3, 10, 11, 12]);
  expect(level.fragments.map(({ start }) => start)).toEqual([0.5, 2.5, 4.5, 6.5, 8.5, 10.5]);
});

test.each([
  ["is closed", false, 6],
  ["stays where sound comes apart", true, 18],
])("the gap before a live list that has moved on by more than its length %s", (_, keeps, start) => {
  const level = windowOf(1, 3);
  mergePlaylistUpdate(DefaultLogger, level, windowOf(10, 12), LiveShiftType.NONE, keeps);
  expect(level.fragments[0]?.start).toBe(start);
});

test("an older reading of a live list keeps the viewer's time", () => {
  const level = windowOf(10, 12);
  for (const fragment of level.fragments) fragment.start += 100;
  mergePlaylistUpdate(DefaultLogger, level, windowOf(9, 11));
  expect(level.fragments.map(({ start }) => start)).toEqual([98, 100, 102]);
  expect(level.totalduration).toBe(104);
});
