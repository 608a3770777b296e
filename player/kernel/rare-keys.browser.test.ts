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
  const shown = [0];
  const look: VideoFrameRequestCallback = (_, { mediaTime }) => {
    shown.push(mediaTime);
    video.requestVideoFrameCallback(look);
  };
  video.requestVideoFrameCallback(look);
  await video.play();
  kernel.nextLevel = 1;
  await expect.poll(() => heard("levelSwitchPlaying")).toHaveLength(1);
  const { currentTime } = video;
  expect(currentTime).toBeLessThan(5);
  await expect.poll(() => video.videoWidth).toBe(640);
  await expect.poll(() => video.buffered.end(video.buffered.length - 1)).toBeGreaterThan(9.5);
  expect(video.buffered.length).toBe(1);
  await expect.poll(() => shown.at(-1)).toBeGreaterThan(5.5);
  expect(Math.max(...shown.slice(1).map((sec, i) => sec - shown[i]))).toBeLessThan(1.5);
  for (const sec of [currentTime, 4.5, 8.5])
    expect(await secondAt(video, sec)).toBe(Math.floor(sec));
  expect(heard("error")).toEqual([]);
});

test("a level that takes over at a later key picture begins with one before", async ({
  expect,
  createTestPlayer,
}) => {
  localStorage.removeItem("vesk-abr");
  const asked: string[] = [];
  const stream = (url: string) => {
    const name = url.split("/").at(-1) ?? "";
    asked.push(name);
    if (name === "large1.ts" && asked.includes("large0.ts")) kernel.setAvailableAbrLevels([0]);
    return url;
  };
  const { kernel, video, heard } = createTestPlayer({ preprocessUrl: { stream } });
  const representation = ["small", "large"].map((name, index) => ({
    url: mediaAddress(`hls-sparse-levels/${name}.m3u8`),
    bandwidth: 20_000 + 80_000 * index,
  }));
  kernel.load({ adaptationSet: { representation } }, { startFromSec: 4.5 });
  await expect.poll(() => video.videoWidth).toBe(320);
  expect(asked).toContain("small0.ts");
  expect(await secondAt(video, 4.5)).toBe(4);
  expect(heard("error")).toEqual([]);
});
