import { expect, test } from "vitest";
import { DefaultLogger } from "#logging";
import { hasBackup } from "../net/surroundings.ts";
import { Fragment } from "./fragment.ts";
import { Level, PlaylistLevel } from "./level.ts";
import { LevelContext } from "./level-context.ts";
import { LevelKey } from "./level-key.ts";

function levelsOf(...bitrates: number[]): Level[] {
  return bitrates.map((bitrate, index) =>
    Object.assign(new Level(`${index}.mp4`), { bitrate, index }),
  );
}

function playlistOf(first: number, last: number, fields: Partial<PlaylistLevel> = {}) {
  const level = new PlaylistLevel("live.m3u8");
  for (let sn = first; sn <= last; sn++)
    level.fragments.push(
      Object.assign(new Fragment(), { sn, start: (sn - first) * 2, duration: 2 }),
    );
  return Object.assign(level, { startSN: first, endSN: last }, fields);
}

test("automatic choice sees the allowed levels, cheapest first, and leads back to their places", () => {
  const context = new LevelContext(DefaultLogger, true);
  const levels = levelsOf(3000, 800, 1500);
  Object.assign(levels[0] ?? {}, { default: true });
  Object.assign(levels[2] ?? {}, { enableAdaptive: false });
  context.levels = levels;
  expect(context.abrLevels.map(({ index }) => index)).toEqual([1, 0]);
  expect(context).toMatchObject({ default: 0, abrDefault: 1, hasAbrDefault: true });
  expect([context.abrIndexToOrign(0), context.orignIndexToAbr(0)]).toEqual([1, 1]);

  context.availableList = [1, 2];
  expect(context.abrLevels.map(({ index }) => index)).toEqual([1]);
  expect(context).toMatchObject({ default: 0, hasAbrDefault: false });
});

test("indices in use are never negative, though -1 may be asked for", () => {
  const context = new LevelContext(DefaultLogger, true);
  expect(context.verifyLevelIdx(-1)).toBe(false);
  context.levels = levelsOf(800, 1500);
  context.currentIdx = 1;
  context.currentIdx = -1;
  expect(context.current?.currentUrl).toBe("1.mp4");
  expect([-2, -1, 1, 2].map((index) => context.verifyLevelIdx(index))).toEqual([
    false,
    true,
    true,
    false,
  ]);
});

test("a live playlist that is read again replaces its fragments, or adds the new ones", () => {
  const replaced = playlistOf(8, 10);
  replaced.mergeFrom(playlistOf(9, 13));
  expect(replaced.timeInfo).toMatchObject({ startSn: 9, endSn: 13, times: [0, 2, 4, 6, 8] });

  const kept = playlistOf(8, 10);
  kept.mergeFrom(playlistOf(9, 13), true);
  expect(kept.fragments.map(({ sn }) => sn)).toEqual([8, 9, 10, 11, 12, 13]);
  expect(kept).toMatchObject({ startSN: 8, endSN: 13, totalduration: 12 });
  kept.mergeFrom(playlistOf(11, 13, { live: false }), true);
  expect(kept.fragments).toHaveLength(6);
  expect(kept.live).toBe(false);
});

test("fragments of a partial reading go on where the last one ended", () => {
  const level = playlistOf(1, 2, { size: 100 });
  Object.assign(level.fragments.at(-1) ?? {}, { endPTS: 120, cc: 4 });
  const part = playlistOf(3, 4, { partOfData: true, size: 30 });
  Object.assign(part.fragments[1] ?? {}, { cc: 1 });
  level.mergeFrom(part, true);
  expect(level.fragments.slice(2)).toMatchObject([
    { start: 120, endPTS: 122, cc: 4 },
    { start: 122, endPTS: 124, cc: 5 },
  ]);
  expect(level.size).toBe(130);
  expect(level.getTimeInfoAfter(3).discontinuity).toEqual([{ sn: 4, start: 122 }]);
});

test("a key without a vector takes that of each fragment's number", () => {
  const key = Object.assign(new LevelKey("https://a.example/live/", "key"), { method: "AES-128" });
  const fragment = Object.assign(new Fragment(), { sn: 258, levelkey: key });
  expect(fragment.encrypted).toBe(true);
  expect(fragment.decryptdata).toMatchObject({ uri: "https://a.example/live/key" });
  expect([...(fragment.decryptdata?.iv ?? [])].slice(-3)).toEqual([0, 1, 2]);
  if (fragment.decryptdata) fragment.decryptdata.key = new Uint8Array(16);
  expect(fragment.encrypted).toBe(false);
  expect(key.key).toBe(null);
});

test.each<[string, status: number, served: boolean[], addresses: string]>([
  ["take turns while each brings something", 0, [true, true, true, true], "ababa"],
  ["do so again after a break that has hit them all", 0, [true, false, true, true], "ababa"],
  ["have some more turns when none does any more", 0, [true, ...Array(12).fill(false)], "abababa"],
  ["have one more turn when none ever has", 0, Array(12).fill(false), "aba"],
  ["have one more turn when they are in trouble", 503, [true, ...Array(12).fill(false)], "aba"],
  ["have one turn when they refuse", 403, [true, true], "ab"],
])("hosts that fail %s", (_, status, served, addresses) => {
  const level = Object.assign(new Level("a"), { url: ["a", "b"] });
  const knownHosts = new Set(served.includes(true) ? ["a.example"] : []);
  const turns = [level.currentUrl];
  for (const isServed of served) {
    if (isServed) level.noteMedia();
    if (!hasBackup(level)) break;
    level.leaveAddress(status, knownHosts);
    turns.push(level.currentUrl);
  }
  expect(turns.join("")).toBe(addresses);
});
