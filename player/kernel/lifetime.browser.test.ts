/*
 * Checks what is left of a kernel's work when it is destroyed, given another source, or used again
 * after a failure. The tests drive a kernel through its public methods, then poll its video
 * element and the events that heard() has collected. Faults are put in through the preprocessUrl
 * hook, which swaps an address for one that fails. Much of the checking is for absence: no worker
 * left running, no request, report or error that belongs to what went before.
 */
import { expect, test, vi } from "vitest";
import { createTestPlayer } from "#player/testing/kernel-player";
import { mediaAddress, requestsFromNow, withFaults } from "#testing/browser";
import type { PublicEvent } from "./bus/public-events.ts";
import { MediaCapabilities } from "./source/capabilities.ts";

const film = mediaAddress("film.mp4");

/** A minute's film in two qualities; the text tells the requests of one test from those of others. */
const twoLevels = (tag: string) => ({
  mediaType: 2,
  adaptationSet: [
    {
      duration: 60_000,
      representation: ["low", "high"].map((name, index) => ({
        url: `${mediaAddress("reel.mp4")}?${tag}=${name}`,
        qualityType: name,
        avgBitrate: 500 * (index + 1),
      })),
    },
  ],
});

test.each<[event: PublicEvent, core: string]>([
  ["levelSwitching", "buffers"],
  ["levelSwitching", "element"],
  ["report", "element"],
])("whoever hears of %s may end the kernel (%s), or load another source", async (event, core) => {
  const tag = `${event}-${core}`;
  const options = { nativeFirst: core === "element", adaptive: false };
  // Set before the players exist, so that a worker is recorded from its first message on. The
  // contexts of the calls are the workers themselves.
  const stopped = vi.spyOn(Worker.prototype, "terminate");
  const started = vi.spyOn(Worker.prototype, "postMessage");
  const [ended, replaced] = [createTestPlayer(options), createTestPlayer(options)];
  for (const { kernel, video } of [ended, replaced]) {
    const act = () => (kernel === ended.kernel ? kernel.destroy() : kernel.load(film));
    // Reports may come while the source loads, so this listener goes first. The one for
    // levelSwitching waits until the film plays, so that it hears the switch asked for below.
    if (event === "report") kernel.once(event, act);
    kernel.load(twoLevels(tag));
    if (event === "report") continue;
    await video.play();
    kernel.once(event, act);
    kernel.currentLevel = 1;
  }
  // The film lasts about ten seconds and the two-level source a minute, so a duration within half
  // a second of 10 shows that the new source took over.
  await expect.poll(() => replaced.video.duration).toBeCloseTo(10, 0);
  expect(ended.video.getAttribute("src")).toBeNull();
  replaced.kernel.destroy();
  const gone = new Set(stopped.mock.contexts);
  const left = new Set(started.mock.contexts.filter((worker) => !gone.has(worker)));
  // One may wait for the next film.
  expect(left.size).toBeLessThanOrEqual(1);
  const requests = requestsFromNow(tag);
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect(requests).toEqual([]);
});

test("after its end a kernel can be asked anything, and does nothing", async () => {
  const { kernel, video, heard } = createTestPlayer({ src: film });
  kernel.load();
  await video.play();
  kernel.destroy();
  // Counted after the end, as destroy() may send a report of its own. The calls below must add
  // none.
  const before = heard("report").length;
  kernel.load(film);
  kernel.load("");
  kernel.refresh();
  kernel.resume();
  kernel.seekToNextFrame();
  kernel.seekByFrameIndex(5);
  kernel.currentLevel = 1;
  kernel.abLoop = { from: 1 };
  kernel.destroy();
  expect(kernel.getAudienceStat()).toMatchObject({ core_type: "mse" });
  expect([kernel.monitorData, kernel.totalVideoFrames, kernel.currentLevel]).toEqual([null, 0, 0]);
  expect([video.getAttribute("src"), video.paused]).toEqual([null, true]);
  expect(heard("report")).toHaveLength(before);
  expect(heard("error")).toEqual([]);
});

test("neither the refusal of a source nor a position in it reaches the next one", async () => {
  const { kernel, video, heard } = createTestPlayer();
  // Refused once only: the film that follows is judged by the real answer.
  vi.spyOn(MediaCapabilities, "isWebRTCSupported").mockReturnValueOnce(false);
  kernel.load("https://host/camera.sdp");
  video.currentTime = 5;
  kernel.load(film);
  await expect.poll(() => video.readyState).toBeGreaterThan(2);
  expect(video.currentTime).toBe(0);
  expect(heard("error")).toEqual([]);
});

test.each([false, true])(
  "after failures a film still begins where it was told to (by the element: %s)",
  async (nativeFirst) => {
    const reel = mediaAddress("reel.mp4");
    let isOffline = true;
    const stream = (url: string) => (isOffline ? withFaults(url, { status: 503 }) : url);
    const options = { nativeFirst, maxRetry: 0, preprocessUrl: { stream } };
    const { kernel, video, heard } = createTestPlayer(options);
    const representation = [{ url: reel, backupUrl: [`${reel}?backup`] }];
    const src = { mediaType: 2, adaptationSet: [{ duration: 60_000, representation }] };
    kernel.load(src, { startFromSec: 31.5 });
    await expect.poll(() => heard("error")).toHaveLength(1);
    // Must change before refresh(), which asks for the addresses again. The start of 31.5 isn't
    // given a second time, so it has to outlive the failure: 31.5 rounds down to the 31 that is
    // polled for.
    isOffline = false;
    kernel.refresh();
    await expect.poll(() => Math.floor(video.currentTime)).toBe(31);
  },
);

test("a level that is chosen after a failure is the one that plays", async () => {
  let refused = "";
  const stream = (url: string) => {
    // Keeps the first address that is asked for, whichever level that is. It fails each time,
    // while the other level stays reachable.
    refused ||= url;
    return url === refused ? withFaults(url, { status: 403 }) : url;
  };
  const { kernel, video, heard } = createTestPlayer({ maxRetry: 0, preprocessUrl: { stream } });
  kernel.load(twoLevels("chosen"));
  await expect.poll(() => heard("error")).toHaveLength(1);
  // The other one of two: 0 gives 1, and 1 gives 0.
  const chosen = 1 - kernel.currentLevel;
  kernel.currentLevel = chosen;
  await expect.poll(() => video.readyState).toBeGreaterThan(2);
  expect([kernel.currentLevel, kernel.autoLevelEnabled]).toEqual([chosen, false]);
  expect(heard("error")).toHaveLength(1);
});
