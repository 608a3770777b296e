import { execFile } from "node:child_process";
import { mkdtemp, readFile, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { promisify } from "node:util";
import { afterAll, beforeAll, expect, test } from "vitest";
import { CodecType, concatBytes } from "#player/base";
import {
  aacTrack,
  audioOf,
  createCollector,
  h264Track,
  remuxAll,
  videoOf,
} from "#player/testing/collect";
import { cutSamples } from "#player/testing/cut-samples";
import { frames, hashes } from "#player/testing/frames";
import { makeMedia } from "#testing";
import type { MediaSegment } from "../records/payloads.ts";
import type { AudioTrack, VideoTrack } from "../records/tracks.ts";

const run = promisify(execFile);
const KEY = "76a6c65c5ea762046bd749a2e632ccbb";
const h264 = ["-c:v", "libx264", "-preset", "veryfast", "-bf", "3"];
const aac = ["-c:a", "aac"];
let folder: string;

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), "remuxer-"));
});
afterAll(() => rm(folder, { recursive: true }));

const makeFilm = (...codecs: string[]) =>
  makeMedia("film.mp4", [
    "-f",
    "lavfi",
    "-i",
    "testsrc=s=320x180:r=25:d=3",
    "-f",
    "lavfi",
    "-i",
    "sine=frequency=440:sample_rate=48000:duration=3",
    "-pix_fmt",
    "yuv420p",
    "-g",
    "25",
    "-ac",
    "2",
    ...codecs,
  ]);

async function write(name: string, segments: MediaSegment[]): Promise<string> {
  const file = join(folder, name);
  await writeFile(file, concatBytes(segments.map(({ payload }) => payload)));
  return file;
}

interface Case {
  codecs: string[];
  /** Seconds. */
  batch: number;
  video?: Partial<VideoTrack>;
  audio?: Partial<AudioTrack>;
}

test.each<Case>([
  { codecs: [...h264, ...aac], batch: 0.3 },
  { codecs: [...h264, ...aac], batch: 10 },
  {
    codecs: [
      "-c:v",
      "libx265",
      "-preset",
      "ultrafast",
      "-x265-params",
      "log-level=0",
      "-c:a",
      "libopus",
    ],
    batch: 1,
    video: { codec: "hev1.1.6.L60.90", codecType: CodecType.hevc },
    audio: { codec: "", codecType: CodecType.opus, config: [] },
  },
  {
    codecs: ["-c:v", "libaom-av1", "-cpu-used", "8", "-c:a", "libmp3lame"],
    batch: 1,
    video: { codec: "av01.0.00M.08", codecType: CodecType.av1 },
    audio: { codec: "", codecType: CodecType.mp3, config: [] },
  },
])("$codecs.1 and its sound in batches of $batch s", async ({ codecs, batch, ...tracks }) => {
  const film = await makeFilm(...codecs);
  const source = cutSamples(new Uint8Array(await readFile(film)));
  const collector = createCollector({}, { mp3: true });
  const audioTrack = Object.assign(aacTrack(source.audioTimescale), tracks.audio);
  const videoTrack = Object.assign(h264Track(source.videoTimescale, source.decConf), tracks.video);
  remuxAll(collector, source, batch, audioTrack, videoTrack);

  const [video, filmVideo, audio, filmAudio] = await Promise.all([
    frames(await write("video.mp4", videoOf(collector.segments)), "v"),
    frames(film, "v"),
    frames(await write("audio.mp4", audioOf(collector.segments)), "a"),
    frames(film, "a"),
  ]);
  expect(hashes(video)).toEqual(hashes(filmVideo));
  for (let i = 0; i < video.length; i++) {
    expect(video[i].time - video[0].time).toBeCloseTo(i / 25, 3);
  }
  expect(hashes(audio)).toEqual(hashes(filmAudio));
  expect(video[0].time - audio[0].time).toBeCloseTo(filmVideo[0].time - filmAudio[0].time, 3);
  expect(collector.errors).toEqual([]);
});

test("an encrypted film stays encrypted, and opens with its key", async () => {
  const encryption = ["-encryption_scheme", "cenc-aes-ctr", "-encryption_key", KEY];
  const film = await makeFilm(...h264, ...aac, ...encryption, "-encryption_kid", KEY);
  const source = cutSamples(new Uint8Array(await readFile(film)));
  const collector = createCollector();
  const videoTrack = h264Track(source.videoTimescale, source.decConf);
  Object.assign(videoTrack, { stsd: source.videoStsd, useSubSampleEnc: true });
  remuxAll(collector, source, 1, undefined, videoTrack);
  const file = await write("encrypted.mp4", videoOf(collector.segments));
  const key = ["-decryption_key", KEY];
  // Where ffmpeg can seek, it opens a single encrypted fragment only.
  const opened = await frames(file, "v", "-seekable", "0", ...key);
  expect(hashes(opened)).toEqual(hashes(await frames(film, "v", ...key)));
});

test("the shape of pixels and the rotation are written", async () => {
  const film = await makeFilm(...h264, ...aac);
  const source = cutSamples(new Uint8Array(await readFile(film)));
  const collector = createCollector();
  const videoTrack = h264Track(source.videoTimescale, source.decConf);
  Object.assign(videoTrack, { sar: { width: 4, height: 3 }, rotation: 90 });
  remuxAll(collector, source, 10, undefined, videoTrack);
  const file = await write("shape.mp4", videoOf(collector.segments));
  const { stdout } = await run("ffprobe", ["-v", "error", "-show_streams", file]);
  expect(stdout).toContain("sample_aspect_ratio=4:3");
  expect(stdout).toContain("rotation=-90");
  expect(collector.inits[0].video?.metadata).toMatchObject({ width: 360, height: 853 });
});
