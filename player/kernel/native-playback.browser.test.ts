import { expect, test, vi } from "vitest";
import { createTestPlayer } from "#player/testing/kernel-player";
import { mediaAddress, requestsFromNow, secondOfColour } from "#testing/browser";
import type { KernelOptions } from "./index.ts";

const film = mediaAddress("film.mp4");

/** A manifest whose levels the element plays by itself. */
const levelsOf = (...urls: string[][]) => ({
  mediaType: 2,
  adaptationSet: [
    {
      duration: 10_000,
      representation: urls.map(([url, ...backupUrl], index) => ({
        url,
        backupUrl,
        qualityType: `q${index}`,
        avgBitrate: 500 * (index + 1),
      })),
    },
  ],
});

test("plays a film from a start position to its end, and takes pictures of it", async () => {
  const { kernel, video, heard } = createTestPlayer({ src: film, nativeFirst: true });
  kernel.load(undefined, { startFromSec: 8.5 });
  await video.play();
  await expect.poll(() => video.seeking).toBe(false);
  await new Promise((resolve) => kernel.requestVideoFrameCallback(resolve));
  expect(video.currentTime).toBeGreaterThanOrEqual(8.5);
  expect(heard("manifestParsed")).toMatchObject([{ currentLevel: 0, levels: [{ bitrate: 0 }] }]);
  video.pause();
  kernel.screenshot({ id: "a" });
  const [shot] = heard("screenshot");
  expect(shot).toMatchObject({ id: "a", image: { width: video.videoWidth } });
  if (!(shot instanceof Object && "image" in shot && shot.image instanceof ImageData)) throw shot;
  const [red = 0, green = 0, blue = 0] = shot.image.data;
  expect(secondOfColour(red, green, blue)).toBe(Math.floor(video.currentTime));
  await video.play();
  await expect.poll(() => video.ended).toBe(true);
  expect(heard("error")).toEqual([]);
});

test("goes on at the backup address, from where it was", async () => {
  const src = levelsOf([mediaAddress("film.mp4", { status: 502 }), `${film}?backup`]);
  const { kernel, video, heard } = createTestPlayer({ nativeFirst: true });
  kernel.load(src, { startFromSec: 3 });
  await expect.poll(() => video.readyState).toBeGreaterThan(2);
  await expect.poll(() => video.currentTime).toBe(3);
  expect(video.currentSrc).toContain("backup");
  expect(heard("error")).toEqual([]);

  // A second source has the same right to its backup.
  kernel.load(levelsOf([mediaAddress("film.mp4", { status: 503 }), `${film}?second`]));
  video.play().catch(() => undefined);
  await expect.poll(() => video.currentSrc).toContain("second");
  await expect.poll(() => video.currentTime).toBeGreaterThan(0);
  expect(kernel.getAudienceStat()).toMatchObject({ reuse: 1, start_bitrate: 500, use_backup: 1 });
  expect(heard("error")).toEqual([]);
});

test("every change of the address goes on where the film is, or where the viewer goes", async () => {
  const { kernel, video, heard } = createTestPlayer({ nativeFirst: true, adaptive: false });
  kernel.load(levelsOf([`${film}?low`, `${film}?spare`], [`${film}?high`]));
  kernel.currentLevel = 1;
  await video.play();
  video.playbackRate = 0.5;
  video.currentTime = 4;
  kernel.currentLevel = 0;
  await expect.poll(() => heard("levelSwitchPlaying")).toHaveLength(2);
  expect(video.currentTime).toBeGreaterThanOrEqual(4);
  video.dispatchEvent(new Event("error"));
  await expect.poll(() => video.currentTime).toBeGreaterThan(4);
  expect(video.currentSrc).toContain("spare");
  kernel.currentLevel = 1;
  video.currentTime = 8;
  await expect.poll(() => heard("levelSwitchPlaying")).toHaveLength(3);
  expect(video.currentTime).toBeGreaterThanOrEqual(8);
  expect(video.playbackRate).toBe(0.5);
  expect(heard("error")).toEqual([]);
});

test("the failure of one source is no failure of the next", async () => {
  const { kernel, video, heard } = createTestPlayer({ nativeFirst: true });
  kernel.load(mediaAddress("film.mp4", { status: 404, delay: 200 }));
  await new Promise((resolve) => video.addEventListener("error", resolve));
  kernel.load(film);
  await video.play();
  await expect.poll(() => video.currentTime).toBeGreaterThan(0.5);
  expect(video.currentSrc).toBe(film);
  expect(heard("error")).toEqual([]);
});

