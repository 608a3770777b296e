import { beforeAll, expect, inject, test, vi } from "vitest";
import { playerSettings } from "#player/base";
import { createTestPlayer, type TestPlayer } from "#player/testing/kernel-player";
import { serveQrxLibrary } from "#player/testing/qrx-library";
import { secondAt } from "#player/testing/worker-player";
import { mediaAddress, mediaRequests, secondOfColour, withFaults } from "#testing/browser";

beforeAll(() => {
  playerSettings.decoderUrl = `${inject("webService").staticAddress}/decoders/`;
});

/** Shows the canvas, as a page that has a player does, and tells the second that it shows. */
function watchCanvas({ kernel }: TestPlayer): () => number | undefined {
  let shown: HTMLCanvasElement | undefined;
  kernel.on("videoRendererChange", (change) => {
    shown = change?.canvas;
    if (!shown) return;
    shown.style.cssText = "width: 640px; height: 360px";
    document.body.append(shown);
  });
  return () => {
    if (!shown) return undefined;
    const copy = new OffscreenCanvas(shown.width, shown.height).getContext("2d");
    copy?.drawImage(shown, 0, 0);
    const [red = 0, green = 0, blue = 0, alpha] = copy?.getImageData(20, 20, 1, 1).data ?? [];
    return alpha ? secondOfColour(red, green, blue) : undefined;
  };
}

test("a film that the element can't decode plays to its end, with sound and pictures", async () => {
  const player = createTestPlayer();
  const secondShown = watchCanvas(player);
  const { kernel, video, heard } = player;
  kernel.load(`${mediaAddress("film-hevc.mp4")}?canvas`);
  await expect.poll(secondShown).toBe(0);
  await video.play();
  await expect.poll(() => video.currentTime).toBeGreaterThan(2.3);
  video.pause();
  await expect.poll(secondShown).toBe(Math.floor(video.currentTime));
  const requests = await mediaRequests("canvas");
  for (const sec of [7.5, 1.5, 9.2]) {
    video.currentTime = sec;
    await expect.poll(secondShown).toBe(Math.floor(sec));
  }
  expect(video.paused).toBe(true);
  await video.play();
  await expect.poll(() => video.ended).toBe(true);
  expect(secondShown()).toBe(9);
  expect(await mediaRequests("canvas")).toHaveLength(requests.length);
  expect(heard("error")).toEqual([]);
});

test("a film in fragments that no index lists shows its pictures too", async () => {
  const player = createTestPlayer();
  const secondShown = watchCanvas(player);
  player.kernel.load(mediaAddress("film-hevc-fragments.mp4", { rate: 500_000 }));
  await expect.poll(secondShown).toBe(0);
  await player.video.play();
  await expect.poll(secondShown).toBeGreaterThan(1);
  expect(player.heard("error")).toEqual([]);
});

test("where a film has sound alone its first picture shows, or its last", async () => {
  const player = createTestPlayer();
  const secondShown = watchCanvas(player);
  const { kernel, video, heard } = player;
  kernel.load(mediaAddress("film-hevc-late.ts"));
  await expect.poll(secondShown).toBe(3);
  await expect.poll(() => video.duration).toBeLessThan(14);
  for (const [sec, shown] of [
    [12.9, 9],
    [1.3, 3],
  ]) {
    video.currentTime = sec;
    await expect.poll(secondShown).toBe(shown);
  }
  await video.play();
  await expect.poll(secondShown).toBeGreaterThan(3);
  video.currentTime = 12.5;
  await expect.poll(() => video.ended).toBe(true);
  await expect.poll(secondShown).toBe(9);
  expect(heard("error")).toEqual([]);
});

test.each([
  ["that no browser plays", "film-hevc-pcm.mov"],
  ["that ends early", "film-hevc-half-heard.mp4"],
])("a film with sound %s shows its pictures to the last", async (_, name) => {
  const player = createTestPlayer();
  const secondShown = watchCanvas(player);
  const { kernel, video, heard } = player;
  kernel.load(mediaAddress(name));
  await expect.poll(secondShown).toBe(0);
  video.currentTime = 7.5;
  await expect.poll(secondShown).toBe(7);
  await video.play();
  await expect.poll(() => video.ended).toBe(true);
  expect(secondShown()).toBe(9);
  expect(heard("error")).toEqual([]);
});

