import { expect, test, vi } from "vitest";
import { createTestPlayer, testBeside } from "#player/testing/kernel-player";
import { secondAt } from "#player/testing/worker-player";
import { liveFolder, mediaAddress, mediaRequests } from "#testing/browser";

testBeside(
  "damaged pictures are left out, and the film plays on",
  async ({ expect, createTestPlayer }) => {
    const { kernel, video, heard } = createTestPlayer();
    const onFailure = vi.fn();
    video.addEventListener("error", onFailure);
    kernel.load(mediaAddress("film-damaged.mp4"), { startFromSec: 3 });
    await video.play();
    video.playbackRate = 2;
    await expect.poll(() => video.ended).toBe(true);
    expect(onFailure.mock.calls.length).toBeGreaterThan(1);
    expect(heard("error")).toEqual([]);
  },
);

testBeside(
  "an error that doesn't end playback hides none that follows",
  async ({ expect, createTestPlayer }) => {
    const { kernel, video, heard } = createTestPlayer();
    kernel.load(mediaAddress("film-damaged.mp4"), { startFromSec: 3 });
    await expect.poll(() => video.readyState).toBeGreaterThan(2);
    kernel.seekByFrameIndex(-1);
    await video.play();
    video.playbackRate = 2;
    await expect.poll(() => video.ended).toBe(true);
    expect(heard("error")).toEqual([]);
  },
);

test.each([
  ["in", 4.05],
  ["before", 3],
])(
  "whoever goes to a place %s a stretch too short to be shown soon sees what follows",
  async (_, place) => {
    const made = vi.spyOn(MediaSource.prototype, "addSourceBuffer");
    const onAir = { since: Date.now() - 60_000, freeze: 60_000, listed: 60 };
    const { kernel, video } = createTestPlayer({ levelNoUpdateRetry: 1000, liveDelayFragNum: 20 });
    kernel.load(mediaAddress(`${liveFolder("hls-short", onAir)}/index.m3u8`));
    await expect.poll(() => video.buffered.length && video.buffered.end(0)).toBeGreaterThan(50);
    const start = Math.round(video.buffered.start(0));
    for (const [from, to] of [
      [2, 4],
      [4.16, 6],
    ] as const)
      for (const { value: buffer } of made.mock.results) {
        await expect.poll(() => buffer.updating).toBe(false);
        buffer.remove(start + from, start + to);
        await expect.poll(() => buffer.updating).toBe(false);
      }
    await video.play();
    video.currentTime = start + place;
    await expect.poll(() => video.currentTime).toBeGreaterThan(start + 7);
  },
);

test("a long film in fragments without an index is left to the element, which can seek in it", async () => {
  const { kernel, video, heard } = createTestPlayer();
  kernel.load(mediaAddress("reel-fragments.mp4"));
  await expect.poll(() => video.currentSrc).toContain("reel-fragments.mp4");
  await expect.poll(() => video.readyState).toBeGreaterThan(2);
  expect(await secondAt(video, 43.5)).toBe(3);
  expect(heard("error")).toEqual([]);
});

test("a host that knows no ranges sends the film once; what hasn't come can't be sought", async () => {
  const { kernel, video, heard } = createTestPlayer();
  kernel.load(mediaAddress("reel.mp4", { ignoreRanges: 1, rate: 2_000_000 }));
  await expect.poll(() => video.readyState).toBeGreaterThan(2);
  await video.play();
  await expect.poll(() => video.currentTime).toBeGreaterThan(0.5);
  video.currentTime = 55;
  await expect.poll(() => video.seeking).toBe(false);
  expect(video.currentTime).toBeLessThan(5);
  expect(await mediaRequests("reel.mp4?ignoreRanges")).toHaveLength(1);
  expect(heard("error")).toEqual([]);

  kernel.load(mediaAddress("film.mp4", { ignoreRanges: 2 }));
  await expect.poll(() => video.readyState).toBeGreaterThan(2);
  video.currentTime = 9.5;
  await video.play();
  await expect.poll(() => video.ended).toBe(true);
  expect(await mediaRequests("film.mp4?ignoreRanges=2")).toHaveLength(1);

  // The element holds the media until their index has come.
  kernel.load(mediaAddress("reel-late-index.mp4", { ignoreRanges: 1 }));
  video.play().catch(() => undefined);
  await expect.poll(() => video.currentTime).toBeGreaterThan(0.5);
  expect(heard("error")).toEqual([]);
});

test("an address that can't be had is one error that says why, and the next one plays", async () => {
  const { kernel, video, heard } = createTestPlayer({ retryDelay: 1 });
  const missing = mediaAddress("film.mp4", { status: 404 });
  kernel.load(missing);
  await expect.poll(() => heard("error")).toHaveLength(1);
  expect(heard("error")).toMatchObject([
    { type: "networkError", details: 10, code: 1004, statusCode: 404, fatal: true, url: missing },
  ]);
  kernel.load(mediaAddress("film.mp4"));
  await video.play();
  expect(heard("error")).toHaveLength(1);
});

test.each([
  ["film.mp4", 100],
  ["film.flv", 100],
  // Cut in its index, and in front of it.
  ["reel-late-index.mp4", -5000],
  ["reel-late-index.mp4", -500_000],
])("%s cut off at byte %s is one error, not an endless wait", async (name, end) => {
  const { kernel, heard } = createTestPlayer();
  const film = await (await fetch(mediaAddress(name))).blob();
  kernel.load(new File([film.slice(0, end)], name));
  await expect.poll(() => heard("error")).toHaveLength(1);
  expect(heard("error")).toMatchObject([{ reason: "the source ends before its media" }]);
});

test("what the pipeline can't read is left to the element", async () => {
  const { kernel, video, heard } = createTestPlayer();
  kernel.load(`${mediaAddress("speech.wav")}?x=1`);
  await video.play().catch(() => undefined);
  await expect.poll(() => video.currentTime).toBeGreaterThan(0);
  expect(video.currentSrc).toContain("speech.wav");

  // Its sound alone could be read.
  kernel.load(mediaAddress("film-vp9.mp4"), { startFromSec: 5.5 });
  await expect.poll(() => video.currentSrc).toContain("film-vp9.mp4");
  await expect.poll(() => video.currentTime).toBeCloseTo(5.5, 1);
  expect(await secondAt(video, 7.5)).toBe(7);
  expect(heard("error")).toEqual([]);
});

test("a worker that breaks is done without", async () => {
  const post = Worker.prototype.postMessage;
  const broken = vi.spyOn(Worker.prototype, "postMessage").mockImplementation(function (
    this: Worker,
    message: { cmd?: string },
  ) {
    if (message.cmd === "push") this.dispatchEvent(new ErrorEvent("error", { message: "broken" }));
    else Reflect.apply(post, this, [message]);
  });
  const { kernel, video, heard } = createTestPlayer();
  kernel.load(mediaAddress("film.mp4"));
  await expect.poll(() => video.readyState).toBeGreaterThan(2);
  broken.mockRestore();
  expect(video.currentSrc).toMatch(/^blob:/);
  expect(heard("error")).toEqual([]);
});
