import { LiveShiftType } from "#player/base";
import { inlined } from "#player/testing/inline-playlist";
import { type TestPlayer, testBeside as test } from "#player/testing/kernel-player";
import { createProgramme, expectPictureAt, watchForJumps } from "#player/testing/live-programme";
import { NetworkLine } from "#player/testing/network-line";
import { secondAt } from "#player/testing/worker-player";
import { liveFolder, mediaAddress, mediaRequests, withFaults } from "#testing/browser";
import type { LevelTimeInfo } from "./source/level.ts";
import type { KernelSource } from "./source/media-desc.ts";

/** A live stream whose playlists are asked for by time, from the first picture on. */
const recordingOf = (url: string, since: number): KernelSource => ({
  mediaType: 1,
  businessType: 5,
  programStartTime: since - 6000,
  adaptationSet: [{ mimeType: "video/mp4", representation: [{ url }] }],
});

test.for<[string, undated?: number]>([["with dates"], ["without dates", 1]])(
  "behind its edge a live stream keeps its time over a change of level, and over its end, %s",
  async ([, undated], { expect, createTestPlayer }) => {
    const since = Date.now();
    const folder = liveFolder("hls-levels", { since, ...(undated && { undated }) });
    const { stop, preprocessUrl } = createProgramme(since);
    const player = createTestPlayer({
      liveShiftType: LiveShiftType.VESK,
      liveShiftDelaySec: 1,
      adaptive: false,
      preprocessUrl,
    });
    const { kernel, video, heard } = player;
    kernel.load(mediaAddress(`${folder}/index.m3u8`));
    await video.play();
    // By now the playlists no longer begin where this one did.
    await expect.poll(() => video.duration).toBeGreaterThan(11);
    const before = video.currentTime;
    const expectNoJump = watchForJumps(video);
    const width = video.videoWidth;
    kernel.currentLevel = width === 320 ? 1 : 0;
    await expect.poll(() => video.videoWidth).not.toBe(width);
    await expect.poll(() => video.currentTime).toBeGreaterThan(before + 0.2);
    expectNoJump();
    stop();
    await expect.poll(() => video.ended).toBe(true);
    // The new level has what its playlist still listed: at least the last 6 seconds.
    const end = Math.floor(video.duration);
    for (const time of [end - 5.5, end - 3.5]) await expectPictureAt(player, time, 2);
    expect(heard("error")).toEqual([]);
  },
);

test("behind its edge a live stream goes on at once with a level that it had before", async ({
  expect,
  createTestPlayer,
}) => {
  const folder = liveFolder("hls-levels", { since: Date.now() - 20_000, listed: 4 });
  const { kernel, video, heard } = createTestPlayer({
    liveShiftType: LiveShiftType.VESK,
    liveShiftDelaySec: 1,
    adaptive: false,
  });
  kernel.load(mediaAddress(`${folder}/index.m3u8`));
  await video.play();
  const first = kernel.currentLevel;
  const start = video.currentTime;
  kernel.currentLevel = 1 - first;
  // By now the playlists have nothing left of what the first level knows.
  await expect.poll(() => video.currentTime).toBeGreaterThan(start + 7);
  const { currentTime } = video;
  kernel.currentLevel = first;
  await expect.poll(() => video.currentTime).toBeGreaterThan(currentTime + 1);
  // Who is late is taken to where the playlists begin, and has nothing there yet.
  await expect.poll(() => video.buffered.length).toBeGreaterThan(0);
  expect(video.buffered.start(0)).toBeGreaterThan(currentTime - 3);
  expect(heard("error")).toEqual([]);
});

/** How far the timelines of pictures and sound lie apart, in ms. */
function distanceOfSound({ heard }: TestPlayer): number {
  const [pictures = 0, sound = 0] = (["levelUpdated", "audioTrackUpdated"] as const).map(
    (event) => {
      const { times, utcs } = heard(event).at(-1) as LevelTimeInfo;
      return (utcs[0] ?? 0) - 1000 * (times[0] ?? 0);
    },
  );
  return Math.abs(pictures - sound);
}

