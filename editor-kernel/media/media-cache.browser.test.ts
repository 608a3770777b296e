import { afterEach, expect, onTestFinished, test, vi } from "vitest";
import { mediaAddress, mediaRequests } from "#testing/browser";
import { logger } from "../util/log.ts";
import type { MediaPlaySegment } from "../util/ranges.ts";
import { dropFilmAhead, readFilmAhead } from "./film-ahead.ts";
import { MediaCache, type MediaObject } from "./media-cache.ts";
import { MediaType } from "./media-cache-item.ts";

const { VIDEO_MEDIA_TYPE: VIDEO, AUDIO_MEDIA_TYPE: AUDIO, IMAGE_MEDIA_TYPE: IMAGE } = MediaType;
const files = new Map<string, Blob>();

function createPool(): MediaCache {
  const pool = new MediaCache(() => undefined, {
    async getFileBlob(path) {
      const file = files.get(path);
      if (!file) throw new Error(`${path} not found`);
      return file;
    },
  });
  onTestFinished(() => pool.destroy());
  return pool;
}

const segment = (start: number): MediaPlaySegment => ({
  start,
  clippedStart: 0,
  duration: 2,
  volume: 0,
  speed: 1,
});

const untilReady = (media: MediaObject) => expect.poll(() => media.getReady()).toBe(true);

function failuresOf(pool: MediaCache): string[] {
  const failed: string[] = [];
  pool.on("mediaObjectFatalError", ({ uuid }) => failed.push(uuid));
  return failed;
}

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test("holders of one span share an element, which the next holder of its address gets", async () => {
  const pool = createPool();
  const address = mediaAddress("film.mp4", { times: 1 });
  const first = pool.fetchMediaObject(address, VIDEO, segment(0));
  const second = pool.fetchMediaObject(address, VIDEO, segment(0));
  const other = pool.fetchMediaObject(address, VIDEO, segment(5));
  expect(second.uuid).toBe(first.uuid);
  expect(second.media).toBe(first.media);
  expect(other.media).not.toBe(first.media);
  await untilReady(first);

  pool.givebackMediaObject(first.uuid, segment(0));
  pool.givebackMediaObject(first.uuid, segment(7)); // Not held.
  expect(pool.fetchMediaObject(address, VIDEO, segment(9)).media).not.toBe(first.media);
  pool.givebackMediaObject(first.uuid, segment(0));
  const next = pool.fetchMediaObject(address, VIDEO, segment(12));
  expect(next.media).toBe(first.media);
  expect(next.uuid).not.toBe(first.uuid);
  expect(next.getReady()).toBe(true);
});

test("more films than a browser has connections to their server can wait at once", async () => {
  const pool = createPool();
  const run = Math.random();
  /** Milliseconds until all of them show a later picture. */
  const open = async (count: number) => {
    const begin = performance.now();
    const films = Array.from({ length: count }, (_, film) => {
      const address = mediaAddress(`reel-720p.mp4?film=${run}-${count}-${film}`);
      return pool.fetchMediaObject(address, VIDEO, segment(0));
    });
    for (const { media } of films) media.currentTime = 30;
    await expect.poll(() => films.every((film) => film.getReady())).toBe(true);
    return performance.now() - begin;
  };
  const few = await open(4);
  // Connections that are kept are taken away after some seconds.
  expect(await open(8)).toBeLessThan(3 * few + 3000);
});

test("a film that is read ahead goes to whoever shows it, and ends when another one is wanted", async () => {
  const pool = createPool();
  const create = vi.spyOn(document, "createElement");
  onTestFinished(() => create.mockRestore());
  const films = () => create.mock.results.map(({ value }) => value);
  const address = mediaAddress("film.mp4");
  readFilmAhead(address);
  const film = pool.fetchMediaObject(address, VIDEO, segment(0));
  expect(films()).toEqual([film.media]);
  await untilReady(film);
  // It belongs to the pool now.
  dropFilmAhead();
  expect(film.getReady()).toBe(true);

  readFilmAhead(address);
  const other = pool.fetchMediaObject(mediaAddress("film-silent.mp4"), VIDEO, segment(0));
  expect(films().map(({ src }) => src !== "")).toEqual([true, false, true]);
  await untilReady(other);
});

test("a video is ready at the player's threshold and tells so by its own name only", async () => {
  const pool = createPool();
  const changed = new Set<string>();
  pool.on("mediaObjectStateChanged", ({ uuid }) => changed.add(uuid));
  pool.setDataReadyState(HTMLMediaElement.HAVE_ENOUGH_DATA + 1);
  const media = pool.fetchMediaObject(mediaAddress("film.mp4"), VIDEO, segment(0));
  await expect.poll(() => media.media.readyState).toBe(4);
  expect(media.getReady()).toBe(false);
  expect(changed.size).toBe(0);

  pool.setDataReadyState(HTMLMediaElement.HAVE_CURRENT_DATA);
  expect(media.getReady()).toBe(true);
  media.media.currentTime = 3;
  expect(media.getReady(), "it still shows the old picture").toBe(false);
  await expect.poll(() => [...changed]).toEqual([media.uuid]);
  expect(media.getPts()).toBe(3);

  // On a busy machine the pictures come late, while the film plays on.
  await media.media.play();
  const late = class {
    timestamp = 2_500_000;
    close() {}
  };
  vi.stubGlobal("VideoFrame", late);
  expect(media.getPts()).toBeCloseTo(2.5);
});

