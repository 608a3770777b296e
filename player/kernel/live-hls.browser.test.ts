import { expect, test } from "vitest";
import { createTestPlayer } from "#player/testing/kernel-player";
import { cornerColourAt } from "#player/testing/worker-player";
import { liveFolder, mediaAddress, mediaRequests, secondOfColour } from "#testing/browser";

/** On air for two more seconds, with the film's second round just begun. */
const nearlyOver = () => ({ since: Date.now() - 5000, end: 7000 });

test.each([
  ["hls-short", 12],
  ["hls-levels", 11],
])("%s is followed at its edge until it ends", async (name, lastSecond) => {
  const folder = liveFolder(name, nearlyOver());
  const { kernel, video, heard } = createTestPlayer({ liveDelayFragNum: 1 });
  kernel.load(mediaAddress(`${folder}/index.m3u8`));
  await video.play();
  expect(video.duration).toBe(Number.POSITIVE_INFINITY);
  await expect.poll(() => video.currentTime).toBeGreaterThan(3);
  await expect.poll(() => video.ended, { timeout: 9000 }).toBe(true);
  const colour = await cornerColourAt(video, video.duration - 0.5);
  expect(secondOfColour(...colour)).toBe(lastSecond % 10);
  expect(heard("error")).toEqual([]);
  const asked = (await mediaRequests(folder)).map(({ path }) => path);
  const fragments = asked.filter((path) => path.endsWith(".ts"));
  expect(new Set(fragments).size).toBe(fragments.length);
});

test("a playlist that stands still is an error in the end", async () => {
  const folder = liveFolder("hls-short", { freeze: 0 });
  const { kernel, heard } = createTestPlayer({ levelNoUpdateRetry: 2 });
  kernel.load(mediaAddress(`${folder}/index.m3u8`));
  await expect.poll(() => heard("error"), { timeout: 5000 }).toMatchObject([{ details: 402 }]);
  expect(await mediaRequests(`${folder}/index.m3u8`)).toHaveLength(4);
});