test("pictures and sound of a live stream lie on one clock, wherever their playlists begin", async ({
  expect,
  createTestPlayer,
}) => {
  // The film's sound is a little longer than its pictures: by now their fragments lie apart.
  const folder = liveFolder("hls-levels", { since: Date.now() - 400_000 });
  const player = createTestPlayer();
  player.kernel.load(mediaAddress(`${folder}/index.m3u8`));
  await player.video.play();
  await expect.poll(() => distanceOfSound(player)).toBeLessThan(100);
});

test.for<[string, other?: string, outage?: number]>([
  ["another", "hls-levels/other"],
  ["the levels' own"],
  ["an outage", undefined, 8000],
])(
  "sound comes back to its pictures after %s",
  async ([, other, outage], { expect, createTestPlayer }) => {
    const line = new NetworkLine(mediaAddress(""));
    const onAir = { since: Date.now() - 20_000, listed: 4 };
    const addressOf = (name: string) => line.address(`${liveFolder(name, onAir)}.m3u8`);
    const options = {
      liveShiftType: LiveShiftType.VESK,
      liveShiftDelaySec: 1,
      box: "hls",
    } as const;
    const player = createTestPlayer(options);
    const { kernel, video, heard } = player;
    const sound = '#EXT-X-MEDIA:TYPE=AUDIO,GROUP-ID="a"';
    const source = other ? `,URI="${addressOf(other)}"` : "";
    kernel.load(
      inlined(
        `${sound},NAME="first",DEFAULT=YES,URI="${addressOf("hls-levels/sound")}"`,
        `${sound},NAME="second"${source}`,
        '#EXT-X-STREAM-INF:BANDWIDTH=300000,AUDIO="a"',
        addressOf("hls-ts/index"),
      ),
    );
    await video.play();
    const start = video.currentTime;
    kernel.audioTrack = 1;
    // The pictures' playlist goes on with a gap.
    if (outage) await line.breakFor(outage);
    // By now the playlists have nothing left of what the first sound knows.
    await expect.poll(() => video.currentTime).toBeGreaterThan(start + 7);
    const { length } = heard("audioTrackUpdated");
    kernel.audioTrack = 0;
    await expect.poll(() => heard("audioTrackUpdated").length).toBeGreaterThan(length);
    expect(distanceOfSound(player)).toBeLessThan(200);
  },
);

test("a live stream that is loaded anew before it plays forgets where it was to begin", async ({
  expect,
  createTestPlayer,
}) => {
  const folder = liveFolder("hls-levels", { since: Date.now() - 400_000 });
  const stream = (url: string) => withFaults(url, { delay: 5000 });
  const { kernel, video } = createTestPlayer({ preprocessUrl: { stream } });
  kernel.load(mediaAddress(`${folder}/index.m3u8`));
  await expect.poll(() => video.currentTime).toBeGreaterThan(0);
  kernel.refresh();
  expect(video.currentTime).toBe(0);
});

test("live sound that lacks a fragment stays with its pictures", async ({
  expect,
  createTestPlayer,
}) => {
  const stream = (url: string) =>
    url.includes("sound2.ts") ? withFaults(url, { status: 404 }) : url;
  const player = createTestPlayer({ preprocessUrl: { stream }, retryDelay: 1 });
  player.kernel.load(mediaAddress(`${liveFolder("hls-levels")}/index.m3u8`));
  await player.video.play();
  await expect.poll(() => player.video.currentTime).toBeGreaterThan(6.5);
  expect(distanceOfSound(player)).toBeLessThan(200);
});

test("a live stream whose playlists have no dates begins with the first ones", async ({
  expect,
  createTestPlayer,
}) => {
  const folder = liveFolder("hls-levels", { undated: 1 });
  const { kernel, video } = createTestPlayer();
  kernel.load(mediaAddress(`${folder}/index.m3u8`));
  await video.play();
  const asked = (await mediaRequests(`${folder}/sound`)).map(({ path }) => path);
  expect(asked.slice(0, 2)).toEqual([
    expect.stringMatching(/sound\.m3u8$/),
    expect.stringMatching(/\.ts$/),
  ]);
});

