import { testBeside as test } from "#player/testing/kernel-player";
import { secondAt } from "#player/testing/worker-player";
import { mediaAddress } from "#testing/browser";

// Key pictures only at 0 and 5 s, while the fragments begin at about 0, 2, 4, 6 and 8 s.
test.for(["hls-sparse", "hls-sparse-fmp4", "hls-sparse-keys", "hls-sparse-levels"])(
  "%s shows the picture of any time, though most fragments have no key picture",
  async (name, { expect, createTestPlayer }) => {
    const { kernel, video, heard } = createTestPlayer();
    kernel.load(mediaAddress(`${name}/index.m3u8`), { startFromSec: 4.5 });
    await expect.poll(() => video.readyState).toBeGreaterThan(1);
    for (const sec of [4.5, 9.5, 2.5, 7.5, 5.5, 0.5])
      expect(await secondAt(video, sec)).toBe(Math.floor(sec));
    expect(heard("error")).toEqual([]);
  },
);

test("a level that is changed to goes on without a gap, wherever its key pictures lie", async ({
  expect,
  createTestPlayer,
}) => {
  const { kernel, video, heard } = createTestPlayer({ adaptive: false });
  kernel.load(mediaAddress("hls-sparse-levels/index.m3u8"));
  await expect.poll(() => video.buffered.length && video.buffered.end(0)).toBeGreaterThan(9.5);
  await video.play();
  kernel.nextLevel = 1;
  await expect.poll(() => heard("levelSwitchPlaying")).toHaveLength(1);
  const { currentTime } = video;
  expect(currentTime).toBeLessThan(5);
  await expect.poll(() => video.videoWidth).toBe(640);
  await expect.poll(() => video.buffered.end(video.buffered.length - 1)).toBeGreaterThan(9.5);
  expect(video.buffered.length).toBe(1);
  for (const sec of [currentTime, 4.5, 8.5])
    expect(await secondAt(video, sec)).toBe(Math.floor(sec));
  expect(heard("error")).toEqual([]);
});
