/*
 * Checks the codec answers in the real browser that runs the tests, then the rules around the HEVC
 * play test, with `isTypeSupported` or the clock replaced where needed. A play test leaves traces
 * in three places: `playHEVCTest`, local storage and the page's one test element. The first two
 * are reset after each test, but the element stays, so the steps of the last test depend on their
 * order.
 */
import { afterEach, expect, test, vi } from "vitest";
import { DefaultLogger } from "#logging";
import { KernelTimer } from "../time/kernel-timer.ts";
import { MediaCapabilities } from "./capabilities.ts";
import { PlaybackHevcTest } from "./hevc-test.ts";

const timer = new KernelTimer(DefaultLogger);

afterEach(() => {
  vi.restoreAllMocks();
  MediaCapabilities.playHEVCTest = undefined;
  localStorage.removeItem("vesk-kernel-hevc");
});

test("the installed browser plays H.264 and AV1 through buffers, and no HEVC", () => {
  expect(MediaCapabilities.isMSECodecCapabilityNormal()).toBe(true);
  expect(MediaCapabilities.TYPE_SUPPORTED).toMatchObject({
    h264: true,
    h2644k: true,
    av1: true,
    aac: true,
    opus: true,
    mpeg: true,
    hevc: false,
  });
  expect(MediaCapabilities.isVideoBoxSupported("webrtc")).toBe(false);
  expect(MediaCapabilities.isVideoBoxSupported("unknown")).toBe(true);
  expect(MediaCapabilities.isVideoCodecSupported("qrx3")).toBe(false);
  expect(MediaCapabilities.isSupportSimd).toBe(true);
  expect(MediaCapabilities.isSupportThreads).toBe(true);
  expect(MediaCapabilities.getVideoCodecCompatibilityByCodec("h264")).toEqual({
    decoder: "buildin",
    smooth: true,
    mix: true,
  });
  expect(MediaCapabilities.getVideoCodecCompatibilityByCodec("vvc").decoder).toBe("wasm");
});

test("a failed play test speaks against HEVC of that size only", () => {
  // Every type is accepted here, so the two HEVC answers can differ only through the play-test
  // result.
  vi.spyOn(MediaSource, "isTypeSupported").mockReturnValue(true);
  MediaCapabilities.playHEVCTest = { fhd: true, "4k": false };
  expect(MediaCapabilities.isMSECodecSupported("hevc", "fhd")).toBe(true);
  expect(MediaCapabilities.isMSECodecSupported("hevc", "4k")).toBe(false);
  expect(MediaCapabilities.isMSECodecSupported("h264", "4k")).toBe(true);
});

// A known size wins over the name, which decides only when the size is missing.
test.each([
  [2560, 1440, "", "4k"],
  [1920, 1080, "4K", "fhd"],
  [undefined, undefined, "4K", "4k"],
  [undefined, undefined, "1080p", "fhd"],
])("%s by %s, called '%s', counts as %s", (width, height, qualityType, definition) => {
  expect(MediaCapabilities.getPlayTestDefinition({ width, height, qualityType })).toBe(definition);
});

// Not tried again: a page has one play test.
test("the play test tries both sizes once, and its result is found again for a day", {
  retry: 0,
}, async () => {
  const first = new PlaybackHevcTest(DefaultLogger, timer);
  first.start();
  await expect.poll(() => MediaCapabilities.playHEVCTest).toEqual({ fhd: false, "4k": false });
  // Set after the first test has made its element, so a call seen here would come from the second
  // instance.
  const makeElement = vi.spyOn(document, "createElement");
  new PlaybackHevcTest(DefaultLogger, timer).start();
  expect(makeElement).not.toHaveBeenCalled();

  MediaCapabilities.playHEVCTest = undefined;
  new PlaybackHevcTest(DefaultLogger, timer).init(1000);
  expect(MediaCapabilities.playHEVCTest).toEqual({ fhd: false, "4k": false });
  MediaCapabilities.playHEVCTest = undefined;
  // The argument is worked out while the spy still passes calls through, so the clock then stands
  // 2000 ms ahead and the stored result is older than the 1000 ms allowed.
  vi.spyOn(Date, "now").mockReturnValue(Date.now() + 2000);
  new PlaybackHevcTest(DefaultLogger, timer).init(1000);
  expect(MediaCapabilities.playHEVCTest).toBeUndefined();
});
