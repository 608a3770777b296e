import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { DefaultLogger } from "#logging";
import { videoSegment } from "#player/testing/segments";
import { FirstFrameTracker } from "./first-frame.ts";
import { FpsMeter } from "./fps-meter.ts";
import { LoadRecord } from "./load-record.ts";

beforeEach(() => {
  vi.useFakeTimers({ toFake: ["performance", "Date"] });
  vi.advanceTimersByTime(1000);
});

afterEach(() => {
  vi.useRealTimers();
});

test("frame rates go on when the element's counters start again", () => {
  const meter = new FpsMeter();
  const read = (totalVideoFrames: number, droppedVideoFrames = 0) =>
    meter.getFPS({ totalVideoFrames, droppedVideoFrames });
  expect(read(0)).toBeUndefined();
  read(100);
  vi.advanceTimersByTime(2000);
  expect(read(160, 3)).toEqual({ decoded: 160, dropped: 3, decodedFPS: 30, droppedFPS: 1.5 });
  vi.advanceTimersByTime(1000);
  expect(read(20)).toMatchObject({ decoded: 180, decodedFPS: 20 });
  expect(read(0)).toMatchObject({ decoded: 180, decodedFPS: 0 });
  meter.reset({ totalVideoFrames: 50, droppedVideoFrames: 2 });
  vi.advanceTimersByTime(1000);
  expect(read(75, 3)).toEqual({ decoded: 25, dropped: 1, decodedFPS: 25, droppedFPS: 1 });
});

test("the first picture ends the stages, and what was skipped has no time", () => {
  const tracker = new FirstFrameTracker(DefaultLogger, () => false);
  tracker.start();
  const started = Date.now();
  vi.advanceTimersByTime(100);
  expect(tracker.process("data")).toBe(false);
  vi.advanceTimersByTime(50);
  tracker.onRetry();
  expect(tracker.process("loadeddata")).toBe(true);
  expect(tracker.process("manifest")).toBe(false);
  expect(tracker).toMatchObject({ duration: 150, complete: started + 150 });
  expect(tracker.details).toEqual({
    "first-loader-open": started,
    "first-package-duration": 100,
    retry: 1,
    "first-frame-duration": 50,
  });
});

test("the first segment ends them where the media source is closed", () => {
  const tracker = new FirstFrameTracker(DefaultLogger, () => true);
  tracker.start();
  expect(tracker.process("segment")).toBe(true);
});

test("traffic is counted by stream and quality, also for streams long past", () => {
  const record = new LoadRecord();
  for (let i = 0; i < 13; i++) {
    record.onStreamOpen(0, `${i}`, 800, i % 2 ? "hd" : "sd");
    record.onDataReceive({ byteLength: 1000, timeCost: 10, ts: performance.now() });
  }
  expect(record.streams).toHaveLength(11);
  expect(record.currentLoad).toMatchObject({ index: 12, traffic: 1000, speed: 100_000 });
  expect(record.trafficGroupedByLevel).toEqual({ total: 13_000, sd: 7000, hd: 6000 });
  record.onMediaInfo({ videoCodecType: "av1" });
  expect(record.trafficGroupedByVCodecType).toEqual({ total: 13_000, unknown: 12_000, av1: 1000 });
});

test("the connections of a WebRTC stream count together", () => {
  const record = new LoadRecord();
  record.onStreamOpen(0, "", 0, "");
  const rates = { audioDataRate: 64, videoDataRate: 900, speed: 100, key: 1 };
  for (const totalReceive of [1000, 5000, 300, 700]) record.setRTCStats({ ...rates, totalReceive });
  expect(record.trafficGroupedByLevel).toEqual({ total: 5700, unknown: 5700 });
});

test("speeds come from the latest chunks, data rates from the latest media", () => {
  const record = new LoadRecord();
  record.onStreamOpen(0, "", 0, "");
  const receive = (byteLength: number, timeCost: number, progress: boolean) =>
    record.onDataReceive({ byteLength, timeCost, progress, ts: performance.now() });
  receive(1_000_000, 500, false);
  expect(record.smoothedDownloadSpeed).toBe(2_000_000);
  vi.advanceTimersByTime(1500);
  receive(1000, 1, true);
  expect(record.speed).toBe(1_000_000);
  expect(record.smoothedDownloadSpeed).toBeCloseTo(1_900_000);
  receive(500, 0, true);
  expect(record.smoothedDownloadSpeed).toBeCloseTo(1_900_000);
  expect(record.downloadInfoByRange(2000).size).toBe(1_001_500);

  const payload = new Uint8Array(250_000);
  record.onParsing({ segments: [videoSegment({ payload, endDTS: 2, fillDuration: 0.5 })] });
  expect(record.currentLoad?.videoDataRate).toBe(1000);
  expect(record).toMatchObject({ muxV: 2000, fillV: 500, muxA: 0 });
});
