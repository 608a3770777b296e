/*
 * Checks the end times, order, dropped places and eviction of the picture cache. `createCache`
 * fills one through `push`, and `entriesOf` reads it back by walking, which also moves the current
 * entry.
 */
import { expect, test } from "vitest";
import { DefaultLogger } from "#logging";
import { createQuadrants } from "#player/testing/yuv-quadrants";
import { PushStatus, YuvCache } from "./yuv-cache.ts";

function createCache(...times: number[]): YuvCache {
  const cache = new YuvCache(DefaultLogger);
  for (const time of times) cache.push(createQuadrants(4, 4, 8, time));
  return cache;
}

/** From the first entry on, as "time-end", with a mark at those that were dropped. */
function entriesOf(cache: YuvCache): string[] {
  const entries: string[] = [];
  // The cache ignores a place past its end, so the walk stops with the last entry current.
  for (let entry = cache.getFrameByIndex(0); entry; entry = cache.next())
    entries.push(`${entry.pts}-${Math.round(entry.endPTS)}${entry.yuv ? "" : " dropped"}`);
  return entries;
}

test("each picture lasts until the next one, whatever the order in which they come", () => {
  // A lone picture lasts 1000 / 24 ms, rounded to 42.
  expect(entriesOf(createCache(0))).toEqual(["0-42"]);
  const cache = createCache(0, 80);
  expect(cache.push(createQuadrants(4, 4, 8, 40))).toBe(PushStatus.REORDER);
  // The last end is 80 plus the average distance, (80 - 0) / 2.
  expect(entriesOf(cache)).toEqual(["0-40", "40-80", "80-120"]);
  expect([-1, 0, 39, 40, 120, 121].map((time) => cache.ptsToIndex(time))).toEqual([
    -1, 0, 0, 1, 2, -1,
  ]);
});

test("dropped pictures keep their places, also right after a reset", () => {
  const cache = createCache(20, 60);
  cache.decDropFrameInfo({ frames: [{ pts: 100 }, { pts: 140 }] });
  expect(entriesOf(cache)).toEqual(["20-60", "60-100", "100-140 dropped", "140-180 dropped"]);
  expect([cache.hasDropedAfterIdx(1), cache.hasDropedAfterIdx(4)]).toEqual([true, false]);
  cache.reset();
  cache.decDropFrameInfo({ frames: [{ pts: 100 }] });
  // After a reset the position is -1, so the single entry counts as remaining.
  expect(cache.remaining).toBe(1);
});

test("above its limit only what was shown goes", () => {
  const cache = new YuvCache(DefaultLogger);
  const picture = createQuadrants(4, 4);
  // The copies share this plane, but each push counts its 20 MiB against the limit of 50 MiB.
  picture.y.bytes = new Uint8Array(20 * 1024 * 1024);
  const push = (pts: number) => cache.push({ ...picture, format: { ...picture.format, pts } });
  for (const pts of [0, 40, 80, 120]) push(pts);
  // Over the limit already, yet nothing goes while no entry is current.
  expect(cache.remaining).toBe(4);
  cache.getFrameByIndex(2);
  push(160);
  // Places 0 and 1 went; 80 is current and stays, though the limit is still exceeded.
  expect([cache.index, cache.current?.pts, cache.remaining]).toEqual([0, 80, 2]);
});
