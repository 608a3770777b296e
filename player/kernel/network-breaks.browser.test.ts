import { vi } from "vitest";
import { testBeside as test } from "#player/testing/kernel-player";
import { NetworkLine } from "#player/testing/network-line";
import type { LineState } from "#testing";
import { liveFolder, mediaAddress, withFaults } from "#testing/browser";

const loadedUntil = ({ buffered }: HTMLVideoElement) =>
  buffered.length > 0 ? buffered.end(buffered.length - 1) : 0;

test.for<[string, address: () => string]>([
  ["playlist", () => `${liveFolder("hls-short")}/index.m3u8`],
  ["stream", () => "live-flv/film.flv"],
])(
  "a live %s is taken up again after a break that its buffer doesn't bridge",
  async ([, address], { expect, createTestPlayer }) => {
    const line = new NetworkLine(mediaAddress(""));
    // Little is buffered so near the edge.
    const { kernel, video, heard } = createTestPlayer({ liveDelayFragNum: 1, defaultSpts: -1000 });
    kernel.load(line.address(address()));
    await video.play();
    await expect.poll(() => video.currentTime).toBeGreaterThan(0.5);
    await line.breakFor(8000);
    const isPlaying = async () => {
      const { currentTime } = video;
      await expect.poll(() => video.currentTime - currentTime).toBeGreaterThan(1);
    };
    // The first second may be what was left of before.
    for (let second = 0; second < 3; second++) await isPlaying();
    expect(heard("error")).toEqual([]);
  },
);

test.for<[string, LineState]>([
  ["reel-small.mp4", { isDown: true }],
  ["reel-small.mp4", { status: 503 }],
  ["reel-small.mp4", { status: 404 }],
  ["hls-small/index.m3u8", { isDown: true }],
  ["hls-small/index.m3u8", { status: 503 }],
  ["hls-small/index.m3u8", { status: 404 }],
])(
  "%s plays on with what it has after a break of its line, %o",
  async ([name, trouble], { expect, createTestPlayer }) => {
    const line = new NetworkLine(mediaAddress(""));
    // Less than half of the film comes before the break.
    const usual = { rate: 400_000 };
    await line.change(usual);
    const { kernel, video, heard } = createTestPlayer();
    kernel.load(line.address(name));
    await video.play();
    await expect.poll(() => loadedUntil(video)).toBeGreaterThan(10);
    await line.breakFor(3000, trouble, usual);
    const before = loadedUntil(video);
    await expect.poll(() => loadedUntil(video)).toBeGreaterThan(before + 3);
    expect(video.buffered.start(0)).toBeLessThan(0.1);
    expect(video.buffered.length).toBe(1);
    expect(heard("error")).toEqual([]);
  },
);

const usual = { rate: 400_000 };

/** A film that lies on two hosts, each with a line of its own. */
async function openOnTwoHosts(name: string) {
  const lines = [1, 2].map(() => new NetworkLine(mediaAddress("")));
  for (const line of lines) await line.change(usual);
  const [url = "", ...backupUrl] = lines.map((line) => line.address(name));
  const source = { adaptationSet: [{ duration: 60_000, representation: [{ url, backupUrl }] }] };
  return { lines, source };
}

test.for<[string, string, LineState]>([
  ["reel-small.mp4", "both", usual],
  ["reel-small.mp4", "the backup", { isDown: true }],
  ["hls-small/index.m3u8", "both", usual],
  ["hls-small/index.m3u8", "the backup", { isDown: true }],
])(
  "%s on two hosts that can't be reached for a moment plays on when %s can",
  async ([name, , after], { expect, createTestPlayer }) => {
    const { lines, source } = await openOnTwoHosts(name);
    const { kernel, video, heard } = createTestPlayer();
    kernel.load(source);
    await video.play();
    const breaks = [after, usual].map((state, i) => lines[i]?.breakFor(5000, undefined, state));
    await Promise.all(breaks);
    const { currentTime } = video;
    await expect.poll(() => loadedUntil(video)).toBeGreaterThan(currentTime + 10);
    expect(heard("error")).toEqual([]);
  },
);

test("a fragment that two hosts refuse ends the film", async ({ expect, createTestPlayer }) => {
  const { source } = await openOnTwoHosts("hls-fmp4-small/index.m3u8");
  // The header of the fragment comes before it is refused.
  const refusal = { status: 500, delay: 500 };
  const stream = (url: string) => (url.includes("index3") ? withFaults(url, refusal) : url);
  const { kernel, video, heard } = createTestPlayer({ maxRetry: 0, preprocessUrl: { stream } });
  kernel.load(source);
  await video.play();
  await expect.poll(() => heard("error")).toHaveLength(1);
});

test("a file goes on where it was when its host was silent for a while", async ({
  expect,
  createTestPlayer,
}) => {
  const { lines, source } = await openOnTwoHosts("reel-small.mp4");
  const { kernel, video } = createTestPlayer({ connectionTimeout: 4000 });
  kernel.load(source);
  await video.play();
  const onEmptied = vi.fn();
  video.addEventListener("emptied", onEmptied);
  await lines[0]?.breakFor(6000, { isSilent: true }, usual);
  const { currentTime } = video;
  await expect.poll(() => loadedUntil(video)).toBeGreaterThan(currentTime + 10);
  expect(onEmptied).not.toHaveBeenCalled();
});
