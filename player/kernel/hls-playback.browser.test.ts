import { expect, onTestFinished, test, vi } from "vitest";
import { inlined } from "#player/testing/inline-playlist";
import { createTestPlayer, testBeside } from "#player/testing/kernel-player";
import { secondAt, timeShown } from "#player/testing/worker-player";
import { mediaAddress, mediaRequests, withFaults } from "#testing/browser";
import type { KernelOptions } from "./context/config.ts";
import type { KernelSource } from "./source/media-desc.ts";

/** Films of two encoders may leave a small gap between them. */
const loadedUntil = ({ buffered }: HTMLVideoElement) =>
  buffered.length > 0 ? buffered.end(buffered.length - 1) : 0;

/** For a player whose requests for one file fail. */
function without(name: string, status = 500): KernelOptions {
  const refuse = (url: string) => (url.includes(name) ? withFaults(url, { status }) : url);
  return { preprocessUrl: { manifest: refuse, stream: refuse }, retryDelay: 1 };
}

const playlists = ["hls-ts", "hls-fmp4", "hls-keys", "hls-levels", "hls-ranges"];
const flvParts = [0, 1, 2, 3, 4].map((sn) => ({
  url: mediaAddress(`flv-parts/${sn}.flv`),
  duration: 2000,
  time: 1,
}));

testBeside.for<[name: string, source: KernelSource]>([
  ...playlists.map<[string, string]>((name) => [name, mediaAddress(`${name}/index.m3u8`)]),
  ["a stream cut into FLV files", { segments: flvParts }],
])(
  "%s plays to its end, and seeks to the right picture",
  async ([, source], { expect, createTestPlayer }) => {
    const { kernel, video, heard } = createTestPlayer();
    kernel.load(source);
    await expect.poll(() => video.readyState).toBeGreaterThan(2);
    expect(video.currentSrc).toMatch(/^blob:/);
    expect(video.duration).toBeCloseTo(10, 0);
    expect(await secondAt(video, 0.5)).toBe(0);
    expect(await secondAt(video, 7.5)).toBe(7);
    expect(await secondAt(video, 3.5)).toBe(3);
    kernel.seekToNextFrame();
    expect(video.currentTime).toBeGreaterThan(3.5);
    video.currentTime = 9.5;
    await video.play();
    await expect.poll(() => video.ended).toBe(true);
    expect(heard("error")).toEqual([]);
  },
);

/** The files that were asked for since the start, by their names. */
async function filesOf(folder: string): Promise<string[]> {
  const paths = (await mediaRequests(folder)).map(({ path }) => path);
  // Live streams of the same film are asked for by other tests.
  return paths.flatMap((path) => (path.startsWith(folder) ? [path.split("/").at(-1) ?? ""] : []));
}

test("a later start is there at once, though its first picture comes after the sound", async () => {
  const { kernel, video } = createTestPlayer();
  kernel.load(mediaAddress("hls-fmp4/index.m3u8"), { startFromSec: 3.6 });
  await expect.poll(() => video.buffered.length).toBe(1);
  // What stands still is helped on after three seconds.
  await expect.poll(() => video.readyState, { timeout: 2000 }).toBeGreaterThan(2);
  expect(video.currentTime).toBeCloseTo(video.buffered.start(0), 2);
  const first = timeShown(video);
  kernel.seekToPrevFrame();
  await expect.poll(() => timeShown(video)).toBeLessThan(first);
});

