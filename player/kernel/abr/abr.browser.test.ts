import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { createTestPlayer } from "#player/testing/kernel-player";
import { secondAt } from "#player/testing/worker-player";
import { mediaAddress, withFaults } from "#testing/browser";
import { PlayerContext } from "../owner/player-context.ts";
import { Level } from "../source/level.ts";
import { FlvLiveAbr } from "./flv-live-abr.ts";
import { MultipartAbrController } from "./multipart-abr-controller.ts";
import { SingleAbr } from "./single-abr.ts";

test("a playlist follows the network down at once, and up when it has proved itself", async () => {
  localStorage.removeItem("vesk-abr");
  let levels = "";
  const stream = (url: string) => {
    const [, level, index] = /hls-(small|720p)\/index(\d+)\.ts/.exec(url) ?? [];
    if (!level) return url;
    levels += level === "small" ? "-" : "+";
    return index === "1" ? withFaults(url, { delay: 4000 }) : url;
  };
  const { kernel, heard } = createTestPlayer({
    preprocessUrl: { stream },
    adaptiveConfig: { multipart: { initBitrate: 3000 } },
  });
  const representation = ["small", "720p"].map((name, index) => ({
    url: mediaAddress(`hls-${name}/index.m3u8`),
    bandwidth: 1_000_000 + 2_000_000 * index,
  }));
  kernel.load({ adaptationSet: { representation } });
  await expect.poll(() => levels, { timeout: 15_000 }).toMatch(/^\++--+\+/);
  expect(kernel.autoLevelEnabled).toBe(true);
  expect(heard("levelSwitching").slice(0, 2)).toMatchObject([
    { level: 0, prevLevel: 1, auto: true, smooth: true },
    { level: 1, prevLevel: 0, auto: true, smooth: true },
  ]);
});

test("a playlist gives a fragment up that comes too late, for the same one of a lower level", async () => {
  localStorage.removeItem("vesk-abr");
  const asked: string[] = [];
  const stream = (url: string) => {
    const name = new URL(url).pathname.split("/").at(-1) ?? "";
    if (/^(?:large|small)\d/.test(name)) asked.push(name);
    return /large[1-4]/.test(name) ? withFaults(url, { stall: 5000 }) : url;
  };
  const { kernel, video, heard } = createTestPlayer({ preprocessUrl: { stream } });
  const representation = ["small", "large"].map((name, index) => ({
    url: mediaAddress(`hls-levels/${name}.m3u8`),
    bandwidth: 20_000 + 80_000 * index,
  }));
  kernel.load({ adaptationSet: { representation } });
  await video.play();
  await expect.poll(() => video.currentTime).toBeGreaterThan(3);
  expect(asked.slice(0, 3)).toEqual(["large0.ts", "large1.ts", "small1.ts"]);
  expect(await secondAt(video, 3.5)).toBe(3);
  expect(heard("error")).toEqual([]);
});

test("a playlist's sound and subtitles don't count as measures of the network", async () => {
  const { kernel, video, heard } = createTestPlayer();
  kernel.load(mediaAddress("hls-levels/index.m3u8"));
  await expect.poll(() => video.readyState).toBeGreaterThan(2);
  kernel.subtitleTrack = 0;
  await expect.poll(() => video.buffered.length && video.buffered.end(0)).toBeGreaterThan(9.5);
  await expect.poll(() => video.textTracks[0]?.cues?.length).toBeGreaterThan(1);
  const measures = heard("report").filter((report) => /"abrInfo"/.test(JSON.stringify(report)));
  expect(measures).toHaveLength(5);
});

beforeEach(({ task }) => {
  if (task.name.startsWith("a playlist")) return;
  vi.useFakeTimers({ toFake: ["performance", "Date", "setInterval", "clearInterval"] });
  onTestFinished(() => {
    vi.useRealTimers();
  });
});

function contextWith(bitrates: number[], src = "a.m3u8"): PlayerContext {
  const context = new PlayerContext({ src, isLive: true }, document.createElement("video"));
  onTestFinished(() => context.destroy());
  context.lctx.levels = bitrates.map((bitrate, index) =>
    Object.assign(new Level(`https://a.example/${index}.flv`), { bitrate, index }),
  );
  return context;
}

test.each([
  ["low", undefined, 0],
  ["low, whatever else the caller sets", { speedPredictRatio: 2 }, 0],
  ["at the bitrate that the caller names", { initBitrate: 1400 }, 1],
])("without a history, playlists start %s", (_, multipart, start) => {
  vi.setSystemTime(Date.now() + 4 * 24 * 60 * 60 * 1000);
  const context = contextWith([400, 1500, 3000]);
  context.config.adaptiveConfig = { multipart };
  expect(new MultipartAbrController(context).init()).toBe(start);
});

test("a live stream falls when its buffer does, and rises after a test of the next level", () => {
  const context = contextWith([800, 1500, 3000], "a.flv");
  const buffered = vi.spyOn(context, "bufferedSec", "get").mockReturnValue(4);
  const algorithm = new FlvLiveAbr(context, { isSpeedFullyUsed: true });
  onTestFinished(() => algorithm.destroy());
  algorithm.onManifestUpdated();
  algorithm.onLevelLoad(1);
  vi.advanceTimersByTime(500);
  const nextWith = (sec: number) => {
    algorithm.onKeyPoint({ byteLength: 100_000, spendTime: 1, buffered: sec });
    return algorithm.nextLevel;
  };
  expect(nextWith(2)).toBe(0);
  algorithm.onLevelLoad(0);
  buffered.mockReturnValue(2);
  expect(nextWith(2)).toBe(0);
  // It holds its buffer for long enough.
  vi.advanceTimersByTime(9000);
  expect(nextWith(2)).toBe(1);
});

test("at key frames a stream changes to the wanted level, once it runs", () => {
  const context = contextWith([800, 1500, 3000], "a.flv");
  const abr = new SingleAbr(context);
  onTestFinished(() => abr.destroy());
  abr.init();
  abr.onLevelLoad(0);
  vi.spyOn(context.video, "buffered", "get").mockReturnValue({
    length: 1,
    start: () => 0,
    end: () => 2,
  });
  abr.nextLevel = 7;
  expect([abr.nextLevel, context.lctx.abr]).toEqual([2, false]);
  expect(abr.onKeyFrame(1000)).toBeUndefined();
  expect(abr.onKeyFrame(2000)).toEqual({
    url: "https://a.example/2.flv?glenor_spts=2000",
    level: 2,
    auto: false,
    prevLevel: 0,
  });
  expect(abr.onKeyFrame(3000)).toBeUndefined();
});
