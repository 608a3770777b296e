import { afterEach, expect, test, vi } from "vitest";
import { PlayerContext } from "../owner/player-context.ts";
import { Fragment } from "../source/fragment.ts";
import { Level, PlaylistLevel } from "../source/level.ts";
import type { KernelOptions } from "./config.ts";
import { KernelInstanceId } from "./instance-id.ts";

const contexts: PlayerContext[] = [];

function createContext(options: KernelOptions = {}): PlayerContext {
  const context = new PlayerContext(options, document.createElement("video"));
  contexts.push(context);
  return context;
}

/** A live playlist with fragments of six seconds, as its first reading gives it. */
function createLiveContext(options: KernelOptions = {}): PlayerContext {
  const context = createContext({ src: "https://a.example/live.m3u8", isLive: true, ...options });
  const level = new PlaylistLevel("https://a.example/live.m3u8?sign=%7e");
  level.targetduration = 6;
  level.totalduration = 160.1;
  for (const sn of [40, 41])
    level.fragments.push(Object.assign(new Fragment(), { sn, start: (sn - 40) * 6, duration: 6 }));
  context.lctx.levels = [level];
  return context;
}

afterEach(() => {
  for (const context of contexts.splice(0)) context.destroy();
  vi.restoreAllMocks();
});

test("kernels are numbered up to 999, also over page loads", () => {
  localStorage.setItem("vesk-kernel-id", JSON.stringify({ value: 998, time: 0 }));
  expect([KernelInstanceId.next(), KernelInstanceId.next(), KernelInstanceId.next()]).toEqual([
    999, 0, 1,
  ]);
});

test("a start position is seconds, or milliseconds where they are negative", () => {
  expect(createContext({ startFrom: 2500 }).stat.startFromSec).toBe(2.5);
  expect(createContext({ startFrom: 2500, startFromSec: 0 }).stat.startFromSec).toBe(0);
});

test("the live delay follows the kind of stream", () => {
  expect(createLiveContext().getLiveDelay()).toBe(18_000);
  expect(createContext({ src: "https://a.example/a.flv" }).getLiveDelay()).toBe(5000);
  const shifted = createLiveContext({ liveShiftType: "vesk" });
  expect(shifted.getLiveDelay()).toBe(60_000);
  expect(shifted.liveLocalTime).toBeCloseTo(100);
  for (const [time, isShifted] of [
    [94.9, true],
    [95.1, false],
  ] as const) {
    shifted.updateLiveShiftStatuByTime(time);
    expect(shifted.stat.liveShiftActive).toBe(isShifted);
  }
});

test("playlists behind the live edge are asked for by time, then by fragment", () => {
  const context = createLiveContext({ liveShiftType: "vesk2" });
  const { stat } = context;
  Object.assign(stat, { liveStartTime: 1_700_000_000_000, liveShiftOffset: 30_000 });
  const ask = () => context.getVesk2LiveShiftUrl("https://a.example/a?sign=%7e");
  expect(ask()).toBe("https://a.example/a?sign=%7e&startTime=1700000030000");
  stat.liveShiftVesk2Params.paramName = "seqId";
  expect(ask()).toBe("https://a.example/a?sign=%7e&seqID=41");
});

test("what the demuxer finds tells the container only where it was unknown", () => {
  const known = createContext({ src: "https://a.example/a.flv" });
  known.demuxerType = "mp4";
  expect(known.stat).toMatchObject({ box: "flv", isLive: false });
  const unknown = createContext({ src: "https://a.example/a" });
  expect(unknown.stat).toMatchObject({ box: "unknown", isLive: undefined });
  unknown.demuxerType = "fmp4";
  expect(unknown.stat).toMatchObject({ box: "mp4", isLive: false });
});

test("a new source leaves nothing of the one before", () => {
  const context = createContext({ nativeFirst: true });
  context.setSrc("https://a.example/clip_1920x1080_30_10_422.yuv");
  expect(context.yuvParams).toMatchObject({
    width: 1920,
    fps: 30,
    bpp: 10,
    chromaWidth: 960,
    chromaHeight: 1080,
    dataSize: 8_294_400,
  });
  context.setSrc("https://a.example/clip_7x5.yuv");
  expect(context.yuvParams).toMatchObject({ chromaWidth: 4, chromaHeight: 3, dataSize: 59 });
  const { lctx, loadRec } = context;
  context.stat.keyframes.push({ time: 0, position: 0 });
  context.setSrc("https://a.example/a.mp4");
  expect(context.stat).toMatchObject({ box: "mp4", native: true, keyframes: [] });
  expect(context.yuvParams).toBeUndefined();
  expect(context.lctx).not.toBe(lctx);
  expect(context.loadRec).not.toBe(loadRec);
});

test("a pipeline worker is started for buffers only, and ends with the kernel", () => {
  expect(createContext({ src: "https://a.example/a.mp4", nativeFirst: true }).stat.muxWorker).toBe(
    undefined,
  );
  const context = createContext({ src: "https://a.example/a.mp4" });
  const worker = context.stat.muxWorker;
  const end = vi.spyOn(Worker.prototype, "terminate");
  context.destroy();
  expect(end.mock.contexts).toContain(worker);
});

test("automatic choice needs several levels, and no time shift", () => {
  const context = createContext({ src: "https://a.example/a.mp4" });
  expect(context.isAbrAvailable).toBe(false);
  context.lctx.levels = [new Level("a"), new Level("b")];
  expect(context).toMatchObject({ isAbrAvailable: true, isAbrAvailableDuringPlaying: false });
});
