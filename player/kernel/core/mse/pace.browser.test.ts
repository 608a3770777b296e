import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import type { KernelOptions } from "../../context/config.ts";
import { PlayerContext } from "../../owner/player-context.ts";
import { Level } from "../../source/level.ts";
import { AutoLazyLoad } from "./auto-lazy-load.ts";
import { PlaybackRateManager } from "./playback-rate-manager.ts";

beforeEach(() => {
  vi.useFakeTimers({ toFake: ["performance"] });
  onTestFinished(() => {
    vi.useRealTimers();
  });
});

function createContext(options: KernelOptions): PlayerContext {
  const context = new PlayerContext(options, document.createElement("video"));
  onTestFinished(() => context.destroy());
  return context;
}

test("a live stream that fell behind plays faster, step by step, and slows down again", () => {
  const context = createContext({ src: "a.flv", isLive: true });
  const buffered = vi.spyOn(context, "bufferedSec", "get");
  vi.spyOn(context.video, "paused", "get").mockReturnValue(false);
  const rates = new PlaybackRateManager(context);
  rates.enabled = true;
  const rateWith = (sec: number) => {
    buffered.mockReturnValue(sec);
    rates.tick();
    return context.video.playbackRate;
  };
  expect(rateWith(13)).toBe(1);
  vi.advanceTimersByTime(5000);
  rates.tick();
  expect([13, 13, 13, 12, 10.9, 8.5, 7.9, 4.9].map(rateWith)).toEqual([
    1.1, 1.25, 1.5, 1.5, 1.25, 1.25, 1.1, 1,
  ]);
  context.video.playbackRate = 2;
  expect(rateWith(13)).toBe(1.5);
  rates.enabled = false;
  expect(context.video.playbackRate).toBe(1);
});

test("of large media less is loaded ahead, unless the caller has set limits", () => {
  const limitsFor = (maxBitrate: number, options: KernelOptions = {}) => {
    const context = createContext({ src: "a.mp4", isLive: false, ...options });
    context.lctx.levels = [Object.assign(new Level("a.mp4"), { maxBitrate })];
    new AutoLazyLoad(context).update();
    return [context.stat.lazyLoadMaxDuration, context.stat.lazyLoadRecoverDuration];
  };
  expect(limitsFor(1000)).toEqual([30, 24]);
  expect(limitsFor(40_000)).toEqual([20, 16]);
  const own = { lazyLoadMaxDuration: 60, lazyLoadRecoverDuration: 50 };
  expect(limitsFor(40_000, own)).toEqual([60, 50]);
});

test("answers are remuxed as a whole once enough is buffered", () => {
  const streamsWith = (maxBitrate: number, sec: number) => {
    const context = createContext({ src: "a.mp4", isLive: false });
    context.lctx.levels = [Object.assign(new Level("a.mp4"), { maxBitrate })];
    vi.spyOn(context.loadRec, "smoothedDownloadSpeed", "get").mockReturnValue(750 * maxBitrate);
    vi.spyOn(context, "bufferedSec", "get").mockReturnValue(sec);
    new AutoLazyLoad(context).update();
    return context.streamingMux;
  };
  expect([0, 26, 28].map((sec) => streamsWith(1000, sec))).toEqual([true, true, false]);
  // A request holds 0.17 s of such media, which two times come within 0.06 s.
  expect([0, 0.04, 0.08].map((sec) => streamsWith(50_000, sec))).toEqual([true, true, false]);
});