test("another level follows without a stop, from a later fragment", async () => {
  // Other tests ask for the same files.
  const mark = (url: string) => `${url}?own`;
  const preprocessUrl = { manifest: mark, stream: mark };
  const { kernel, video, heard } = createTestPlayer({ adaptive: false, preprocessUrl });
  kernel.load(mediaAddress("hls-levels/index.m3u8"));
  await expect.poll(() => video.buffered.length && video.buffered.end(0)).toBeGreaterThan(9.5);
  expect(video.videoWidth).toBe(320);
  const before = (await mediaRequests("?own")).length;
  await video.play();
  kernel.nextLevel = 1;
  await expect.poll(() => heard("levelSwitchPlaying")).toHaveLength(1);
  expect(video.currentTime).toBeLessThan(6);
  await expect.poll(() => video.videoWidth).toBe(640);
  const asked = (await mediaRequests("?own")).slice(before).map(({ path }) => path);
  const [playlist, ...fragments] = asked.filter((path) => path.includes("large"));
  expect(playlist).toBe("hls-levels/large.m3u8");
  const later = [1, 2, 3, 4].map((number) => `hls-levels/large${number}.ts`);
  expect(fragments).toEqual(later.slice(-fragments.length));
  for (const event of ["levelSwitching", "levelSwitched", "levelSwitchPlaying"] as const)
    expect(heard(event)).toMatchObject([{ id: 0, level: 1, prevLevel: 0, smooth: true }]);
  kernel.currentLevel = 0;
  await expect.poll(() => video.videoWidth).toBe(320);
  // The switch sets the playhead once more when its media are there.
  await expect.poll(() => secondAt(video, 8.5)).toBe(8);
  expect(heard("error")).toEqual([]);
});

test("levels may be of different containers, and a seek right after a change counts", async () => {
  const { kernel, video, heard } = createTestPlayer({ adaptive: false });
  const representation = ["hls-ts", "hls-fmp4"].map((name, index) => ({
    url: mediaAddress(`${name}/index.m3u8`),
    bandwidth: 20_000 * (index + 1),
  }));
  kernel.load({ adaptationSet: { representation } });
  await expect.poll(() => video.readyState).toBeGreaterThan(2);
  expect(await secondAt(video, 4.5)).toBe(4);
  kernel.currentLevel = 1;
  video.currentTime = 1.5;
  // On a quiet machine the event comes before the old level has left the buffer.
  video.dispatchEvent(new Event("seeking"));
  const swallow = (event: Event) => event.stopImmediatePropagation();
  window.addEventListener("seeking", swallow, { capture: true, once: true });
  await expect.poll(() => heard("levelSwitchPlaying")).toHaveLength(1);
  expect(video.currentTime).toBeCloseTo(1.5, 1);
  expect(await secondAt(video, 7.5)).toBe(7);
  expect(heard("error")).toEqual([]);
});

test("a level chosen just as the one before has come to its end is no shorter for it", async () => {
  const manifest = (url: string) => (url.includes("large") ? withFaults(url, { delay: 200 }) : url);
  const { kernel, video, heard } = createTestPlayer({
    adaptive: false,
    preprocessUrl: { manifest },
  });
  const post = Worker.prototype.postMessage;
  vi.spyOn(Worker.prototype, "postMessage").mockImplementation(function (
    this: Worker,
    message: { cmd?: string },
    options?: StructuredSerializeOptions,
  ) {
    post.call(this, message, options);
    if (message.cmd === "loadEnd" && kernel.currentLevel === 0)
      queueMicrotask(() => {
        kernel.currentLevel = 1;
      });
  });
  const lengths: number[] = [];
  video.addEventListener("durationchange", () => lengths.push(video.duration));
  kernel.load(mediaAddress("hls-levels/index.m3u8"));
  await expect.poll(() => heard("levelSwitchPlaying")).toHaveLength(1);
  await expect.poll(() => loadedUntil(video)).toBeGreaterThan(9.5);
  expect(video.videoWidth).toBe(640);
  expect(Math.min(...lengths)).toBeGreaterThan(9.5);
  expect(heard("error")).toEqual([]);
});

test("of two levels chosen in a row the last one plays", async () => {
  const { kernel, video, heard } = createTestPlayer({ adaptive: false });
  kernel.load(mediaAddress("hls-levels/index.m3u8"));
  await expect.poll(() => video.buffered.length && video.buffered.end(0)).toBeGreaterThan(9.5);
  await video.play();
  kernel.nextLevel = 1;
  kernel.nextLevel = 0;
  await expect.poll(() => heard("levelSwitchPlaying")).toMatchObject([{ level: 0 }]);
  const { currentTime } = video;
  await expect.poll(() => video.currentTime).toBeGreaterThan(currentTime + 1);
  expect([kernel.currentLevel, video.videoWidth]).toEqual([0, 320]);
  expect(heard("error")).toEqual([]);
});

