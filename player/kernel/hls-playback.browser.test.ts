import { expect, test } from "vitest";
import { createTestPlayer } from "#player/testing/kernel-player";
import { cornerColourAt } from "#player/testing/worker-player";
import { mediaAddress, mediaRequests, secondOfColour } from "#testing/browser";

const colourAt = async (video: HTMLVideoElement, sec: number) =>
  secondOfColour(...(await cornerColourAt(video, sec)));

test.each(["hls-ts", "hls-fmp4", "hls-keys", "hls-levels"])(
  "%s plays to its end, and seeks to the right picture",
  async (name) => {
    const { kernel, video, heard } = createTestPlayer();
    kernel.load(mediaAddress(`${name}/index.m3u8`));
    await expect.poll(() => video.readyState).toBeGreaterThan(2);
    expect(video.currentSrc).toMatch(/^blob:/);
    expect(video.duration).toBeCloseTo(10, 0);
    expect(await colourAt(video, 0.5)).toBe(0);
    expect(await colourAt(video, 7.5)).toBe(7);
    expect(await colourAt(video, 3.5)).toBe(3);
    video.currentTime = 9.5;
    await video.play();
    await expect.poll(() => video.ended).toBe(true);
    expect(heard("error")).toEqual([]);
    expect((await mediaRequests(name)).length).toBeGreaterThan(5);
  },
);