/** Where time 0 of the film's first round would lie on a timeline without dates, in seconds. Its sound has a fragment more. */
function undatedZero({ heard }: TestPlayer, event: "levelUpdated" | "audioTrackUpdated"): number {
  const perRound = event === "levelUpdated" ? 5 : 6;
  const { times, startSn } = heard(event).at(-1) as LevelTimeInfo;
  return (times[0] ?? 0) - 10 * Math.floor(startSn / perRound) - 2 * (startSn % perRound);
}

/** How far the timelines of pictures and sound lie apart where they have no dates, in seconds. */
function undatedDistanceOfSound(player: TestPlayer): number {
  return Math.abs(undatedZero(player, "levelUpdated") - undatedZero(player, "audioTrackUpdated"));
}

test.for<[string, soundLag: number]>([
  ["earlier", 2000],
  ["later", -2000],
])(
  "without dates, the media tell that the sound's playlist begins %s",
  async ([, soundLag], { expect, createTestPlayer }) => {
    const folder = liveFolder("hls-levels", { since: Date.now() - 21_000, undated: 1, soundLag });
    const player = createTestPlayer();
    const { kernel, video, heard } = player;
    kernel.load(mediaAddress(`${folder}/index.m3u8`));
    await video.play();
    await expect.poll(() => undatedDistanceOfSound(player)).toBeLessThan(0.2);
    const { currentTime } = video;
    await expect.poll(() => video.currentTime).toBeGreaterThan(currentTime + 1);
    expect(heard("error")).toEqual([]);
  },
);

test("without dates, sound that is chosen in place of the levels' own comes to its pictures", async ({
  expect,
  createTestPlayer,
}) => {
  const onAir = { since: Date.now() - 21_000, undated: 1, soundLag: 2000 };
  const [own, other] = ["hls-ts/index", "hls-levels/sound"].map((name) =>
    mediaAddress(`${liveFolder(name, onAir)}.m3u8`),
  );
  const player = createTestPlayer({ box: "hls" });
  const { kernel, video, heard } = player;
  const sounds = [
    '#EXT-X-MEDIA:TYPE=AUDIO,GROUP-ID="a",NAME="own",DEFAULT=YES',
    `#EXT-X-MEDIA:TYPE=AUDIO,GROUP-ID="a",NAME="other",URI="${other}"`,
  ];
  kernel.load(inlined(...sounds, '#EXT-X-STREAM-INF:BANDWIDTH=300000,AUDIO="a"', own ?? ""));
  await video.play();
  // By now the playlists no longer begin where this one did.
  const begin = video.currentTime;
  await expect.poll(() => video.currentTime).toBeGreaterThan(begin + 3);
  // The whole programme may move on the timeline to make room for the sound.
  const programme = {
    get currentTime() {
      return video.currentTime - undatedZero(player, "levelUpdated");
    },
  };
  const expectNoJump = watchForJumps(programme);
  const { currentTime } = programme;
  kernel.audioTrack = 1;
  await expect.poll(() => heard("audioTrackUpdated")).not.toEqual([]);
  await expect.poll(() => undatedDistanceOfSound(player)).toBeLessThan(0.2);
  await expect.poll(() => programme.currentTime).toBeGreaterThan(currentTime + 2);
  expectNoJump();
  expect(heard("error")).toEqual([]);
});

test("without dates, playback begins with what is there when the sound has turned out to be ahead", async ({
  expect,
  createTestPlayer,
}) => {
  // Little of the first fragments is there when they are compared, and nothing new comes that could help.
  const line = new NetworkLine(mediaAddress(""));
  await line.change({ rate: 80_000 });
  const onAir = { since: Date.now() - 15_000, freeze: 15_000 };
  const folder = liveFolder("hls-levels", { ...onAir, undated: 1, soundLag: -2000 });
  const { kernel, video } = createTestPlayer({ levelNoUpdateRetry: 1000 });
  kernel.load(line.address(`${folder}/index.m3u8`));
  await video.play();
  const { currentTime } = video;
  await expect.poll(() => video.currentTime).toBeGreaterThan(currentTime + 1);
});