test("an address that can't be had is one error that says why, and the next one plays", async () => {
  const { kernel, video, heard } = createTestPlayer({ nativeFirst: true, maxRetry: 0 });
  const missing = mediaAddress("film.mp4", { status: 404 });
  kernel.load(missing);
  await expect.poll(() => heard("error")).toHaveLength(1);
  expect(heard("error")).toMatchObject([
    { type: "networkError", details: 10, code: 1004, statusCode: 404, fatal: true, url: missing },
  ]);
  kernel.load(film);
  await video.play();
  expect(heard("error")).toHaveLength(1);
});

test("changes the level where the film is, and refuses levels that there aren't", async () => {
  const { kernel, video, heard } = createTestPlayer({ nativeFirst: true, adaptive: false });
  kernel.load(levelsOf([`${film}?low`], [`${film}?high`]));
  expect(kernel.currentLevel).toBe(0);
  await video.play();
  video.currentTime = 5;
  kernel.currentLevel = 1;
  await expect.poll(() => heard("levelSwitchPlaying")).toHaveLength(1);
  expect(video.currentSrc).toContain("high");
  expect(video.paused).toBe(false);
  expect(video.currentTime).toBeGreaterThanOrEqual(5);
  const change = { id: 1, level: 1, prevLevel: 0, smooth: false, auto: false };
  expect(heard("levelSwitching")).toMatchObject([change]);
  expect(heard("levelSwitched")).toMatchObject([change]);
  expect(heard("levelSwitchPlaying")).toMatchObject([change]);

  for (const level of [1, 2, -1]) kernel.currentLevel = level;
  expect(heard("levelSwitchFailed")).toHaveLength(3);
  expect(heard("levelSwitchFailed")[2]).toMatchObject({ reason: /abr available false\.$/ });
  kernel.seekToNextFrame();
  expect(heard("error")).toEqual([]);
});

test("repeats a section as often as wished, up to the end of the film too", async () => {
  const { kernel, video, heard } = createTestPlayer({ src: film, nativeFirst: true });
  kernel.load();
  await video.play();
  kernel.abLoop = { from: 9.5, count: 2 };
  const times: number[] = [];
  video.addEventListener("seeked", () => times.push(video.currentTime));
  await expect.poll(() => heard("abLoopEnded")).toHaveLength(1);
  expect(times.filter((time) => time >= 9.5 && time < 9.8)).toHaveLength(2);
  expect(video.paused).toBe(true);
});

test("a local file plays, and its address goes with the kernel", async () => {
  const made = vi.spyOn(URL, "createObjectURL");
  const data = await (await fetch(film)).blob();
  const own = URL.createObjectURL(data);
  const { kernel, video } = createTestPlayer({ nativeFirst: true });
  kernel.load(new File([data], "film.mp4"));
  await video.play();
  const address = String(made.mock.results.at(-1)?.value);
  expect(video.src).toBe(address);
  kernel.load(own);
  await expect.poll(() => video.readyState).toBeGreaterThan(2);
  kernel.destroy();
  await expect(fetch(address)).rejects.toThrow();
  expect((await fetch(own)).ok).toBe(true);
});

test("a source that is none, or that nothing here plays, is an error at once", async () => {
  const { kernel, heard } = createTestPlayer();
  kernel.load();
  expect(heard("error")).toMatchObject([{ details: 107, reason: "url empty", fatal: true }]);
  createTestPlayer({ src: film, audioEnabled: false, videoEnabled: false });
});

test("after the end of a kernel nothing is requested or reported any more", async () => {
  const { kernel, video, heard } = createTestPlayer({ src: `${film}?gone`, nativeFirst: true });
  kernel.load();
  await video.play();
  kernel.destroy();
  const reports = heard("report").length;
  const requests = requestsFromNow("gone");
  await new Promise((resolve) => setTimeout(resolve, 1200));
  expect(heard("report")).toHaveLength(reports);
  expect(requests).toEqual([]);
  expect(video.getAttribute("src")).toBeNull();
});

test.each<[string, object, KernelOptions?]>([
  ["film-hevc.mkv", { details: 108, reason: "no decoder for the pictures: V_MPEGH/ISO/HEVC" }],
  ["film-mpeg2.ts", { details: 108, reason: "no decoder for the pictures" }],
  ["film-hevc-late.ts", { details: 108 }, { wasmDecoderEnabled: false }],
  ["film-mpeg4.mp4", { details: 102, reason: "video codec unsupported" }],
  ["film-hevc-protected.mp4", { reason: "protected hevc can't be decoded by this browser" }],
])(
  "%s, whose pictures nobody can decode, is an error that says so",
  async (name, error, options) => {
    const { kernel, video, heard } = createTestPlayer(options);
    kernel.load(mediaAddress(name));
    video.play().catch(() => undefined);
    await expect.poll(() => heard("error")).toMatchObject([error]);
    // Else the sound would go on.
    expect(video.paused || video.readyState === video.HAVE_NOTHING).toBe(true);
  },
);
