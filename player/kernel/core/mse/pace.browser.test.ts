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
    ...[1.1, 1.25, 1.5, 1.5, 1.25, 1.25, 1.1, 1],
  ]);
  context.video.playbackRate = 2;
  expect(rateWith(13)).toBe(1.5);
  rates.enabled = false;
  expect(context.video.playbackRate).toBe(1);
});

test("the slower the network, the further ahead it is used", () => {
  const context = createContext({ src: "a.mp4", isLive: false });
  context.lctx.levels = [Object.assign(new Level("a.mp4"), { maxBitrate: 1000 })];
  const speed = vi.spyOn(context.loadRec, "smoothedDownloadSpeed", "get");
  const lazy = new AutoLazyLoad(context);
  const limitsAfter = (bytesPerSecond: number, chunks: number) => {
    speed.mockReturnValue(bytesPerSecond);
    for (let i = 0; i < chunks; i++) lazy.update();
    return [context.stat.lazyLoadMaxDuration, context.stat.lazyLoadRecoverDuration];
  };
  expect(limitsAfter(250_000, 1)).toEqual([18, 14.4]);
  expect(limitsAfter(250_000, 20)).toEqual([30, 24]);
  expect(limitsAfter(500_000, 5)).toEqual([30, 24]);
  expect(limitsAfter(750_000, 20)).toEqual([16, 12.8]);
});

test("answers are remuxed as a whole once enough is buffered", () => {
  const context = createContext({ src: "a.mp4", isLive: false });
  context.lctx.levels = [Object.assign(new Level("a.mp4"), { maxBitrate: 1000 })];
  vi.spyOn(context.loadRec, "smoothedDownloadSpeed", "get").mockReturnValue(750_000);
  const buffered = vi.spyOn(context, "bufferedSec", "get");
  const lazy = new AutoLazyLoad(context);
  const streamsWith = (sec: number) => {
    buffered.mockReturnValue(sec);
    lazy.update();
    return context.streamingMux;
  };
  // A request holds 8.4 s of media, which two times come within 2.8 s.
  expect([0, 2, 3, 2].map(streamsWith)).toEqual([true, true, false, true]);
});
