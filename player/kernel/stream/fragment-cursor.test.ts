import { expect, test } from "vitest";
import { Fragment } from "../source/fragment.ts";
import { PlaylistLevel } from "../source/level.ts";
import { FragmentCursor } from "./fragment-cursor.ts";

function list(level: PlaylistLevel, first: number, last: number): PlaylistLevel {
  const numbers = Array.from({ length: last - first + 1 }, (_, i) => first + i);
  const fragments = numbers.map((sn) => Object.assign(new Fragment(), { sn, duration: 2 }));
  return Object.assign(level, { startSN: first, endSN: last, fragments });
}

test.each([
  ["has moved on", 102, 107, 104],
  ["comes from a cache that is behind", 98, 103, 104],
  ["has moved on by more than its length", 120, 125, 120],
  ["is counted anew", 0, 1, 0],
])("the next fragment after a live list that %s", (_, first, last, next) => {
  const cursor = new FragmentCursor();
  const level = new PlaylistLevel("live.m3u8");
  cursor.follow(list(level, 100, 105));
  cursor.position = 4;
  cursor.follow(list(level, first, last));
  expect(level.startSN + cursor.position).toBe(next);
});

test("another level of a complete film goes on at the same place, whatever its numbers", () => {
  const cursor = new FragmentCursor();
  const levelFrom = (first: number) =>
    Object.assign(list(new PlaylistLevel("film.m3u8"), first, first + 9), { live: false });
  cursor.follow(levelFrom(1));
  cursor.position = 4;
  cursor.follow(levelFrom(0));
  expect(cursor.position).toBe(4);
});

test.each([
  ["begins with the wanted fragment", 104, 0, 108],
  ["no longer lists the wanted fragment", 106, 0, 112],
  ["is behind", 97, 0, 94],
  ["has other numbers, but dates", 7, 102, 104],
  ["has other numbers, and dates from later on", 7, 106, 112],
])("a live list that takes over and %s keeps the time", (_, first, dated, begin) => {
  const cursor = new FragmentCursor();
  const live = (from: number, firstDated: number) => {
    const level = list(new PlaylistLevel("live.m3u8"), from, from + 5);
    for (const [i, fragment] of level.fragments.entries())
      Object.assign(fragment, {
        start: 2 * i,
        programDateTime: firstDated > 0 ? 2000 * (firstDated + i) : null,
      });
    return Object.assign(level, { averagetargetduration: 2 });
  };
  const before = live(100, dated && 100);
  for (const fragment of before.fragments) fragment.start += 100;
  cursor.follow(before);
  cursor.position = 4;
  cursor.leave(before);
  const after = live(first, dated);
  cursor.follow(after);
  expect(after.fragments[0]?.start).toBe(begin);
});

test("whoever goes back to a live list that was kept stays where it was entered", () => {
  const cursor = new FragmentCursor();
  const kept = list(new PlaylistLevel("small.m3u8"), 90, 99);
  for (const [i, fragment] of kept.fragments.entries()) fragment.start = 2 * i;
  const left = list(new PlaylistLevel("large.m3u8"), 96, 101);
  cursor.follow(left);
  cursor.leave(left);
  cursor.seek(kept, 7);
  cursor.follow(kept);
  expect(cursor.position).toBe(3);
});

test("a kept list that lacks what was on air in between goes on behind that", () => {
  const cursor = new FragmentCursor();
  const left = list(new PlaylistLevel("large.m3u8"), 104, 109);
  cursor.follow(left);
  cursor.position = 4;
  cursor.leave(left);
  const kept = list(new PlaylistLevel("small.m3u8"), 90, 99);
  kept.fragments.push(...list(new PlaylistLevel("small.m3u8"), 106, 111).fragments);
  cursor.follow(kept);
  expect(kept.fragments.map(({ sn }) => sn)).toEqual([106, 107, 108, 109, 110, 111]);
  expect(kept.fragments[cursor.position]?.sn).toBe(108);
});