test("after a reload the level can follow the network again", async () => {
  const { kernel, video, heard } = createTestPlayer();
  const measured = () =>
    heard("report").filter((report) => /"abrInfo"/.test(JSON.stringify(report)));
  kernel.load(mediaAddress("hls-levels/index.m3u8"));
  await expect.poll(() => video.readyState).toBeGreaterThan(2);
  kernel.currentLevel = 1;
  kernel.refresh();
  const before = measured().length;
  kernel.currentLevel = -1;
  expect(kernel.autoLevelEnabled).toBe(true);
  await expect.poll(() => measured().length).toBeGreaterThan(before);
  expect(heard("error")).toEqual([]);
});

test("a manifest that comes after failures is told of, and begins with the level to start with", async () => {
  let isOffline = true;
  const manifest = (url: string) => (isOffline ? withFaults(url, { status: 503 }) : url);
  const { kernel, heard } = createTestPlayer({
    adaptive: false,
    manifestLoadingMaxRetry: 0,
    preprocessUrl: { manifest },
  });
  kernel.load(mediaAddress("hls-levels/index.m3u8"));
  kernel.startLevel = 1;
  await expect.poll(() => heard("error")).toHaveLength(1);
  isOffline = false;
  kernel.refresh();
  await expect.poll(() => heard("manifestParsed")).toHaveLength(1);
  expect(kernel.currentLevel).toBe(1);
});

test("a level to start with is no choice for later reloads", async () => {
  const { kernel, video, heard } = createTestPlayer();
  kernel.load(mediaAddress("hls-levels/index.m3u8"));
  kernel.startLevel = 1;
  await expect.poll(() => video.readyState).toBeGreaterThan(2);
  expect([kernel.currentLevel, kernel.autoLevelEnabled]).toEqual([1, false]);
  kernel.currentLevel = -1;
  kernel.refresh();
  await expect.poll(() => heard("manifestParsed")).toHaveLength(2);
  expect(kernel.autoLevelEnabled).toBe(true);
  kernel.stopLoad();
  video.play().catch(() => undefined);
  await expect.poll(() => heard("manifestParsed")).toHaveLength(3);
  expect(kernel.autoLevelEnabled).toBe(true);
});

test("a level that is chosen while nothing is loaded is the one that goes on", async () => {
  const { kernel, video } = createTestPlayer();
  kernel.load(mediaAddress("hls-levels/index.m3u8"));
  await expect.poll(() => video.readyState).toBeGreaterThan(2);
  kernel.stopLoad();
  const chosen = video.videoWidth === 320 ? 1 : 0;
  kernel.currentLevel = chosen;
  video.play().catch(() => undefined);
  await expect.poll(() => video.videoWidth).toBe(chosen ? 640 : 320);
  expect([kernel.currentLevel, kernel.autoLevelEnabled]).toEqual([chosen, false]);
});

test("pictures stay with their sound, however often they are loaded", async () => {
  const { kernel, video } = createTestPlayer({ adaptive: false });
  kernel.load(mediaAddress("hls-levels/index.m3u8"));
  for (let round = 0; round < 4; round++) {
    await expect.poll(() => video.readyState).toBeGreaterThan(2);
    await expect.poll(() => secondAt(video, 5.9)).toBe(5);
    kernel.refresh();
  }
});

test("another sound follows at once", async () => {
  const { kernel, video, heard } = createTestPlayer();
  kernel.load(mediaAddress("hls-levels/index.m3u8"));
  await video.play();
  kernel.audioTrack = 1;
  await expect.poll(() => heard("audioTrackSwitched")).toMatchObject([{ level: 1, prevLevel: 0 }]);
  await expect.poll(() => video.currentTime).toBeGreaterThan(1);
  expect(await filesOf("hls-levels")).toContain("other0.ts");
  await expect.poll(() => secondAt(video, 8.5)).toBe(8);
  expect(heard("error")).toEqual([]);
});

