/*
 * Plays live HLS streams whose playlists grow with the clock, and checks where the player starts,
 * how it follows the edge, and how it changes level or source. liveFolder() makes an address that
 * carries the settings of the stream, such as its beginning, its end and how much is listed, so
 * tests with different settings don't meet. The expected picture is worked out from the time line
 * and compared with what is on screen, which catches a stream that plays on in the wrong place.
 * Faults again come in through preprocessUrl.
 */
import { expect, test } from "vitest";
import { LiveShiftType } from "#player/base";
import { createTestPlayer, testBeside } from "#player/testing/kernel-player";
import { createProgramme, expectPictureAt, watchForJumps } from "#player/testing/live-programme";
import { secondAt } from "#player/testing/worker-player";
import { liveFolder, mediaAddress, mediaRequests, withFaults } from "#testing/browser";
import { AbrAlgorithmType } from "./abr/abr-config.ts";
import { writeAbrHistory } from "./abr/history.ts";
import type { LevelSwitchData } from "./bus/kernel-events.ts";
import type { LevelTimeInfo } from "./source/level.ts";

test.each([
  ["hls-short", 1],
  ["hls-levels", 2],
])("%s is followed at its edge until it ends", async (name, fragmentSec) => {
  // The film's second round has just begun.
  const since = Date.now() - 5000;
  const folder = liveFolder(name, { since });
  const { stop, preprocessUrl } = createProgramme(since);
  const { kernel, video, heard } = createTestPlayer({ liveDelayFragNum: 1, preprocessUrl });
  kernel.load(mediaAddress(`${folder}/index.m3u8`));
  await video.play();
  expect(video.duration).toBe(Number.POSITIVE_INFINITY);
  const { currentTime } = video;
  await expect.poll(() => video.currentTime).toBeGreaterThan(currentTime + 2);
  // Only whole fragments count: a stop at 17.3 with fragments of 2 seconds gives 16, so the last
  // second shown is 15. The picture repeats every ten seconds, hence 5 is expected.
  const lastSecond = Math.floor(stop() / fragmentSec) * fragmentSec - 1;
  await expect.poll(() => video.ended).toBe(true);
  expect(await secondAt(video, video.duration - 0.5)).toBe(lastSecond % 10);
  expect(heard("error")).toEqual([]);
  const asked = (await mediaRequests(folder)).map(({ path }) => path);
  // Cutting off the number and the ending leaves one name for each stream of fragments, so that
  // levels and sound are looked at apart.
  for (const stream of new Set(asked.map((path) => path.replace(/\d+\.ts$/, "")))) {
    const fragments = asked.filter((path) => path.startsWith(stream) && path.endsWith(".ts"));
    // A fragment that equals the one before it was asked for twice in a row.
    expect(fragments.filter((path, index) => path === fragments[index - 1])).toEqual([]);
  }
});

testBeside.for(["hls-short", "hls-levels"])(
  "%s ends when it is said to be over, though its playlists go on",
  async (name, { expect, createTestPlayer }) => {
    const folder = liveFolder(name);
    const { kernel, video, heard } = createTestPlayer({ liveDelayFragNum: 1 });
    kernel.load(mediaAddress(`${folder}/index.m3u8`));
    await video.play();
    // Nothing else ends this stream, as the playlists still grow. The player has to stop following
    // them and play out what it has.
    kernel.liveEnd();
    await expect.poll(() => video.ended).toBe(true);
    expect(heard("error")).toEqual([]);
  },
);

testBeside.for([
  ["another sound", { audioTrack: 1 }],
  ["another level, at once", { currentLevel: 1 }],
  ["another level, soon", { nextLevel: 1 }],
])(
  "a live stream goes on where it is with %s",
  async ([, choice], { expect, createTestPlayer }) => {
    // All of it: a player that a busy machine holds up still finds where it is.
    const folder = liveFolder("hls-levels", { listed: 120 });
    const player = createTestPlayer({ adaptive: false });
    const { kernel, video, heard } = player;
    kernel.load(mediaAddress(`${folder}/index.m3u8`));
    await video.play();
    await expect.poll(() => video.currentTime).toBeGreaterThan(2.5);
    // Watches from before the choice is made, so that a jump during the change itself is noticed.
    const expectNoJump = watchForJumps(video);
    const { currentTime } = video;
    // Assigning runs the kernel's setters, just as setting the property by hand would.
    Object.assign(kernel, choice);
    await expect.poll(() => video.currentTime).toBeGreaterThan(currentTime + 2);
    expectNoJump();
    // The middle of a second that is still to come, away from the change of picture: at 5.3 it
    // looks at 6.5.
    await expectPictureAt(player, Math.ceil(video.currentTime) + 0.5, 2);
    expect(heard("error")).toEqual([]);
  },
);

