import { expect, test } from "vitest";
import { createTestPlayer } from "#player/testing/kernel-player";
import { NetworkLine } from "#player/testing/network-line";
import { liveFolder, mediaAddress } from "#testing/browser";

const loadedUntil = ({ buffered }: HTMLVideoElement) =>
  buffered.length > 0 ? buffered.end(buffered.length - 1) : 0;

const films = [
  { name: "reel-small.mp4", trouble: { isDown: true } },
  { name: "reel-small.mp4", trouble: { status: 503 } },
  { name: "hls-small/index.m3u8", trouble: { isDown: true } },
  { name: "hls-small/index.m3u8", trouble: { status: 503 } },
];

test("files and playlists play on with what they have after a break of their line", async () => {
  // They mostly wait for their network, and so can do it at the same time.
  const play = async ({ name, trouble }: (typeof films)[number]) => {
    const line = new NetworkLine(mediaAddress(""));
    // Less than half of the film comes before the break.
    const usual = { rate: 400_000 };
    await line.change(usual);
    const { kernel, video, heard } = createTestPlayer();
    kernel.load(line.address(name));
    await video.play();
    await expect.poll(() => video.currentTime).toBeGreaterThan(0.5);
    await line.breakFor(3000, trouble, usual);
    const before = loadedUntil(video);
    await expect.poll(() => loadedUntil(video)).toBeGreaterThan(before + 3);
    expect(video.buffered.start(0), name).toBeLessThan(0.1);
    expect(video.buffered.length, name).toBe(1);
    expect(heard("error"), name).toEqual([]);
  };
  await Promise.all(films.map(play));
});

test("live streams are taken up again after a break that their buffer doesn't bridge", async () => {
  const play = async (name: string) => {
    const line = new NetworkLine(mediaAddress(""));
    const { kernel, video, heard } = createTestPlayer();
    kernel.load(line.address(name));
    await video.play();
    await expect.poll(() => video.currentTime).toBeGreaterThan(0.5);
    await line.breakFor(12_000);
    const isPlaying = async () => {
      const { currentTime } = video;
      await expect.poll(() => video.currentTime - currentTime).toBeGreaterThan(1);
    };
    // The first second may be what was left of before.
    for (let second = 0; second < 3; second++) await isPlaying();
    expect(heard("error"), name).toEqual([]);
  };
  await Promise.all([`${liveFolder("hls-short")}/index.m3u8`, "live-flv/film.flv"].map(play));
});
