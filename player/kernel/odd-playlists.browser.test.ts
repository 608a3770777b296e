import { inlined, withSoundApart } from "#player/testing/inline-playlist";
import { testBeside as test } from "#player/testing/kernel-player";
import { secondAt } from "#player/testing/worker-player";
import { mediaAddress, withFaults } from "#testing/browser";

const target = "#EXT-X-TARGETDURATION:2";

/** Fragments of two seconds out of a test playlist. */
const fragments = (folder: string, ending: string, from = 0, to = 4) =>
  Array.from({ length: to - from + 1 }, (_, i) => [
    "#EXTINF:2 ,",
    mediaAddress(`${folder}/index${from + i}.${ending}?token=a/b`),
  ]).flat();

const map = (folder: string) => `#EXT-X-MAP:URI="${mediaAddress(`${folder}/init.mp4`)}"`;
const key = `#EXT-X-KEY:METHOD=AES-128,URI="${mediaAddress("hls-keys/key-0")}",IV=0x1`;

test.for([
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
      target,
      map("hls-fmp4"),
      ...fragments("hls-fmp4", "m4s", 0, 1),
      "#EXT-X-DISCONTINUITY",
      map("hls-fmp4-small"),
      ...fragments("hls-fmp4-small", "m4s", 2),
      "#EXT-X-ENDLIST",
    ),
  ],
  [
    "Opus between its AAC",
    inlined(
      target,
      ...[0, 1, 2, 3, 4].flatMap((sn) => {
        const folder = sn === 1 || sn === 2 ? "hls-opus" : "hls-fmp4";
        return ["#EXT-X-DISCONTINUITY", map(folder), ...fragments(folder, "m4s", sn, sn)];
      }),
      "#EXT-X-ENDLIST",
    ),
  ],
  ["no mark at its end", inlined(target, "#EXT-X-PLAYLIST-TYPE:VOD", ...fragments("hls-ts", "ts"))],
])(
  "a film with %s plays to its end, and seeks to the right picture",
  async ([, source], { expect, createTestPlayer }) => {
    const { kernel, video, heard } = createTestPlayer({ box: "hls" });
    kernel.load(source);
    await expect.poll(() => video.readyState).toBeGreaterThan(2);
    expect(video.duration).toBeCloseTo(10, 0);
    expect(await secondAt(video, 7.5)).toBe(7);
    expect(await secondAt(video, 1.5)).toBe(1);
    video.currentTime = 9.5;
    await video.play();
    await expect.poll(() => video.ended).toBe(true);
    expect(heard("error")).toEqual([]);
  },
);

test.for<[place: string, missing: number[]]>([
  ["beginning", [0, 1]],
  ["middle", [1, 2, 3]],
  ["end", [3, 4]],
])(
  "a film whose playlist says that its %s is missing plays all else",
  async ([, missing], { expect, createTestPlayer }) => {
    const fragmentAt = (index: number) => {
      const fragment = fragments("hls-ts", "ts", index, index);
      if (!missing.includes(index)) return fragment;
      return ["#EXT-X-GAP", "#EXTINF:2,", mediaAddress("hls-ts/nothing.ts", { status: 403 })];
    };
    const { kernel, video, heard } = createTestPlayer({ box: "hls" });
    kernel.load(inlined(target, ...[0, 1, 2, 3, 4].flatMap(fragmentAt), "#EXT-X-ENDLIST"));
    await video.play();
    await expect.poll(() => video.ended).toBe(true);
    video.currentTime = 2 * (missing[0] ?? 0) + 1;
    await video.play();
    await expect.poll(() => video.ended).toBe(true);
    expect(heard("error")).toEqual([]);
  },
);

