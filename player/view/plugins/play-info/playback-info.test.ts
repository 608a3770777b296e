/*
 * Checks the pure functions behind the panel: how heartbeats and media reports are folded into the
 * info object, what a change of source resets, and how the formatters choose units. Each case
 * starts from emptyInfo and looks at the returned object, so neither a player nor a page is
 * needed.
 */
import { expect, test } from "vitest";
import { CoreType, MediaBox } from "#player/base";
import { formatSize, formatSpeed, formatTime } from "./formats.ts";
import {
  addSample,
  afterSourceChange,
  emptyInfo,
  withHeartbeat,
  withMediaInfo,
} from "./playback-info.ts";

test("buffers are shown for each track where the engine tells them apart", () => {
  const apart = withHeartbeat(emptyInfo(), {
    videoBuffered: 1200,
    audioBuffered: 900,
    buffered: 900,
    speed: 5,
    totalReceive: 7,
    decodedFPS: 25,
    decodedFrames: 100,
  });
  expect(apart.videoBuffered).toHaveLength(100);
  // The first sample comes after 99 zeros, so the value before 1200 is 0 and the length is already
  // 100.
  expect(apart.videoBuffered.slice(-2)).toEqual([0, 1200]);
  expect(apart).toMatchObject({ buffered: [], frames: "25/0 100/0", totalReceive: 7 });
  const together = withHeartbeat(emptyInfo(), { buffered: 900 });
  expect(together.buffered.at(-1)).toBe(900);
  expect(together.videoBuffered).toEqual([]);
  // A sample that isn't a number gives back the very same array, hence toBe and not toEqual.
  expect(addSample(apart.speed, Number.NaN)).toBe(apart.speed);
});

test("a new source leaves the engine and the graphics card known", () => {
  const report = {
    width: 640,
    height: 360,
    fps: 25,
    sar: { width: 1, height: 1 },
    gpu: "GPU",
    sid: "s1",
    enhancedFlv: true,
    videoCodec: "avc1",
    audioCodec: "mp4a",
    coreType: CoreType.mse,
    box: MediaBox.flv,
  };
  const info = withMediaInfo(emptyInfo(), report, "vesk-player-kernel");
  // Parts missing from the report, here the codec type and the decoder, leave no gap in the text.
  expect(info.resolution).toBe("mse enhanced-flv 640x360 [SAR 1:1] @25.00");
  expect(info.codecs).toBe("avc1,mp4a");
  expect(afterSourceChange(info)).toMatchObject({
    sessionId: "",
    resolution: "",
    codecs: "",
    gpu: "GPU",
    kernel: "vesk-player-kernel",
    mediaInfo: report,
  });
});

test("times, speeds and sizes take the unit that fits", () => {
  // The limits still belong to the smaller unit: 1000 stays in ms and 1001 moves on to seconds.
  expect([1000, 1001].map(formatTime)).toEqual(["1000 ms", "1.00 s"]);
  expect([1e7, 1e7 + 1].map(formatSpeed)).toEqual(["10000.00 KB/s", "10.00 MB/s"]);
  expect([1e6, 2e6, 2e9].map(formatSize)).toEqual(["1000.00 KB", "2.00 MB", "2.00 GB"]);
});