test.for<[string, back: number[]]>([
  ["", [5]],
  [", wherever the viewer looks before", [2, 3, 4, 5]],
])(
  "who goes back in a live stream to what it no longer has soon sees what it has%s",
  async ([, back], { expect, createTestPlayer }) => {
    const onAir = { since: Date.now() - 60_000, freeze: 60_000, listed: 60 };
    const { kernel, video } = createTestPlayer({ levelNoUpdateRetry: 1000 });
    kernel.load(mediaAddress(`${liveFolder("hls-short", onAir)}/index.m3u8`));
    await video.play();
    const start = video.buffered.start(0);
    for (const sec of back) {
      video.currentTime = start - sec;
      await new Promise((resolve) => setTimeout(resolve, 250));
    }
    await expect.poll(() => video.currentTime).toBeGreaterThan(start + 1);
  },
);

test("a recorded live stream is asked for by time", async ({ expect, createTestPlayer }) => {
  const since = Date.now() - 20_000;
  const folder = liveFolder("hls-short", { since });
  const url = mediaAddress(`${folder}/index.m3u8`);
  const { kernel, video, heard } = createTestPlayer({ liveShiftDelaySec: 4 });
  kernel.load(recordingOf(url, since));
  await video.play();
  expect(video.currentTime).toBeGreaterThan(20);
  expect(video.currentTime).toBeLessThan(6 + (Date.now() - since) / 1000 - 3);
  const second = Math.floor(video.currentTime);
  expect(await secondAt(video, second + 0.5)).toBe(second % 10);
  expect(await secondAt(video, 4.5)).toBe(4);
  expect(kernel.liveShift).toBe(true);
  video.playbackRate = 4;
  await expect.poll(() => video.currentTime).toBeGreaterThan(14);
  const asked = (await mediaRequests(`${folder}/index.m3u8`)).map(({ query }) => query);
  const times = asked.map((query) => Number(/startTime=(\d+)/.exec(query)?.[1]) - since + 6000);
  expect(times[0]).toBeGreaterThan(20_000);
  expect(asked[times.indexOf(4500) + 1]).toBe("seqID=11");
  expect(heard("error")).toEqual([]);
});

test("whoever plays on and goes back at once isn't taken to the live edge", async ({
  expect,
  createTestPlayer,
}) => {
  const since = Date.now() - 20_000;
  const url = mediaAddress(`${liveFolder("hls-short", { since })}/index.m3u8`);
  const { kernel, video } = createTestPlayer({ liveShiftDelaySec: 4 });
  kernel.load(recordingOf(url, since));
  await video.play();
  video.pause();
  await expect.poll(() => video.buffered.end(0)).toBeGreaterThan(27.5);
  void video.play();
  video.currentTime = 4;
  await expect.poll(() => video.currentTime).toBeGreaterThan(4.5);
  expect(video.currentTime).toBeLessThan(8);
});

test("a recorded live stream with several levels and sounds goes on from any time", async ({
  expect,
  createTestPlayer,
}) => {
  const since = Date.now() - 40_000;
  const url = mediaAddress(`${liveFolder("hls-levels", { since })}/index.m3u8`);
  const { stop, preprocessUrl } = createProgramme(since);
  const { kernel, video, heard } = createTestPlayer({ liveShiftDelaySec: 4, preprocessUrl });
  kernel.load(recordingOf(url, since));
  await video.play();
  const plays = async (from: number) => {
    const asked = performance.now();
    await expect.poll(() => video.currentTime).toBeGreaterThan(from + 0.5);
    const passed = (performance.now() - asked) / 1000;
    expect(video.currentTime).toBeLessThan(from + passed + 4);
    expect(await secondAt(video, from + 1.5)).toBe((from + 1) % 10);
  };
  expect(video.currentTime).toBeGreaterThan(41);
  await plays(Math.floor(video.currentTime));
  video.currentTime = 4;
  await plays(4);
  kernel.audioTrack = 1;
  video.currentTime = 24;
  await plays(24);
  const width = video.videoWidth;
  kernel.currentLevel = width === 320 ? 1 : 0;
  await expect.poll(() => video.videoWidth).not.toBe(width);
  await plays(25);
  video.currentTime = stop() - 2;
  await expect.poll(() => video.ended).toBe(true);
  video.currentTime = 14;
  await video.play();
  await plays(14);
  expect(heard("error")).toEqual([]);
});