test("who goes back gets the sound again that the browser has dropped", async () => {
  const addBuffer = vi.spyOn(MediaSource.prototype, "addSourceBuffer");
  const player = createTestPlayer();
  const secondShown = watchCanvas(player);
  const { kernel, video, heard } = player;
  kernel.load(mediaAddress("film-hevc.mp4"));
  await expect.poll(secondShown).toBe(0);
  await expect.poll(() => video.buffered.length && video.buffered.end(0)).toBeGreaterThan(9.9);
  video.currentTime = 8.5;
  await expect.poll(secondShown).toBe(8);
  // As with a long film, whose sound is more than a browser keeps. The decoder still has all pictures.
  addBuffer.mock.results[0]?.value.remove(0, 5);
  await expect.poll(() => video.buffered.start(0)).toBeGreaterThan(4);
  video.currentTime = 1.5;
  await expect.poll(() => video.seeking).toBe(false);
  await expect.poll(secondShown).toBe(1);
  await video.play();
  await expect.poll(secondShown).toBe(2);
  expect(heard("error")).toEqual([]);
});

test.each([
  ["an encrypted playlist", "hls-hevc-keys", [0, 7.5]],
  ["a playlist whose fragments mostly have no key picture", "hls-sparse-hevc", [0, 7.5, 2.5, 4.5]],
])("%s shows its pictures too", async (_, name, times) => {
  const player = createTestPlayer({ box: "hls" });
  const secondShown = watchCanvas(player);
  player.kernel.load(mediaAddress(`${name}/index.m3u8`));
  for (const sec of times) {
    player.video.currentTime = sec;
    await expect.poll(secondShown).toBe(Math.floor(sec));
  }
  expect(player.heard("error")).toEqual([]);
});

test("a film whose sound alone the element would play moves to the canvas", async () => {
  const player = createTestPlayer({ nativeFirst: true });
  const secondShown = watchCanvas(player);
  player.kernel.load(mediaAddress("film-hevc.mp4"));
  await expect.poll(secondShown).toBe(0);
  expect(player.heard("error")).toEqual([]);
});

test("whoever chooses the level that plays already keeps its pictures", async () => {
  const player = createTestPlayer({ box: "hls" });
  const secondShown = watchCanvas(player);
  const { kernel, video, heard } = player;
  kernel.load(mediaAddress("hls-mixed/hevc.m3u8"));
  await expect.poll(secondShown).toBe(0);
  await expect.poll(() => heard("loadEnd")).toHaveLength(1);
  kernel.currentLevel = 0;
  video.currentTime = 3.5;
  await expect.poll(secondShown).toBe(3);
});

test("a film of raw pictures plays to its end, also one of odd size", async () => {
  const player = createTestPlayer();
  const secondShown = watchCanvas(player);
  const { kernel, video, heard } = player;
  kernel.load(mediaAddress("film_333x181_5.yuv"));
  await expect.poll(secondShown).toBe(0);
  for (const sec of [7.5, 1.5]) {
    video.currentTime = sec;
    await expect.poll(secondShown).toBe(Math.floor(sec));
  }
  await video.play();
  await expect.poll(() => video.currentTime).toBeGreaterThan(3.5);
  expect(secondShown()).toBeGreaterThanOrEqual(3);
  video.currentTime = 9.2;
  await expect.poll(() => video.ended).toBe(true);
  expect(secondShown()).toBe(9);
  expect(heard("error")).toEqual([]);
});

test("a stream that changes to a codec of the element goes back to it", async () => {
  const player = createTestPlayer();
  const secondShown = watchCanvas(player);
  const { kernel, video, heard } = player;
  kernel.load(mediaAddress("hls-mixed/index.m3u8"));
  // Read as far as the change, it begins anew, and still waits for the viewer.
  await expect.poll(() => heard("videoRendererChange").length).toBeGreaterThan(1);
  await expect.poll(secondShown).toBe(0);
  expect(video.paused).toBe(true);
  await video.play();
  await expect.poll(() => video.currentTime).toBeGreaterThan(5.2);
  expect(heard("videoRendererChange").at(-1)).toMatchObject({ type: "video" });
  expect(await secondAt(video, 6.5)).toBe(6);
  const { currentTime } = video;
  kernel.seekToPrevFrame();
  expect(video.currentTime).toBeLessThan(currentTime);
  expect(heard("error")).toEqual([]);
});

