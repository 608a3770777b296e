import { afterEach, expect, test, vi } from "vitest";
import { DefaultLogger } from "#logging";
import { playerSettings } from "#player/base";
import { videoSegment } from "#player/testing/segments";
import { mediaAddress, mediaRequests } from "#testing/browser";
import { KernelTimer } from "./kernel-timer.ts";
import { LiveTime } from "./live-time.ts";

const timer = new KernelTimer(DefaultLogger);

afterEach(() => {
  playerSettings.clockSyncUrl = undefined;
  vi.restoreAllMocks();
});

// Not tried again: the clock of a page is set for good.
test("all kernels of a page share one clock, which tells how late the picture is", {
  retry: 0,
}, async () => {
  const [first, second] = [new LiveTime(DefaultLogger, timer), new LiveTime(DefaultLogger, timer)];
  first.ntpSync(false);
  expect(first.syncState).toBe("suspend");
  expect([first.serverNowMs, first.getDisplayDelay(12)]).toEqual([null, 0]);

  playerSettings.clockSyncUrl = "data:text/plain,2000.5,600";
  first.ntpSync(false);
  await expect.poll(() => second.serverNowMs).toBeGreaterThan(2_000_500);
  expect(first.time.server).toBe(2_000_500.3);
  playerSettings.clockSyncUrl = "data:text/plain,1,1";
  second.ntpSync(false);
  await new Promise((resolve) => setTimeout(resolve, 100));
  expect(second.time.server).toBe(2_000_500.3);

  // Captured at 1000 s, when the stream's time stamps stood at 50 s.
  vi.spyOn(performance, "now").mockReturnValue(second.time.local);
  second.onPrivNal({ info: [{ abst: 1_000_000 }], streamTimestamp: 50_000 });
  second.onParsing({ segments: [videoSegment({ startDTS: 10, originFirstDTS: 60 })] });
  expect(second.getDisplayDelay(12)).toBe(2_000_500 - 1_012_000);
});

/** Since the first test. All kernels of the page remember when they asked last. */
let passed = 0;

test("a service that fails or answers something else leaves the clock as it is", async () => {
  const pageClock = performance.now.bind(performance);
  vi.spyOn(performance, "now").mockImplementation(() => pageClock() + passed);
  const liveTime = new LiveTime(DefaultLogger, timer);
  const sync = async (url: string) => {
    // Asked once in half an hour, whatever came of it.
    passed += 31 * 60_000;
    playerSettings.clockSyncUrl = url;
    liveTime.ntpSync(false);
    liveTime.ntpSync(false);
    await expect.poll(() => mediaRequests(new URL(url).search)).toHaveLength(1);
    await new Promise((resolve) => setTimeout(resolve, 100));
  };
  const { time } = liveTime;
  await sync(`${mediaAddress("clock", { status: 500 })}&sync`);
  await sync(`${mediaAddress("film.mp4")}?sync=nonsense`);
  expect(liveTime.time).toEqual(time);
  const asked = Date.now();
  await sync(`${mediaAddress("clock")}?sync=well`);
  await expect.poll(() => liveTime.time).not.toEqual(time);
  // No more than the answer took.
  expect(Math.abs(liveTime.now - Date.now())).toBeLessThan(Date.now() - asked);

  // Nobody waits for an answer when the kernel is gone.
  const known = liveTime.time;
  await sync(`${mediaAddress("clock", { delay: 2000 })}&sync=late`);
  liveTime.destroy();
  await expect.poll(async () => (await mediaRequests("sync=late"))[0]?.status).toBe(200);
  await new Promise((resolve) => setTimeout(resolve, 100));
  expect(liveTime.time).toEqual(known);
});