test("a live stream follows the network, from the next fragment to come", async () => {
  const { MULTIPART } = AbrAlgorithmType;
  // Has to be written before the player is made. The remembered speed lets it begin with the
  // higher level, so that there is something to step down from.
  writeAbrHistory(MULTIPART, { index: 1, bitrate: 1000, speed: 1e6 });
  const folder = liveFolder("hls-levels");
  // Two fragments of the higher level arrive late, which is the slow network that the choice has
  // to react to.
  const stream = (url: string) => (/large[34]/.test(url) ? withFaults(url, { delay: 2500 }) : url);
  const player = createTestPlayer({ preprocessUrl: { stream } });
  const { kernel, video, heard } = player;
  // Rates that any machine is fast enough for.
  const representation = ["small", "large"].map((name, index) => ({
    url: mediaAddress(`${folder}/${name}.m3u8`),
    bandwidth: 20_000 + 80_000 * index,
  }));
  kernel.load({ adaptationSet: { representation } });
  await video.play();
  const change = { level: 0, prevLevel: 1, auto: true };
  await expect.poll(() => heard("levelSwitching")[0]).toMatchObject(change);
  await expect.poll(() => heard("levelSwitchPlaying")[0]).toMatchObject(change);
  // The switch should lie where a fragment begins, near a whole second. Half a second later is
  // well inside the new level's picture: 6.02 leads to 6.5.
  const { time } = heard("levelSwitchPlaying")[0] as LevelSwitchData;
  await expectPictureAt(player, Math.round(time) + 0.5, 2);
  expect(heard("error")).toEqual([]);
});

testBeside.for(["hls-short", "hls-levels"])(
  "%s begins near its edge, however much its playlists list, and so after a reload",
  async (name, { expect, createTestPlayer }) => {
    const folder = liveFolder(name, { since: Date.now() - 400_000, listed: 120 });
    const { kernel, video, heard } = createTestPlayer();
    // Wall clock less the time of the picture on screen. If the first listed fragment was made at
    // second 100 and starts at 0, position 50 shows second 150. At second 160 that is 10 behind.
    const secondsBehind = () => {
      const { times, utcs } = heard("levelUpdated").at(-1) as LevelTimeInfo;
      return Date.now() / 1000 - (utcs[0] ?? 0) / 1000 - (video.currentTime - (times[0] ?? 0));
    };
    kernel.load(mediaAddress(`${folder}/index.m3u8`));
    await video.play();
    expect(secondsBehind()).toBeLessThan(30);
    kernel.refresh();
    // The position falls to 0 when the source is taken away. Without this wait, the check below
    // could still measure the playback from before the reload.
    await expect.poll(() => video.currentTime).toBe(0);
    await expect.poll(() => video.readyState).toBeGreaterThan(2);
    expect(secondsBehind()).toBeLessThan(30);
    expect(heard("error")).toEqual([]);
  },
);

