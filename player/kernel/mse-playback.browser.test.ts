import { expect, test, vi } from "vitest";
import { DefaultLogger } from "#logging";
import { EngineConstants } from "#player/base";
import { flvTag } from "#player/testing/flv-writer";
import { createTestPlayer } from "#player/testing/kernel-player";
import { secondAt, timeShown } from "#player/testing/worker-player";
import { mediaAddress, mediaRequests, requestsFromNow, withFaults } from "#testing/browser";
import { FlvKeyDetector } from "./stream/flv-key-detector.ts";

const MEBIBYTE = 1024 * 1024;

/** The requests for an address that holds the text, as "start-end" of their ranges. */
async function rangesOf(text: string): Promise<string[]> {
  return (await mediaRequests(text)).map(({ range = "" }) => range.replace("bytes=", ""));
}

const rest = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

test.each([
  ["reel.mp4", 43],
  ["reel-late-index.mp4", 43],
  ["film-fragments.mp4", 5],
  ["reel.flv", 43],
  ["reel-unlisted.flv", 43],
  ["film.ts", 5],
  ["film.ivf", 5],
])("%s shows the right picture at second %s, and plays to its end", async (name, second) => {
  const { kernel, video, heard } = createTestPlayer();
  kernel.load(mediaAddress(name));
  await expect.poll(() => video.readyState).toBeGreaterThan(2);
  expect(video.currentSrc).toMatch(/^blob:/);
  // Some of these files have no index: what has come can be shown, and no more.
  await expect.poll(() => video.buffered.end(0)).toBeGreaterThan(9.5);
  expect(await secondAt(video, 0.5)).toBe(0);
  expect(await secondAt(video, second + 0.5)).toBe(second % 10);
  expect(await secondAt(video, 2.5)).toBe(2);
  video.currentTime = (name.startsWith("reel") ? 60 : 10) - 0.5;
  await video.play();
  await expect.poll(() => video.ended).toBe(true);
  expect(heard("error")).toEqual([]);
});

test.each([
  ["a transport stream", () => mediaAddress("reel.ts")],
  [
    "an FLV film that can't be read there",
    async () => {
      const film = await (await fetch(mediaAddress("reel-unlisted.flv"))).bytes();
      return new File([film.slice(0, 8 * MEBIBYTE), new Uint8Array(64 * MEBIBYTE)], "reel.flv");
    },
  ],
])("%s goes on where it was when it is sent to what hasn't come yet", async (_, findSource) => {
  const { kernel, video, heard } = createTestPlayer();
  kernel.load(await findSource());
  await video.play();
  await expect.poll(() => video.currentTime).toBeGreaterThan(4);
  const { currentTime } = video;
  video.currentTime = 55;
  await expect.poll(() => video.currentTime).toBeLessThan(55);
  // Elements tell of their time now and then, on a busy machine rarely.
  expect(video.currentTime).toBeGreaterThan(1);
  await expect.poll(() => video.currentTime).toBeGreaterThan(currentTime + 1);
  expect(video.currentTime).toBeLessThan(50);
  expect(heard("error")).toEqual([]);
});

test("an MP4 may have more media data, also none, between its media and its index", async () => {
  const film = await (await fetch(mediaAddress("film-sparse.mp4"))).bytes();
  const index = new TextDecoder("latin1").decode(film).lastIndexOf("moov") - 4;
  const mediaData = (size: number) => {
    const box = new Uint8Array(size);
    new DataView(box.buffer).setUint32(0, size);
    new TextEncoder().encodeInto("mdat", box.subarray(4));
    return box;
  };
  const between = [8, 200_000, 8, 500, 300_000].map(mediaData);
  const { kernel, video, heard } = createTestPlayer();
  kernel.load(new File([film.slice(0, index), ...between, film.slice(index)], "film.mp4"));
  expect(await secondAt(video, 7.5)).toBe(7);
  expect(video.currentSrc).toMatch(/^blob:/);
  expect(heard("error")).toEqual([]);
});

test("an FLV film that was changed is entered where its key pictures are, not where it lists them", async () => {
  const film = await (await fetch(mediaAddress("reel.flv"))).bytes();
  // Behind the first tag comes another one.
  const first = 13 + 15 + (new DataView(film.buffer).getUint32(13) & 0xffffff);
  const parts = [film.slice(0, first), flvTag(18, 0, new Uint8Array(5000)), film.slice(first)];
  const { kernel, video, heard } = createTestPlayer();
  kernel.load(new File(parts, "reel.flv"));
  await expect.poll(() => video.readyState).toBeGreaterThan(2);
  expect(await secondAt(video, 43.5)).toBe(3);
  expect(await secondAt(video, 28.5)).toBe(8);
  expect(heard("error")).toEqual([]);
});

