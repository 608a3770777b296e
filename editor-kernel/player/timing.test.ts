import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { InternalEventEmitter } from "../util/emitter.ts";
import { PlaybackStatsLogger } from "./playback-stats.ts";
import { RenderLoop } from "./render-loop.ts";
import { Timer } from "./timer.ts";

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

const wait = (milliseconds: number) =>
  new Promise<void>((resolve) => setTimeout(resolve, milliseconds));

it("keeps the grid of the beats, catching up after a late one", async () => {
  const starts: number[] = [];
  const begin = performance.now();
  const costs = [5, 100, 5];
  const timer = new Timer(async () => {
    starts.push(performance.now() - begin);
    await wait(costs[starts.length - 1] ?? 5);
  }, 40);
  timer.start();
  await vi.advanceTimersByTimeAsync(210);
  // A timer takes 1 ms at least.
  expect(starts).toEqual([0, 40, 141, 147, 160, 200]);

  timer.stop();
  await vi.advanceTimersByTimeAsync(100);
  expect(starts).toHaveLength(6);
  timer.start();
  await vi.advanceTimersByTimeAsync(39);
  expect(starts.slice(6), "a new grid").toEqual([310]);
  timer.stop();
});

class Loop extends RenderLoop {
  readonly beats: string[] = [];
  isExact = false;
  fault: Error | undefined;
  cost = 0;

  protected async renderFreezeFrame(time: number) {
    this.beats.push(`still ${time}`);
    await wait(this.cost);
    return this.isExact;
  }

  protected async renderContinuous() {
    this.beats.push("clock");
    if (this.fault) throw this.fault;
  }

  protected onRenderError(error: unknown) {
    this.beats.push(String(error));
  }

  take() {
    return this.beats.splice(0);
  }
}

it("draws a still frame until it is exact, and nothing while locked", async () => {
  const loop = new Loop();
  loop.startLoop(40, 2);
  await vi.advanceTimersByTimeAsync(50);
  expect(loop.take()).toEqual(["still 2", "still 2"]);

  loop.lockRender();
  loop.lockRender();
  loop.unlockRender();
  await vi.advanceTimersByTimeAsync(100);
  expect(loop.take()).toEqual([]);
  loop.unlockRender();
  loop.unlockRender();
  loop.isExact = true;
  await vi.advanceTimersByTimeAsync(200);
  expect(loop.take()).toEqual(["still 2"]);
});

it("goes on after an error, and when an older loop ends late", async () => {
  const loop = new Loop();
  Object.assign(loop, { isExact: true, cost: 30 });
  loop.startLoop(40, 0);
  loop.fault = new Error("broken");
  loop.startLoop(40);
  await vi.advanceTimersByTimeAsync(50);
  expect(loop.take()).toEqual(["still 0", "clock", "Error: broken", "clock", "Error: broken"]);
  loop.stopLoop();
  await vi.advanceTimersByTimeAsync(100);
  expect(loop.take()).toEqual([]);
});

it("reports the statistics of a playing", async () => {
  const events = new InternalEventEmitter();
  const stats = new PlaybackStatsLogger(events);
  expect(stats.getStats()).toEqual({
    playbackState: "idle",
    currentTime: 0,
    fps: 0,
    renderCostAvg: 0,
    decodeCostAvg: 0,
  });
  const tick = { renderCost: 1.23456, decodeCost: 2 };
  events.emit("playbackDurationUpdate", { draft: {}, duration: 10.00049 });
  events.emit("playTick", { playbackTime: 7, ...tick });
  events.emit("playStart", { playbackOffset: 3 });
  for (const playbackTime of [3, 3.04, 3.08]) {
    events.emit("playTick", { playbackTime, ...tick });
    await vi.advanceTimersByTimeAsync(40);
  }
  const playing = { playbackState: "Playing", fps: 25, renderCostAvg: 1.235, decodeCostAvg: 2 };
  expect(stats.getStats()).toEqual({ duration: 10, currentTime: 3.08, ...playing });
  events.emit("firstFrameRender", 12.3456);
  events.emit("playStop");
  expect(stats.getStats()).toMatchObject({
    playbackState: "Paused",
    fps: 0,
    renderCostAvg: 0,
    firstFrameCost: 12.346,
  });
});