test("long fragments of sound come as soon as the pictures reach their start", async () => {
  const stream = (url: string) => (url.includes("picture6") ? withFaults(url, { stall: 1 }) : url);
  const { kernel, video } = createTestPlayer({ preprocessUrl: { stream } });
  const [pictures, sound] = ["picture", "sound"].map((name) => ({
    representation: [{ url: mediaAddress(`hls-long-sound/${name}.m3u8`) }],
  }));
  kernel.load({ adaptationSet: [pictures, { ...sound, mimeType: "audio/mp4" }] });
  await expect.poll(() => loadedUntil(video)).toBeCloseTo(12, 0);
});

test.each([
  ["videoEnabled", "picture.m4s"],
  ["audioEnabled", "sound.m4s"],
])("without %s the other track plays alone, to its end", async (option, unwanted) => {
  const before = (await filesOf("hls-ranges")).length;
  const { kernel, video, heard } = createTestPlayer({ [option]: false });
  kernel.load(mediaAddress("hls-ranges/index.m3u8"));
  await expect.poll(() => video.readyState).toBeGreaterThan(2);
  video.currentTime = 9.5;
  await video.play();
  await expect.poll(() => video.ended).toBe(true);
  expect((await filesOf("hls-ranges")).slice(before)).not.toContain(unwanted);
  expect(heard("error")).toEqual([]);
});

test("a missing fragment is a gap that playback gets over", async () => {
  const stream = (url: string) => (url.includes("index1") ? withFaults(url, { status: 404 }) : url);
  const { kernel, video, heard } = createTestPlayer({ preprocessUrl: { stream }, retryDelay: 1 });
  kernel.load(mediaAddress("hls-ts/index.m3u8"));
  await expect.poll(() => video.readyState).toBeGreaterThan(2);
  video.currentTime = 1.5;
  await video.play();
  await expect.poll(() => video.currentTime).toBeGreaterThan(4.1);
  expect(await secondAt(video, 8.5)).toBe(8);
  expect(heard("error")).toEqual([]);
});

test("a fragment shows while it still arrives", async () => {
  const stream = (url: string) => withFaults(url, { stall: 30_000 });
  const { kernel, video } = createTestPlayer({ preprocessUrl: { stream } });
  kernel.load(mediaAddress("hls-ts/index.m3u8"));
  await expect.poll(() => video.buffered.length).toBe(1);
  expect(video.buffered.end(0)).toBeLessThan(1.9);
});

test("levels that have their own sound play with it, whatever else is offered", async () => {
  const manifest = `#EXTM3U
#EXT-X-MEDIA:TYPE=AUDIO,GROUP-ID="a",NAME="other",URI="${mediaAddress("hls-levels/other.m3u8")}"
#EXT-X-STREAM-INF:BANDWIDTH=300000,CODECS="avc1.64001e,mp4a.40.2"
${mediaAddress("hls-ts/index.m3u8")}`;
  const { kernel, video, heard } = createTestPlayer({ box: "hls" });
  kernel.load(`data:application/vnd.apple.mpegurl,${encodeURIComponent(manifest)}`);
  await expect.poll(() => video.buffered.length && video.buffered.end(0)).toBeGreaterThan(9.5);
  expect(video.currentSrc).toMatch(/^blob:/);
  expect(heard("error")).toEqual([]);
});

/** Of the loudest tone that is heard now, in Hz. */
function listenTo(video: HTMLVideoElement): () => number {
  const context = new AudioContext();
  onTestFinished(() => context.close());
  const analyser = new AnalyserNode(context, { fftSize: 4096, smoothingTimeConstant: 0 });
  context.createMediaElementSource(video).connect(analyser);
  video.muted = false;
  const spectrum = new Float32Array(analyser.frequencyBinCount);
  return () => {
    analyser.getFloatFrequencyData(spectrum);
    return (spectrum.indexOf(Math.max(...spectrum)) * context.sampleRate) / analyser.fftSize;
  };
}