test("an FLV film without a list is entered far in front of the wanted time if need be", async () => {
  const film = await (await fetch(mediaAddress("reel-unlisted.flv"))).bytes();
  const [, ...keys] = new FlvKeyDetector(DefaultLogger).append(film);
  for (const { start } of keys) film[start + 11] = 0x27;
  const { kernel, video, heard } = createTestPlayer();
  kernel.load(new File([film], "reel.flv"));
  await expect.poll(() => video.readyState).toBeGreaterThan(2);
  expect(await secondAt(video, 43.5)).toBe(3);
  expect(heard("error")).toEqual([]);
});

test("an FLV film of sound alone is entered near the wanted time, though its header promises pictures", async () => {
  const film = await (await fetch(mediaAddress("tone.flv"))).bytes();
  film[4] = 5;
  const { kernel, video, heard } = createTestPlayer();
  kernel.load(new File([film], "tone.flv"), { startFromSec: 150 });
  await expect.poll(() => video.buffered.length && video.buffered.start(0)).toBeGreaterThan(135);
  expect(heard("error")).toEqual([]);
});

test("an MP4 shows each picture from the moment on at which the element by itself does", async () => {
  const { kernel, video } = createTestPlayer();
  kernel.load(mediaAddress("film.mp4"));
  await expect.poll(() => video.readyState).toBeGreaterThan(2);
  expect([await secondAt(video, 6.995), await secondAt(video, 7.005)]).toEqual([6, 7]);
  expect(video.duration).toBeCloseTo(10, 3);
});

test("a film is loaded part by part, and no further than it is needed", async () => {
  const { kernel, video } = createTestPlayer();
  kernel.load(`${mediaAddress("reel.mp4")}?lazy`);
  await expect.poll(() => video.readyState).toBeGreaterThan(2);
  const ahead = () => (video.buffered.length ? video.buffered.end(0) : 0);
  await expect.poll(ahead).toBeGreaterThan(12);
  let asked: string[] = [];
  for (let before = -1; asked.length !== before; asked = await rangesOf("lazy")) {
    before = asked.length;
    await rest(1000);
  }
  expect(asked.slice(0, 2)).toEqual([`0-${MEBIBYTE - 1}`, `${MEBIBYTE}-${2 * MEBIBYTE - 1}`]);
  expect(ahead()).toBeLessThan(32);
  await video.play();
  video.playbackRate = 8;
  await expect.poll(async () => (await rangesOf("lazy")).length).toBeGreaterThan(asked.length);
});

test("a film that an edit list cuts short is over there, and the rest isn't loaded", async () => {
  const { kernel, video, heard } = createTestPlayer();
  kernel.load(mediaAddress("reel-cut.mp4", { rate: 3_000_000 }));
  await video.play();
  await expect.poll(() => video.ended).toBe(true);
  expect(video.duration).toBeCloseTo(5.5, 1);
  expect(timeShown(video)).toBeCloseTo(5.48);
  expect((await rangesOf("reel-cut.mp4")).length).toBeLessThan(10);
  expect(heard("error")).toEqual([]);
});

test("a film that waits to be played isn't moved on while its first picture takes long", async () => {
  const { kernel, video } = createTestPlayer();
  Object.defineProperty(video, "readyState", { get: () => HTMLMediaElement.HAVE_METADATA });
  video.addEventListener("canplay", (event) => event.stopImmediatePropagation(), { capture: true });
  const onSeeking = vi.fn();
  video.addEventListener("seeking", onSeeking);
  kernel.load(mediaAddress("film.mp4"));
  await expect.poll(() => video.buffered.length && video.buffered.end(0)).toBeGreaterThan(9.5);
  await rest(EngineConstants.PLAY_STUCK_MS + 500);
  expect(onSeeking).not.toHaveBeenCalled();
});

test("of several quick seeks only the last place is buffered", async () => {
  const { kernel, video } = createTestPlayer();
  kernel.load(mediaAddress("reel.mp4"));
  await expect.poll(() => video.readyState).toBeGreaterThan(2);
  for (const sec of [55, 35, 50, 30, 45]) {
    video.currentTime = sec;
    await rest(15);
  }
  await expect.poll(() => video.seeking).toBe(false);
  expect(video.buffered).toHaveLength(1);
  expect(video.buffered.start(0)).toBeGreaterThan(43);
  expect(await secondAt(video, 45.5)).toBe(5);
});

