import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { DefaultLogger } from "#logging";
import { EngineEmitter } from "#player/base";
import type { KernelEvents } from "../bus/kernel-events.ts";
import { Level } from "../source/level.ts";
import { LevelContext } from "../source/level-context.ts";
import type { AbrConfig } from "./abr-config.ts";
import { writeAbrHistory } from "./history.ts";
import { MultipartAbr } from "./multipart-abr.ts";

beforeEach(() => {
  vi.useFakeTimers({ toFake: ["Date"] });
});
afterEach(() => {
  vi.useRealTimers();
});

function createAbr(bitrates: number[], config: Partial<AbrConfig> = {}): MultipartAbr {
  const lctx = new LevelContext(DefaultLogger, true);
  lctx.levels = bitrates.map((bitrate, index) =>
    Object.assign(new Level(`https://a.example/${index}.m3u8`), { bitrate, index }),
  );
  const context = {
    evt: new EngineEmitter<KernelEvents>(),
    lctx,
    logger: DefaultLogger,
    playbackRate: 1,
  };
  const algorithm = new MultipartAbr(context, config);
  algorithm.onManifestUpdated();
  return algorithm;
}

/** Nothing that was measured before counts any more. */
function forgetHistory(): void {
  vi.setSystemTime(Date.now() + 4 * 24 * 60 * 60 * 1000);
}

test.each([
  ["the usual bitrate", [800, 1500, 3000], undefined, {}, 2],
  [
    "the lower of two that are equally near",
    [1000, 2000, 3000],
    undefined,
    { initBitrate: 2500 },
    1,
  ],
  ["what a slow network carries", [800, 1500, 3000], undefined, { blindBitrate: 1600 }, 1],
  ["a measured speed", [800, 1500, 3000], { speed: 4500, bitrate: 3000 }, {}, 1],
  ["a bitrate that worked", [800, 1500, 3000], { speed: 0, bitrate: 2000 }, {}, 1],
  [
    "no more than the usual",
    [800, 1500, 3000],
    { speed: 90_000, bitrate: 1 },
    { initBitrate: 900 },
    0,
  ],
])("playback starts by %s", (_, bitrates, entry, config, start) => {
  forgetHistory();
  if (entry) writeAbrHistory("vodMse", { index: 0, ...entry });
  const algorithm = createAbr(bitrates, config);
  expect(algorithm.startingLevelIdx()).toBe(start);
});

/** One fragment of a playlist that came at this speed in kbit/s. */
const pointOf = (speed: number, bufferedSec: number) => ({
  byteLength: (speed * 1024) / 8,
  spendTime: 1000,
  buffered: bufferedSec * 1000,
});

test.each([
  [0, 5000, 5, 2],
  [0, 5000, 2, 0],
  [2, 1000, 10, 0],
  [2, 1000, 30, 2],
  [1, 0, 0, 0],
])("from level %i, %i kbit/s with %i s buffered lead to level %i", (from, speed, sec, next) => {
  const algorithm = createAbr([800, 1500, 3000]);
  algorithm.onLevelLoad(from);
  algorithm.onKeyPoint(pointOf(speed, sec));
  expect(algorithm.nextLevel).toBe(next);
});

test("after a seek the level only follows speeds that are clear", () => {
  const algorithm = createAbr([800, 1500, 3000]);
  algorithm.onLevelLoad(1);
  algorithm.onSeek({ isInBuffer: false, buffered: 0 });
  const nextAfter = (speed: number) => {
    algorithm.onKeyPoint(pointOf(speed, 2));
    return algorithm.nextLevel;
  };
  expect([2000, 5000, 1400].map(nextAfter)).toEqual([1, 2, 0]);
});

/** What fragments that come one after the other at these speeds, in kbit/s, lead to. */
test.each([
  ["rises at once on a fast line", [9000, 9000, 9000], "0222"],
  ["forgives the first fragment that it was slow", [500, 9000, 9000], "0022"],
  ["falls with the first slow fragment", [9000, 9000, 1000], "0220"],
  ["rises when a line is back for good", [9000, 9000, 500, 9000, 9000, 9000, 9000], "02200022"],
  ["doesn't follow each change", [9000, 900, 9000, 900, 9000, 900, 9000, 900, 9000], "0200000000"],
])("a playlist with little buffered %s", (_, speeds, levels) => {
  const algorithm = createAbr([800, 1500, 3000]);
  const chosen = speeds.map((speed) => {
    algorithm.onKeyPoint(pointOf(speed, 6));
    algorithm.onLevelLoad(algorithm.nextLevel);
    return algorithm.nextLevel;
  });
  expect([0, ...chosen].join("")).toBe(levels);
});