const OWN_TONE = 440;
const OTHER_TONE = 880;
const otherSound = (isDefault: boolean) =>
  `#EXT-X-MEDIA:TYPE=AUDIO,GROUP-ID="a",NAME="other",DEFAULT=${isDefault ? "YES" : "NO"},` +
  `URI="${mediaAddress("hls-high-tone/index.m3u8")}"`;

test.each<[string, list: () => string[], group: string, first: number]>([
  ["not listed", () => [otherSound(false)], "", OWN_TONE],
  ["not listed, nor the default", () => [otherSound(true)], "", OTHER_TONE],
  [
    "listed without an address",
    () => ['#EXT-X-MEDIA:TYPE=AUDIO,GROUP-ID="a",NAME="own",DEFAULT=YES', otherSound(false)],
    ',AUDIO="a"',
    OWN_TONE,
  ],
])("sound that the levels bring can be chosen, and other sound too: %s", async (...values) => {
  const [, list, group, first] = values;
  const { kernel, video, heard } = createTestPlayer({ box: "hls" });
  const pitch = listenTo(video);
  const levels = `#EXT-X-STREAM-INF:BANDWIDTH=300000,CODECS="avc1.64001e,mp4a.40.2"${group}`;
  kernel.load(inlined(...list(), levels, mediaAddress("hls-small/index.m3u8")));
  await video.play();
  await expect.poll(pitch).toBeCloseTo(first, -2);
  const tones = [OWN_TONE, OTHER_TONE];
  const start = tones.indexOf(first);
  expect(kernel.audioTrack).toBe(start);
  for (const track of [1 - start, start, 1 - start]) {
    kernel.audioTrack = track;
    await expect.poll(() => heard("audioTrackSwitched").at(-1)).toMatchObject({ level: track });
    await expect.poll(pitch).toBeCloseTo(tones[track] ?? 0, -2);
  }
  kernel.refresh();
  await expect.poll(pitch).toBeCloseTo(tones[1 - start] ?? 0, -2);
  video.currentTime = 59;
  await expect.poll(() => video.ended).toBe(true);
  expect(heard("error")).toEqual([]);
});

test("playlists may come inside a manifest, and a key after its fragment", async () => {
  const key = mediaAddress("hls-keys/key-0", { delay: 400 });
  const playlist = `#EXTM3U
#EXT-X-TARGETDURATION:2
#EXT-X-KEY:METHOD=AES-128,URI="${key}"
#EXTINF:2,
index0.ts
#EXT-X-ENDLIST`;
  const url = mediaAddress("hls-keys/inline.m3u8");
  const { kernel, video, heard } = createTestPlayer();
  kernel.load({ adaptationSet: { representation: [{ url, bandwidth: 1, m3u8: playlist }] } });
  await expect.poll(() => video.buffered.length && video.buffered.end(0)).toBeGreaterThan(1.9);
  expect(await filesOf("hls-keys/inline")).toEqual([]);
  expect(await secondAt(video, 1.5)).toBe(1);
  expect(heard("error")).toEqual([]);
});

testBeside.for<[missing: string, status?: number]>([
  ["hls-fmp4/index.m3u8"],
  ["hls-fmp4/init.mp4"],
  ["hls-fmp4/index1.m4s"],
  ["hls-fmp4/index2.m4s", 404],
])(
  "without %s the backup address is read",
  async ([missing, status], { expect, createTestPlayer }) => {
    const { kernel, video, heard } = createTestPlayer(without(missing, status));
    const url = mediaAddress("hls-fmp4/index.m3u8");
    const backupUrl = [mediaAddress("hls-fmp4-small/index.m3u8")];
    kernel.load({ adaptationSet: { representation: [{ url, bandwidth: 1, backupUrl }] } });
    await expect.poll(() => loadedUntil(video)).toBeGreaterThan(9.5);
    expect(await secondAt(video, 4.5)).toBe(4);
    expect(video.videoWidth).toBe(320);
    expect(heard("error")).toEqual([]);
  },
);