test.each(["reel.mp4", "reel-late-index.mp4", "reel-unlisted.flv", "reel-recorded.flv"])(
  "%s begins where it is told to, and a position set before the data came counts",
  async (name) => {
    const { kernel, video } = createTestPlayer();
    kernel.load(`${mediaAddress(name)}?start`, { startFromSec: 31.5 });
    await expect.poll(() => video.readyState).toBeGreaterThan(2);
    expect(video.currentTime).toBeGreaterThan(30.5);
    expect(video.currentTime).toBeLessThan(31.6);
    for (const startFromSec of [undefined, 5]) {
      kernel.load(`${mediaAddress(name)}?start`, { startFromSec });
      video.currentTime = 42.5;
      await video.play();
      await expect.poll(() => video.currentTime).toBeGreaterThan(42.6);
      expect(video.currentTime).toBeLessThan(45);
    }
  },
);

test("what was stopped goes on where it is, as fast as before", async () => {
  const { kernel, video, heard } = createTestPlayer();
  kernel.load(mediaAddress("reel.mp4"));
  await video.play();
  video.playbackRate = 2;
  video.currentTime = 33.5;
  await expect.poll(() => video.seeking).toBe(false);
  video.pause();
  kernel.stopLoad();
  video.play().catch(() => undefined);
  await expect.poll(() => video.currentTime).toBeGreaterThan(33.6);
  expect(video.currentTime).toBeLessThan(40);
  expect([video.paused, video.playbackRate]).toEqual([false, 2]);
  expect(heard("error")).toEqual([]);
});

test("a seek counts while another level of a file is opened", async () => {
  const representation = ["low", "high"].map((name, index) => ({
    url: `${mediaAddress("reel.mp4", { delay: 200 })}&${name}`,
    qualityType: name,
    avgBitrate: 500 * (index + 1),
  }));
  const { kernel, video, heard } = createTestPlayer({ adaptive: false });
  kernel.load({ mediaType: 2, adaptationSet: [{ duration: 60_000, representation }] });
  await video.play();
  kernel.currentLevel = 1;
  video.currentTime = 45.5;
  await expect.poll(() => heard("levelSwitchPlaying")).toHaveLength(1);
  expect(video.currentTime).toBeGreaterThan(45);
  expect(await secondAt(video, 46.5)).toBe(6);
  expect(heard("error")).toEqual([]);
});

test("a file changes its level where it is, and goes on at a backup address", async () => {
  const address = (name: string) => `${mediaAddress("reel.mp4")}?level=${name}`;
  const representation = ["low", "high"].map((name, index) => ({
    url: address(name),
    backupUrl: [address(`${name}-backup`)],
    qualityType: name,
    avgBitrate: 500 * (index + 1),
  }));
  const stream = (url: string) => (url.endsWith("=high") ? withFaults(url, { status: 403 }) : url);
  const { kernel, video, heard } = createTestPlayer({
    adaptive: false,
    maxRetry: 0,
    preprocessUrl: { stream },
  });
  kernel.load({ mediaType: 2, adaptationSet: [{ duration: 60_000, representation }] });
  await video.play();
  video.currentTime = 33.5;
  await expect.poll(() => video.seeking).toBe(false);
  kernel.nextLevel = 1;
  await expect.poll(() => heard("levelSwitchPlaying")).toHaveLength(1);
  expect(await mediaRequests("high-backup")).not.toEqual([]);
  expect(kernel.currentLevel).toBe(1);
  expect([video.paused, video.currentTime > 32 && video.currentTime < 40]).toEqual([false, true]);
  expect(await secondAt(video, 36.5)).toBe(6);
  expect(heard("error")).toEqual([]);
});

/** One film as two levels, which answer so many ms late. */
function twoLevels(name: string, delays = [0, 300]) {
  const representation = delays.map((delay, index) => ({
    url: `${mediaAddress(name, { delay })}&run=${Math.random()}`,
    qualityType: `${index}`,
    avgBitrate: 500 * (index + 1),
  }));
  return { mediaType: 2, adaptationSet: [{ duration: 60_000, representation }] };
}

test("a level that is chosen right after the load begins where the load was told to", async () => {
  const { kernel, video } = createTestPlayer({ adaptive: false });
  kernel.load(twoLevels("reel.mp4"), { startFromSec: 31.5 });
  kernel.currentLevel = 1;
  await expect.poll(() => video.readyState).toBeGreaterThan(2);
  expect([kernel.currentLevel, Math.round(video.currentTime)]).toEqual([1, 31]);
});