test("local media play from the engine's files; a missing one is reported", async () => {
  const pool = createPool();
  files.set("a.png", await (await fetch(mediaAddress("picture.png"))).blob());
  files.set("a.mp4", await (await fetch(mediaAddress("film.mp4"))).blob());
  const failed = failuresOf(pool);
  const picture = pool.fetchMediaObject("a.png", IMAGE, segment(0));
  const film = pool.fetchMediaObject("a.mp4", VIDEO, segment(0));
  const missing = pool.fetchMediaObject("gone.png", IMAGE, segment(0));
  await Promise.all([untilReady(picture), untilReady(film)]);
  expect([picture.media.width, film.media.videoWidth]).toEqual([640, 640]);
  expect(missing.getReady()).toBe(false);
  expect(failed).toEqual([missing.uuid]);
});

test("a dead still picture is reported, and tried again by its next holder", async () => {
  const pool = createPool();
  const failed = failuresOf(pool);
  // Another address for each run: the server counts how often one was asked for.
  const run = `run=${Math.random()}`;
  const address = `${mediaAddress("picture.png", { status: 500, times: 1 })}&${run}`;
  const dead = pool.fetchMediaObject(address, IMAGE, segment(0));
  await expect.poll(() => failed).toEqual([dead.uuid]);
  expect([dead.getReady(), dead.hasFailed()]).toEqual([false, true]);

  pool.givebackMediaObject(dead.uuid, segment(0));
  await untilReady(pool.fetchMediaObject(address, IMAGE, segment(0)));
  expect(await mediaRequests(run)).toHaveLength(2);
});

test("a broken medium is tried again while somebody holds it, and leaves no object address", async () => {
  const pool = createPool();
  files.set("broken.png", new Blob(["no picture"]));
  const failed = failuresOf(pool);
  const create = vi.spyOn(URL, "createObjectURL");
  const revoke = vi.spyOn(URL, "revokeObjectURL");
  onTestFinished(() => [create, revoke].forEach((spy) => void spy.mockRestore()));
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout", "performance"] });

  const held = pool.fetchMediaObject("broken.png", IMAGE, segment(0));
  const left = pool.fetchMediaObject("broken.png", IMAGE, segment(5));
  pool.givebackMediaObject(left.uuid, segment(5));
  await expect.poll(() => failed.toSorted()).toEqual([held.uuid, left.uuid].toSorted());
  const [heldAddress, leftAddress] = [held.media.src, left.media.src];
  vi.advanceTimersByTime(6000);
  await expect.poll(() => held.media.src).not.toBe(heldAddress);
  expect(revoke.mock.calls).toEqual([[heldAddress]]);
  expect(left.media.src).toBe(leftAddress);
  expect(create).toHaveBeenCalledTimes(3);
});

test.each([
  ["film-hevc.mp4", false],
  ["film-mpeg4.mp4", false],
  ["film-mpeg4.mp4", true],
])(
  "of %s, which has no picture that can be shown, the sound is ready",
  async (name, isReadAhead) => {
    const address = mediaAddress(name);
    if (isReadAhead) {
      readFilmAhead(address);
      await new Promise((resolve) => setTimeout(resolve, 1000));
    }
    const pool = createPool();
    const film = pool.fetchMediaObject(address, VIDEO, segment(0));
    const sound = pool.fetchMediaObject(address, AUDIO, segment(0));
    await expect.poll(() => film.hasFailed()).toBe(true);
    await untilReady(sound);
    expect(film.getReady()).toBe(false);
  },
);

test("a film that can't be loaded is logged with its address", async () => {
  const log = vi.spyOn(logger, "e").mockImplementation(() => {});
  onTestFinished(() => log.mockRestore());
  const address = mediaAddress("film.mp4", { status: 404 });
  createPool().fetchMediaObject(address, VIDEO, segment(0));
  await expect.poll(() => log.mock.calls.join()).toContain(address);
});

test("free elements are dropped half an hour after the last one was given back", async () => {
  const pool = createPool();
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout", "performance"] });
  const minutes = (count: number) => vi.advanceTimersByTime(count * 60_000);
  const films = [0, 5].map((start) =>
    pool.fetchMediaObject(mediaAddress("film.mp4"), VIDEO, segment(start)),
  );
  const sources = () => films.map(({ media }) => media.hasAttribute("src"));
  for (const [index, { uuid }] of films.entries()) {
    pool.givebackMediaObject(uuid, segment(index * 5));
    minutes(29);
  }
  expect(sources()).toEqual([true, true]);
  minutes(2);
  expect(sources()).toEqual([false, false]);
});

test("a destroyed pool leaves no source, object address or listener", async () => {
  const pool = createPool();
  files.set("a.png", await (await fetch(mediaAddress("picture.png"))).blob());
  const revoke = vi.spyOn(URL, "revokeObjectURL");
  const picture = pool.fetchMediaObject("a.png", IMAGE, segment(0));
  const film = pool.fetchMediaObject(mediaAddress("film.mp4"), VIDEO, segment(0));
  await untilReady(picture);
  const { src } = picture.media;
  pool.destroy();
  expect(revoke).toHaveBeenCalledWith(src);
  for (const { media } of [picture, film]) expect(media.hasAttribute("src")).toBe(false);
  await expect.poll(() => film.media.networkState).toBe(HTMLMediaElement.NETWORK_EMPTY);
});