testBeside(
  "a live stream that breaks off goes on from its backup address",
  async ({ expect, createTestPlayer }) => {
    const since = Date.now();
    // Two addresses for the same programme. They differ in their end, and the hook below tells the
    // first from its backup by that number.
    const [url = "", backup = ""] = [1, 2].map((end) =>
      mediaAddress(`${liveFolder("hls-short", { since, end: end * 1e9 })}/index.m3u8`),
    );
    let isBroken = false;
    const stream = (address: string) =>
      isBroken && address.includes("end=1000000000")
        ? withFaults(address, { status: 500 })
        : address;
    const player = createTestPlayer({ preprocessUrl: { stream }, retryDelay: 1 });
    const { kernel, video, heard } = player;
    kernel.load({
      adaptationSet: { representation: [{ url, bandwidth: 1, backupUrl: [backup] }] },
    });
    await video.play();
    await expect.poll(() => video.currentTime).toBeGreaterThan(4);
    // From here on, playlists and fragments of the first address both fail, so going on is
    // possible only from the backup.
    isBroken = true;
    // Between two fragments there may be a moment without sound.
    await expect.poll(() => video.buffered.end(video.buffered.length - 1)).toBeGreaterThan(13);
    // Lies inside the part that the line above waited for, and after the break at about 4, so the
    // picture should come from the backup.
    await expectPictureAt(player, 12.5, 1);
    expect(heard("error")).toEqual([]);
  },
);

testBeside.for([
  ["hls-short", "index8.ts"],
  ["hls-levels", "sound4.ts"],
])(
  "a live stream (%s) goes on when %s stops arriving",
  async ([name, silent], { expect, createTestPlayer }) => {
    const stream = (url: string) =>
      url.includes(silent) ? withFaults(url, { stall: 5000, times: 1 }) : url;
    // With so long a time-out, it can't be what gets the player past the silent fragment.
    const options = { transmissionTimeout: 1e6, preprocessUrl: { stream } };
    const { kernel, video, heard } = createTestPlayer(options);
    kernel.load(mediaAddress(`${liveFolder(name)}/index.m3u8`));
    await video.play();
    await expect.poll(() => video.currentTime).toBeGreaterThan(10);
    expect(heard("error")).toEqual([]);
  },
);

testBeside(
  "a playlist that stands still is an error in the end",
  async ({ expect, createTestPlayer }) => {
    const folder = liveFolder("hls-short", { freeze: 0 });
    const { kernel, heard } = createTestPlayer({ levelNoUpdateRetry: 2 });
    kernel.load(mediaAddress(`${folder}/index.m3u8`));
    await expect.poll(() => heard("error")).toMatchObject([{ details: 402 }]);
    // The search includes the name of the playlist, so fragments aren't counted. Four requests in
    // all: the player gives up instead of asking for ever.
    expect(await mediaRequests(`${folder}/index.m3u8`)).toHaveLength(4);
  },
);

testBeside(
  "a live stream can be watched from where its playlist begins",
  async ({ expect, createTestPlayer }) => {
    const folder = liveFolder("hls-short");
    const player = createTestPlayer({
      liveShiftType: LiveShiftType.VESK,
      liveShiftDelaySec: 1,
    });
    const { kernel, video, heard } = player;
    kernel.load(mediaAddress(`${folder}/index.m3u8`));
    await video.play();
    // Time shift is allowed, but playing still begins near the edge and counts as live.
    expect(kernel.liveShift).toBe(false);
    expect(video.currentTime).toBeGreaterThan(3);
    // The stream has to grow first, so that 0.5 is far behind the edge.
    await expect.poll(() => video.duration).toBeGreaterThan(8.5);
    video.currentTime = 0.5;
    await expect.poll(() => video.currentTime).toBeGreaterThan(1);
    // Nobody sets this: it follows from the position that was sought.
    expect(kernel.liveShift).toBe(true);
    await expectPictureAt(player, 1.5, 1);
    expect(heard("error")).toEqual([]);
  },
);

testBeside(
  "a live stream that stands in for a source that fails begins at its edge too",
  async ({ expect, createTestPlayer }) => {
    const { kernel, video } = createTestPlayer({
      liveShiftType: LiveShiftType.VESK,
      liveShiftDelaySec: 1,
      maxRetry: 0,
    });
    const live = mediaAddress(`${liveFolder("hls-short")}/index.m3u8`);
    // The first source fails at once, as no retry is allowed, and the second takes its place.
    // Beginning at the start of the list would show a position near 0 at first, not one past 3.
    kernel.load([{ src: mediaAddress("film.mp4", { status: 404 }) }, { src: live }]);
    await expect.poll(() => video.currentTime).toBeGreaterThan(3);
  },
);