test("a level of the element's shows its picture after one on the canvas, and the other way round", async () => {
  const player = createTestPlayer({ box: "hls", adaptive: false });
  const secondShown = watchCanvas(player);
  const { kernel, video, heard } = player;
  const playlist = [
    "#EXTM3U",
    "#EXT-X-STREAM-INF:BANDWIDTH=100000",
    mediaAddress("hls-mixed/hevc.m3u8"),
    "#EXT-X-STREAM-INF:BANDWIDTH=900000",
    mediaAddress("hls-ts/index.m3u8"),
  ].join("\n");
  kernel.load(`data:application/vnd.apple.mpegurl,${encodeURIComponent(playlist)}`);
  await expect.poll(secondShown).toBe(0);
  kernel.currentLevel = 1;
  await expect.poll(() => video.videoWidth).toBe(640);
  expect(await secondAt(video, 3.5)).toBe(3);
  kernel.currentLevel = 0;
  video.currentTime = 1.5;
  await expect.poll(secondShown).toBe(1);

  kernel.stopLoad();
  kernel.currentLevel = 1;
  kernel.resume();
  await expect.poll(() => kernel.getMediaInfo()).toMatchObject({ videoCodecType: "h264" });
  const renderer = () => heard("videoRendererChange").at(-1);
  expect(renderer()).toMatchObject({ type: "video" });

  video.pause();
  kernel.currentLevel = 0;
  await expect.poll(renderer).toMatchObject({ type: "canvas" });
  kernel.currentLevel = 1;
  kernel.stopLoad();
  video.play().catch(() => undefined);
  await expect.poll(renderer).toMatchObject({ type: "video" });
  expect(heard("error")).toEqual([]);
});

test("playback on the canvas gets over a gap that it stands right before", async () => {
  const stream = (url: string) => (url.includes("hevc1") ? withFaults(url, { status: 404 }) : url);
  const player = createTestPlayer({ preprocessUrl: { stream }, retryDelay: 1 });
  const secondShown = watchCanvas(player);
  const { kernel, video, heard } = player;
  kernel.load(mediaAddress("hls-mixed/hevc.m3u8"));
  await expect.poll(secondShown).toBe(0);
  await expect.poll(() => video.buffered.length).toBe(2);
  await video.play();
  video.currentTime = video.buffered.end(0);
  await expect.poll(secondShown).toBeGreaterThan(3);
  expect(heard("error")).toEqual([]);
});

test("a film that began in the element plays on when the canvas takes over", async () => {
  const player = createTestPlayer({ box: "hls", adaptive: false });
  const secondShown = watchCanvas(player);
  const { kernel, video, heard } = player;
  const fragments = [0, 1, 2, 3, 4].map((n) =>
    // The element would end without pictures, but never goes on without them.
    mediaAddress(`hls-mixed/hevc${n}.ts`, n === 4 ? { delay: 8000 } : {}),
  );
  const playlist = ["#EXTM3U", "#EXT-X-TARGETDURATION:2", ...fragments, "#EXT-X-ENDLIST"]
    .join("\n")
    .replaceAll("http:", "#EXTINF:2,\nhttp:");
  const inline = (text: string) => `data:application/vnd.apple.mpegurl,${encodeURIComponent(text)}`;
  const representation = [mediaAddress("hls-ts/index.m3u8"), inline(playlist)].map(
    (url, index) => ({
      url,
      bandwidth: 20_000 * (index + 1),
    }),
  );
  kernel.load({ adaptationSet: { representation } });
  await video.play();
  kernel.currentLevel = 1;
  await expect.poll(() => video.currentTime).toBeGreaterThan(2.3);
  video.pause();
  await expect.poll(secondShown).toBe(Math.floor(video.currentTime));
  expect(heard("error")).toEqual([]);
});

test("a codec of the maker's needs the maker's library, which its addresses vouch for", async () => {
  const data = await (await fetch(mediaAddress("film.hevc"))).blob();
  const film = new File([data], "film.qrx4");
  const without = createTestPlayer();
  without.kernel.load(film);
  await expect.poll(() => without.heard("error")).toHaveLength(1);
  expect(without.heard("error")).toMatchObject([{ type: "networkError", details: 16, code: 1604 }]);

  const player = createTestPlayer({ videoDecUrls: { qrx4: await serveQrxLibrary() } });
  const secondShown = watchCanvas(player);
  player.kernel.load(film);
  await expect.poll(secondShown).toBe(0);
  player.video.currentTime = 3.5;
  await expect.poll(secondShown).toBe(3);
  expect(player.heard("error")).toEqual([]);
});