test("a film begins before what is missing, though nothing can be played yet when that is found", async ({
  expect,
  createTestPlayer,
}) => {
  const stream = (url: string) => (url.includes("sound0") ? withFaults(url, { delay: 1500 }) : url);
  const { kernel, video } = createTestPlayer({ box: "hls", preprocessUrl: { stream } });
  const pictures = [0, 1, 2, 3, 4].flatMap((sn) => [
    ...(sn === 1 ? ["#EXT-X-GAP"] : []),
    "#EXTINF:2,",
    mediaAddress(`hls-levels/small${sn}.ts`),
  ]);
  kernel.load(withSoundApart(inlined(target, ...pictures, "#EXT-X-ENDLIST"), 5));
  await video.play();
  await expect.poll(() => video.played.length).toBeGreaterThan(0);
  expect(video.played.start(0)).toBeLessThan(2);
});

test("a film is as long as its pictures where its sound ends before them", async ({
  expect,
  createTestPlayer,
}) => {
  // They would tell by themselves once they are there.
  const stream = (url: string) =>
    /index[1-4]/.test(url) ? withFaults(url, { delay: 60_000 }) : url;
  const { kernel, video } = createTestPlayer({ box: "hls", preprocessUrl: { stream } });
  const pictures = inlined(target, ...fragments("hls-ts", "ts"), "#EXT-X-ENDLIST");
  kernel.load(withSoundApart(pictures, 2));
  await expect.poll(() => video.duration).toBeCloseTo(10, 0);
});

test("a film goes on when it lacks the pictures that those of the wanted time build on", async ({
  expect,
  createTestPlayer,
}) => {
  const stream = (url: string) =>
    url.includes("index3.ts") ? withFaults(url, { status: 404 }) : url;
  const { kernel, video, heard } = createTestPlayer({ preprocessUrl: { stream }, retryDelay: 1 });
  kernel.load(mediaAddress("hls-sparse/index.m3u8"), { startFromSec: 8.5 });
  await video.play();
  await expect.poll(() => video.ended).toBe(true);
  expect(heard("error")).toEqual([]);
});

test("a key that can't be had doesn't matter once the viewer is elsewhere", async ({
  expect,
  createTestPlayer,
}) => {
  const lost = mediaAddress("hls-keys/key-0", { delay: 1000, status: 500, times: 1 });
  const stream = (url: string) => withFaults(url, { delay: 700 });
  const options = { box: "hls", keyLoadingMaxRetry: 0, preprocessUrl: { stream } } as const;
  const { kernel, video, heard } = createTestPlayer(options);
  const film = inlined(
    target,
    ...fragments("hls-ts", "ts", 0, 1),
    "#EXT-X-DISCONTINUITY",
    `#EXT-X-KEY:METHOD=AES-128,URI="${lost}"`,
    ...fragments("hls-keys", "ts", 2, 2),
    "#EXT-X-ENDLIST",
  );
  kernel.load(film, { startFromSec: 2.5 });
  await expect.poll(() => video.readyState).toBeGreaterThan(2);
  video.currentTime = 0.5;
  await video.play();
  await expect.poll(() => video.ended).toBe(true);
  expect(heard("error")).toEqual([]);
});

test("a playlist whose pictures can't be read is refused, not played as sound alone", async ({
  expect,
  createTestPlayer,
}) => {
  const { kernel, heard } = createTestPlayer();
  kernel.load(mediaAddress("hls-vp9/index.m3u8"));
  await expect.poll(() => heard("error")).toMatchObject([{ type: "mediaError" }]);
});

test("sound without pictures plays, though its level names it as a track too", async ({
  expect,
  createTestPlayer,
}) => {
  const address = mediaAddress("hls-levels/sound.m3u8");
  const { kernel, video, heard } = createTestPlayer({ box: "hls" });
  const manifest = inlined(
    `#EXT-X-MEDIA:TYPE=AUDIO,GROUP-ID="a",NAME="English",DEFAULT=YES,URI="${address}"`,
    '#EXT-X-STREAM-INF:BANDWIDTH=96000,CODECS="mp4a.40.2",AUDIO="a"',
    address,
  );
  kernel.load(manifest, { startFromSec: 9 });
  await video.play();
  await expect.poll(() => video.ended).toBe(true);
  expect(heard("error")).toEqual([]);
});