test("a level may change while a seek waits for its first bytes", async () => {
  const { kernel, video } = createTestPlayer({ adaptive: false });
  const levels = twoLevels("reel.flv", [300, 0]);
  const { search } = new URL(levels.adaptationSet[0]?.representation[0]?.url ?? "");
  kernel.load(levels, { startFromSec: 31.5 });
  await expect.poll(async () => (await rangesOf(search)).at(-1)).toMatch(/^\d{8}-/);
  kernel.currentLevel = 1;
  await expect.poll(() => video.readyState).toBeGreaterThan(2);
  expect(Math.round(video.currentTime)).toBe(31);
});

test("who hears of a new level may play something else", async () => {
  const { kernel, video, heard } = createTestPlayer({ adaptive: false });
  const levels = twoLevels("reel.mp4");
  kernel.load(levels);
  await video.play();
  kernel.once("levelSwitching", () => kernel.load(mediaAddress("film.mp4")));
  kernel.nextLevel = 1;
  await expect.poll(() => Math.round(video.duration)).toBe(10);
  await rest(500);
  const { search } = new URL(levels.adaptationSet[0]?.representation[1]?.url ?? "");
  expect(await mediaRequests(search)).toEqual([]);
  expect(heard("error")).toEqual([]);
});

test("a recorded FLV film keeps its level: it can't be entered at a time stamp", async () => {
  const { kernel, video, heard } = createTestPlayer();
  kernel.load(twoLevels("reel.flv"));
  await video.play();
  video.playbackRate = 4;
  await expect.poll(() => video.currentTime).toBeGreaterThan(8);
  expect(heard("levelSwitching")).toEqual([]);
  expect(heard("error")).toEqual([]);
});

test("a local file plays through the pipeline, picture by picture", async () => {
  const data = await (await fetch(mediaAddress("reel.mp4"))).blob();
  const { kernel, video, heard } = createTestPlayer();
  kernel.load(new File([data], "reel.mp4"));
  await expect.poll(() => video.readyState).toBeGreaterThan(2);
  expect(kernel.totalVideoFrames).toBe(1500);
  kernel.seekByFrameIndex(1125);
  await expect.poll(() => video.seeking).toBe(false);
  expect(kernel.currentVideoFrame).toBe(1125);
  kernel.seekToPrevFrame();
  expect(kernel.currentVideoFrame).toBe(1124);
  expect(await secondAt(video, video.currentTime)).toBe(4);
  expect(heard("error")).toEqual([]);
});

test("one step back from the first picture that is loaded shows the one before", async () => {
  const addBuffer = vi.spyOn(MediaSource.prototype, "addSourceBuffer");
  const { kernel, video, heard } = createTestPlayer();
  kernel.load(mediaAddress("film.mp4"), { startFromSec: 5 });
  await expect.poll(() => video.readyState).toBeGreaterThan(2);
  kernel.seekToPrevFrame();
  // While media come in, this is often heard before the element tells of its seek.
  addBuffer.mock.results.at(-1)?.value.dispatchEvent(new Event("updateend"));
  await expect.poll(() => timeShown(video)).toBeCloseTo(4.96);
  expect(kernel.currentVideoFrame).toBe(124);
  expect(heard("error")).toEqual([]);
});

test("after the end of a kernel nothing is requested or left behind", async () => {
  const post = vi.spyOn(Worker.prototype, "postMessage");
  const { kernel, video } = createTestPlayer();
  kernel.load(mediaAddress("reel.mp4", { rate: 2_000_000 }));
  await expect.poll(() => video.readyState).toBeGreaterThan(2);
  kernel.destroy();
  const requests = requestsFromNow("rate=2000000");
  expect(post).toHaveBeenLastCalledWith({ cmd: "destroy" });
  expect(video.getAttribute("src")).toBeNull();
  await rest(1200);
  expect(requests).toEqual([]);
});

test.each(["reel.mp4", "reel-unlisted.flv"])(
  "%s goes on at the byte reached when it breaks off",
  async (name) => {
    const { kernel, video, heard } = createTestPlayer();
    kernel.load(mediaAddress(name, { cut: 300_000, times: 1 }));
    await expect.poll(() => video.readyState).toBeGreaterThan(2);
    await expect.poll(() => video.buffered.end(0)).toBeGreaterThan(3);
    expect((await rangesOf(`${name}?`)).slice(0, 2)).toEqual([
      `0-${MEBIBYTE - 1}`,
      `300000-${MEBIBYTE - 1}`,
    ]);
    expect(heard("error")).toEqual([]);
  },
);