testBeside.for([
  ["pictures", "small.m3u8"],
  ["pictures", "small2.ts"],
  ["pictures", "small2.ts", 404],
  ["sound", "sound.m3u8"],
  ["sound", "sound2.ts"],
] as const)(
  "a backup address of the %s alone is read without %s",
  async ([kind, missing, status], { expect, createTestPlayer }) => {
    const { kernel, video, heard } = createTestPlayer(without(missing, status));
    const address = (name: string) => mediaAddress(`hls-levels/${name}.m3u8`);
    const trackOf = (name: string, backup: string, isBacked: boolean) => ({
      representation: [{ url: address(name), ...(isBacked && { backupUrl: [address(backup)] }) }],
    });
    kernel.load({
      adaptationSet: [
        { mimeType: "video/mp4", ...trackOf("small", "large", kind === "pictures") },
        { mimeType: "audio/mp4", ...trackOf("sound", "other", kind === "sound") },
      ],
    });
    await expect.poll(() => loadedUntil(video)).toBeGreaterThan(9.5);
    expect(await secondAt(video, 4.5)).toBe(4);
    expect(heard("error")).toEqual([]);
  },
);

testBeside(
  "each of several backup addresses has its turn",
  async ({ expect, createTestPlayer }) => {
    const [url, ...backupUrl] = [1, 2, 0].map((dead) =>
      mediaAddress("hls-ts/index.m3u8", dead ? { status: 500 + dead } : {}),
    );
    const { kernel, video, heard } = createTestPlayer({ levelLoadingRetryDelay: 1 });
    kernel.load({ adaptationSet: { representation: [{ url, bandwidth: 1, backupUrl }] } });
    await expect.poll(() => video.readyState).toBeGreaterThan(2);
    expect(heard("error")).toEqual([]);
  },
);

testBeside.for(["large.m3u8", "large2.ts"])(
  "without %s the other level plays, where the choice is automatic",
  async (missing, { expect, createTestPlayer }) => {
    const { kernel, video, heard } = createTestPlayer(without(missing));
    const representation = ["small", "large"].map((name, index) => ({
      url: mediaAddress(`hls-levels/${name}.m3u8`),
      bandwidth: 20_000 * (index + 1),
    }));
    kernel.load({ adaptationSet: { representation } });
    await expect.poll(() => video.buffered.length && video.buffered.end(0)).toBeGreaterThan(9.5);
    expect(await secondAt(video, 8.5)).toBe(8);
    expect(video.videoWidth).toBe(320);
    expect(heard("error")).toEqual([]);
  },
);

test("the one level that automatic choice is left with plays", async () => {
  const { kernel, video, heard } = createTestPlayer({
    lazyLoadMaxDuration: 4,
    lazyLoadRecoverDuration: 2,
  });
  const representation = ["hls-small", "hls-720p"].map((name, index) => ({
    url: mediaAddress(`${name}/index.m3u8`),
    bandwidth: 1_000_000 * (1 + 2 * index),
  }));
  kernel.load({ adaptationSet: { representation } });
  await video.play();
  await expect.poll(() => video.videoWidth).toBe(1280);
  kernel.setAvailableAbrLevels([0]);
  await expect.poll(() => video.videoWidth).toBe(256);
  expect(heard("error")).toEqual([]);
});

test("a playlist that can't be read is one error that says why, and the next one plays", async () => {
  const good = mediaAddress("hls-ts/index.m3u8");
  let address = withFaults(good, { status: 404 });
  const { kernel, video, heard } = createTestPlayer({ preprocessUrl: { manifest: () => address } });
  kernel.load(good);
  await expect.poll(() => heard("error")).toHaveLength(1);
  address = mediaAddress("hls-ts/text.vtt");
  kernel.load(good);
  await expect
    .poll(() => heard("error"))
    .toMatchObject([
      { type: "networkError", details: 11, code: 1104, statusCode: 404 },
      { type: "networkError", details: 400, reason: expect.stringMatching(/^no EXTM3U delimiter/) },
    ]);
  address = good;
  kernel.load(good);
  await video.play();
  expect(heard("error")).toHaveLength(2);
});
