import { expect, test } from "vitest";
import { createTestPlayer } from "#player/testing/kernel-player";
import { cornerColourAt } from "#player/testing/worker-player";
import { mediaAddress, secondOfColour } from "#testing/browser";

const colourAt = async (video: HTMLVideoElement, sec: number) =>
  secondOfColour(...(await cornerColourAt(video, sec)));

/** A playlist without a file. Its addresses have to be absolute. */
const inlined = (...lines: string[]) =>
  `data:application/vnd.apple.mpegurl,${encodeURIComponent(["#EXTM3U", ...lines].join("\r\n"))}`;

const target = "#EXT-X-TARGETDURATION:2";

/** Fragments of two seconds out of a test playlist. */
const fragments = (folder: string, ending: string, from = 0, to = 4) =>
  Array.from({ length: to - from + 1 }, (_, i) => [
    "#EXTINF:2 ,",
    mediaAddress(`${folder}/index${from + i}.${ending}?token=a/b`),
  ]).flat();

const map = (folder: string) => `#EXT-X-MAP:URI="${mediaAddress(`${folder}/init.mp4`)}"`;
const key = `#EXT-X-KEY:METHOD=AES-128,URI="${mediaAddress("hls-keys/key-0")}",IV=0x1`;

test.each([
  ["an encrypted header", mediaAddress("hls-fmp4-keys/index.m3u8")],
  [
    "a clear header under a key that ends after it",
    inlined(
      target,
      key,
      map("hls-fmp4"),
      "#EXT-X-KEY:METHOD=NONE",
      ...fragments("hls-fmp4", "m4s"),
      "#EXT-X-ENDLIST",
    ),
  ],
  [
    "another header for its second half",
    inlined(
      ...[target, map("hls-fmp4"), ...fragments("hls-fmp4", "m4s", 0, 1)],
      ...["#EXT-X-DISCONTINUITY", map("hls-fmp4-small"), ...fragments("hls-fmp4-small", "m4s", 2)],
      "#EXT-X-ENDLIST",
    ),
  ],
  ["no mark at its end", inlined(target, "#EXT-X-PLAYLIST-TYPE:VOD", ...fragments("hls-ts", "ts"))],
])("a film with %s plays to its end, and seeks to the right picture", async (_, source) => {
  const { kernel, video, heard } = createTestPlayer({ box: "hls" });
  kernel.load(source);
  await expect.poll(() => video.readyState).toBeGreaterThan(2);
  expect(video.duration).toBeCloseTo(10, 0);
  expect(await colourAt(video, 7.5)).toBe(7);
  expect(await colourAt(video, 1.5)).toBe(1);
  video.currentTime = 9.5;
  await video.play();
  await expect.poll(() => video.ended).toBe(true);
  expect(heard("error")).toEqual([]);
});
