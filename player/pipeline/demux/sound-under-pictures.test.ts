import { readFile } from "node:fs/promises";
import { expect } from "vitest";
import { concatBytes, KEvents, RawDataType } from "#player/base";
import { cutSamples } from "#player/testing/cut-samples";
import { toTs } from "#player/testing/elementary";
import { createInlineFeeder, type Feeder } from "#player/testing/feeder";
import { flvHeader, writeFlv } from "#player/testing/flv-writer";
import { test } from "#player/testing/test-together";
import { makeMedia } from "#testing";
import type { RemuxConfig } from "../records/settings.ts";

// Elements play the sound alone of films whose pictures are decoded here, and show none where it is missing.

const SECONDS = 3;
const PICTURES = 25 * SECONDS;

const makeFilm = () =>
  makeMedia("film.mp4", [
    "-f",
    "lavfi",
    "-i",
    `testsrc2=s=160x90:r=25:d=${SECONDS}`,
    "-f",
    "lavfi",
    "-i",
    `sine=frequency=440:sample_rate=48000:duration=${SECONDS}`,
    "-c:v",
    "libx265",
    "-preset",
    "ultrafast",
    "-x265-params",
    "log-level=0",
    "-g",
    "25",
    "-pix_fmt",
    "yuv420p",
    "-ac",
    "2",
  ]);

/** Where the pictures begin and end, in seconds, once it is certain that there is sound for each of them. */
function expectSound(feeder: Feeder): [first: number, last: number] {
  expect(feeder.payloads(KEvents.ERROR)).toEqual([]);
  for (const { leftOut } of feeder.payloads(KEvents.METADATA)) expect(leftOut).toBeUndefined();
  const times = feeder
    .payloads(KEvents.RAW_DATA)
    .filter(({ type }) => type === RawDataType.videoFrame)
    .flatMap(({ samples }) => samples.map(({ pts }) => pts));
  expect(times).toHaveLength(PICTURES);
  const [first, last] = [Math.min(...times), Math.max(...times)];
  const sound = feeder.segments("audio");
  for (const [i, { startPTS }] of sound.slice(1).entries())
    expect(Math.abs(startPTS - sound[i].endPTS)).toBeLessThan(0.05);
  expect(sound[0].startPTS).toBeLessThan(first + 0.05);
  expect(sound.at(-1)?.endPTS).toBeGreaterThan(last);
  // Silence that goes on far behind the pictures would be shown with the last of them.
  expect(sound.at(-1)?.endPTS).toBeLessThan(last + 0.2);
  return [first, last];
}

const keepSound = (which: string) => ["-bsf:a", `noise=drop='not(${which})'`];
const clockRunsOver = ["-output_ts_offset", `${2 ** 33 / 90_000 - 1.5}`];

test.each<[string, string, string[], Partial<RemuxConfig>?]>([
  ["no sound", "ts", ["-an"]],
  ["no sound when the clock runs over", "ts", ["-an", ...clockRunsOver]],
  ["sound when the clock runs over", "ts", clockRunsOver],
  ["MP3 that isn't wanted", "ts", ["-c:a", "libmp3lame"], { audioEnabled: false }],
  ["Opus that isn't wanted", "mp4", ["-c:a", "libopus"], { audioEnabled: false }],
  ["PCM", "mov", ["-c:a", "pcm_s16le"]],
  ["AC-3", "mp4", ["-c:a", "ac3"]],
  ["AAC that ends early", "mp4", keepSound("lt(n,100)")],
  ["AAC that ends a little early", "ts", keepSound("lt(n,120)")],
  ["AAC that begins late", "ts", keepSound("gt(n,50)")],
  ["MP3 with a gap", "ts", ["-c:a", "libmp3lame", ...keepSound("lt(n,20)+gt(n,60)")]],
  ["Opus that ends early", "mp4", ["-c:a", "libopus", ...keepSound("lt(n,50)")]],
])("pictures with %s play, in %s", async (_, container, options, config) => {
  const source = ["-i", await makeFilm(), "-c", "copy", ...options, "-movflags", "+faststart"];
  const file = new Uint8Array(await readFile(await makeMedia(`film.${container}`, source)));
  for (const pieceSize of [undefined, 4096]) {
    const feeder = createInlineFeeder({ config });
    expectSound(feeder.push(file, { pieceSize }).end());
    // Sent anew, as to a viewer who goes back.
    feeder.replies.length = 0;
    expectSound(feeder.push(file, { pieceSize, accurateTimeOffset: false }).end());
  }
});

test("pictures of a live stream go on when its sound has stopped", async () => {
  const source = ["-i", await makeFilm(), "-c", "copy", ...keepSound("lt(n,20)")];
  const stream = new Uint8Array(await readFile(await makeMedia("film.ts", source)));
  const feeder = createInlineFeeder({ config: { isLive: true, maxRemuxBufferSec: 1 } });
  feeder.push(stream, { pieceSize: 4096, fragEnd: false });
  const pictures = feeder.payloads(KEvents.RAW_DATA).flatMap(({ samples }) => samples);
  expect(pictures.at(-1)?.pts).toBeGreaterThan(1.5);
  expect(feeder.segments("audio").at(-1)?.endPTS).toBeGreaterThan(1.5);
});

const cutFilm = async () => cutSamples(new Uint8Array(await readFile(await makeFilm())));

test("who enters a stream behind the end of its clock's round sees the pictures of that time", async () => {
  const { video, audio, ...rest } = await cutFilm();
  const options = { codec: "hevc" as const, start: 2 ** 33 - 90_000 };
  const [head, tail] = [0, 50].map((at) =>
    toTs({ ...rest, video: video.slice(at, at + 25), audio: [] }, undefined, options),
  );
  const feeder = createInlineFeeder().push(head);
  feeder.replies.length = 0;
  feeder.push(tail, { timeOffset: 2, accurateTimeOffset: false }).end();
  const [{ samples }] = feeder.payloads(KEvents.RAW_DATA).slice(1);
  expect(samples[0].pts).toBeCloseTo(2, 0);
  expect(feeder.segments("audio")[0].startPTS).toBeCloseTo(2, 0);
});

test("silence goes on where the clock of a live stream has jumped, and no longer than the pictures", async () => {
  const film = { ...(await cutFilm()), audio: [] };
  const [before, after] = [0, 1_000_000].map((start) => writeFlv(film, 12, 100 + start));
  const feeder = createInlineFeeder({ config: { isLive: true } });
  const stream = concatBytes([before, after.subarray(flvHeader.length)]);
  feeder.push(stream, { pieceSize: 4096, transmuxData: { hasAudio: false } }).end();
  expect(feeder.segments("audio").at(-1)?.endPTS).toBeCloseTo(2 * SECONDS, 0);
  const pictures = feeder.payloads(KEvents.RAW_DATA).flatMap(({ samples }) => samples);
  expect(pictures.at(-1)?.pts).toBeCloseTo(2 * SECONDS, 0);
});
