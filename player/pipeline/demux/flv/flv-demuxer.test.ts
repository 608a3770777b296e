import { readFile } from "node:fs/promises";
import { beforeAll, describe, expect, vi } from "vitest";
import { concatBytes, KEvents } from "#player/base";
import { expectOutputOf, outputFrames } from "#player/testing/compare";
import { cutSamples } from "#player/testing/cut-samples";
import { createInlineFeeder } from "#player/testing/feeder";
import {
  flvHeader,
  flvTag,
  type VideoTagForm,
  withLength,
  writeFlv,
} from "#player/testing/flv-writer";
import { frames, hashes } from "#player/testing/frames";
import { test } from "#player/testing/test-together";
import { makeMedia } from "#testing";
import { FlvTagType } from "./tag-reader.ts";

// Other browsers get no decode times below zero, which moves the first pictures.
vi.hoisted(() => vi.stubGlobal("navigator", { userAgent: "Chrome/130.0.0.0 Safari/537.36" }));

const h264 = ["-c:v", "libx264", "-preset", "veryfast", "-bf", "3"];
const hevc = ["-c:v", "libx265", "-preset", "ultrafast", "-x265-params", "log-level=0"];
const av1 = ["-c:v", "libaom-av1", "-cpu-used", "8"];

const makeFilm = (codecs: string[], rate = 48000) =>
  makeMedia("film.mp4", [
    "-f",
    "lavfi",
    "-i",
    "testsrc2=s=160x90:r=25:d=3",
    "-f",
    "lavfi",
    "-i",
    `sine=frequency=440:sample_rate=${rate}:duration=3`,
    "-pix_fmt",
    "yuv420p",
    "-g",
    "25",
    "-ac",
    "2",
    ...codecs,
  ]);
const read = async (file: string) => new Uint8Array(await readFile(file));
/** Times in FLV are whole milliseconds. */
const TOLERANCE = 0.002;

test.each(["aac", "libmp3lame"])("H.264 and %s in pieces of any size", async (audioCodec) => {
  const film = await makeFilm([...h264, "-c:a", audioCodec], 44100);
  const stream = await read(await makeMedia("film.flv", ["-i", film, "-c", "copy"]));
  const feeders = [undefined, 64 * 1024, 4096, 100].map((pieceSize) =>
    createInlineFeeder({ typeSupported: { mp3: true, mpeg: false } })
      .push(stream, { pieceSize })
      .end(),
  );
  await expectOutputOf(feeders, film, TOLERANCE);
  expect(feeders.flatMap((feeder) => feeder.payloads(KEvents.ERROR))).toEqual([]);
});

test.each<[VideoTagForm, string[]]>([
  [7, h264],
  [12, hevc],
  ["hvc1", hevc],
  [13, av1],
  ["av01", av1],
])("video tags of the form %s", async (form, codecs) => {
  const film = await makeFilm(codecs);
  const feeder = createInlineFeeder({ typeSupported: { hevc: true } });
  feeder.push(writeFlv(cutSamples(await read(film)), form), { pieceSize: 4096 }).end();
  await expectOutputOf(feeder, film, TOLERANCE);
  expect(feeder.payloads(KEvents.ERROR)).toEqual([]);
});

test("lost sound is filled with silence of its length, and the pictures stay", async () => {
  const film = await makeFilm(h264);
  const samples = cutSamples(await read(film));
  const [video, sound, lost] = [await frames(film, "v"), hashes(await frames(film, "a")), 6];
  samples.audio.splice(60, lost);
  const feeder = createInlineFeeder().push(writeFlv(samples, 7), { pieceSize: 4096 }).end();
  const output = await outputFrames(feeder);
  expect(hashes(output.video)).toEqual(hashes(video));
  const [silence] = hashes(output.audio).slice(60);
  sound.splice(60, lost, ...new Array(lost).fill(silence));
  expect(hashes(output.audio)).toEqual(sound);
  output.audio.forEach(({ time }, i) => {
    expect(Math.abs(time - (i * 1024) / 48000)).toBeLessThan(TOLERANCE);
  });
});

test.each([
  ["begin anew", 100],
  ["jump 10 seconds ahead", 13_100],
  ["jump a minute ahead", 63_100],
])("a live stream whose time stamps %s goes on without a gap", async (_, startMs) => {
  const samples = cutSamples(await read(await makeFilm(h264)));
  const later = writeFlv(samples, 7, startMs).subarray(flvHeader.length);
  const source = concatBytes([writeFlv(samples, 7), later]);
  const feeder = createInlineFeeder({ config: { isLive: true } });
  feeder.push(source, { pieceSize: 4096 }).end();
  for (const type of ["video", "audio"] as const) {
    const segments = feeder.segments(type);
    for (const [i, segment] of segments.slice(1).entries()) {
      expect(segment.startDTS).toBeCloseTo(segments[i].endDTS, 3);
    }
    expect(segments[segments.length - 1].endDTS).toBeCloseTo(6.05, 1);
  }
  const pictures = feeder.segments("video").reduce((sum, { sampleCount }) => sum + sampleCount, 0);
  expect(pictures).toBe(150);
});

describe("tags", () => {
  const avcHead = [0x17, 0, 0, 0, 0];
  let record: Uint8Array;
  let slice: Uint8Array[];
  beforeAll(async () => {
    const { decConf, video } = cutSamples(await read(await makeFilm(h264)));
    record = decConf;
    slice = video[0].units.flatMap(withLength);
  });

  const picture = (time: number) => flvTag(FlvTagType.VIDEO, time, [0x17, 1, 0, 0, 0], ...slice);
  const configuration = () => flvTag(FlvTagType.VIDEO, 0, avcHead, record);
  const push = (...tags: Uint8Array[]) => {
    const feeder = createInlineFeeder().push(concatBytes(tags)).end();
    const errors = feeder.payloads(KEvents.ERROR).map(({ reason }) => reason);
    const video = feeder.segments("video").reduce((sum, { sampleCount }) => sum + sampleCount, 0);
    const audio = feeder
      .segments("audio")
      .flatMap(({ fillDuration, sampleCount }) => (fillDuration > 0 ? [] : [sampleCount]));
    return { feeder, errors, video, audio };
  };

  test("pictures without a configuration and tags of unknown types are skipped", () => {
    const unknown = flvTag(15, 20, [1, 2, 3]);
    const result = push(flvHeader, picture(0), configuration(), picture(0), unknown, picture(40));
    expect(result).toMatchObject({ errors: [], video: 2 });
  });

  test("pictures of one time stamp stay apart", () => {
    const { feeder } = push(flvHeader, configuration(), picture(0), picture(0));
    const times = feeder
      .segments("video")
      .flatMap((segment) => (segment.type === "video" ? segment.keyTime : []));
    expect(times).toHaveLength(2);
    expect(times[1].pts).toBeGreaterThan(times[0].pts);
  });

  test("sound of a new rate is described anew, also when its configuration begins a push", () => {
    const sound = (time: number) => flvTag(FlvTagType.AUDIO, time, [0xaf, 1], [0x21, 0x10, 4]);
    const rate = (...record: number[]) => flvTag(FlvTagType.AUDIO, 0, [0xaf, 0], record);
    const film = (start: number) =>
      [0, 40, 80, 120].flatMap((time) => [picture(start + time), sound(start + time)]);
    const feeder = createInlineFeeder()
      .push(concatBytes([flvHeader, configuration(), rate(0x11, 0x90), ...film(0)]), {
        fragEnd: false,
      })
      .push(concatBytes([rate(0x12, 0x10), ...film(160)]), {
        trackSwitch: false,
        contiguous: true,
      });
    const rates = feeder
      .payloads(KEvents.PARSING_INIT_SEGMENT)
      .flatMap(({ tracks }) => tracks.audio?.metadata.audioSampleRate ?? []);
    expect(rates).toEqual([48000, 44100]);
  });

  test("sound that was MP3 for a while is AAC again", () => {
    const aac = (time: number) => [
      flvTag(FlvTagType.AUDIO, time, [0xaf, 0], [0x11, 0x90]),
      flvTag(FlvTagType.AUDIO, time, [0xaf, 1], [0x21, 0x10, 4]),
    ];
    const frame = new Uint8Array(417);
    frame.set([0xff, 0xfb, 0x90]);
    const mp3 = flvTag(FlvTagType.AUDIO, 40, [0x2f], frame);
    const pictures = [0, 40, 80].map(picture);
    const feeder = createInlineFeeder({ typeSupported: { mp3: true, mpeg: false } });
    const tags = [...aac(0), pictures[0], mp3, pictures[1], ...aac(80), pictures[2]];
    feeder.push(concatBytes([flvHeader, configuration(), ...tags]));
    const codecs = feeder
      .payloads(KEvents.PARSING_INIT_SEGMENT)
      .flatMap(({ tracks }) => tracks.audio?.codec ?? []);
    expect(codecs).toEqual([codecs[0], "mp3", codecs[0]]);
    expect(codecs[0]).toMatch("mp4a");
  });

  test("sound of 5.5 kHz without a configuration is dropped, that of 44 kHz is played", () => {
    const sound = (flags: number) => flvTag(FlvTagType.AUDIO, 0, [flags, 1], [1, 0x18, 0x20, 7]);
    expect(push(flvHeader, configuration(), picture(0), sound(0xa3)).audio).toEqual([]);
    expect(push(flvHeader, configuration(), picture(0), sound(0xaf)).audio).toEqual([1]);
  });

  test("what can't be read is reported, and reading goes on", () => {
    const header = flvHeader.with(3, 2);
    const { errors, video } = push(
      header,
      flvTag(FlvTagType.VIDEO, 0, [0x90, 0x61, 0x76, 0x63, 0x31, 1]),
      flvTag(FlvTagType.VIDEO, 0, [0x12, 0]),
      flvTag(FlvTagType.VIDEO, 0, [0x17, 9, 0, 0, 0]),
      flvTag(FlvTagType.VIDEO, 0, avcHead, record.subarray(0, 9)),
      flvTag(FlvTagType.VIDEO, 0, [0x1c, 0, 0, 0, 0, 1]),
      configuration(),
      flvTag(FlvTagType.VIDEO, 0, [0x27, 1, 0, 0, 0], [0, 0, 1, 0, 0x41, 1]),
      picture(0),
    );
    expect(errors).toEqual([
      "Flv: wrong head",
      "Flv: Unsupported codec in video frame enhanced: avc1",
      "Flv: Unsupported codec in video frame: 2",
      "Flv: Invalid video packet type 9",
      "Invalid AVCDecoderConfigurationRecord",
      "Invalid HEVCDecoderConfigurationRecord",
    ]);
    expect(video).toBe(1);
  });
});

test("sound that begins late in a live stream isn't taken for the silence before it", async () => {
  const film = cutSamples(await read(await makeFilm(h264)));
  const silent = writeFlv({ ...film, audio: [] }, 7);
  const heard = writeFlv(film, 7, 3100).subarray(flvHeader.length);
  const feeder = createInlineFeeder({ config: { isLive: true } });
  feeder.push(concatBytes([silent, heard]), { pieceSize: 4096 });
  const sounds = feeder.payloads(KEvents.PARSING_INIT_SEGMENT).map(({ tracks }) => tracks.audio);
  expect(sounds.at(-1)?.metadata).toMatchObject({ audioSampleRate: 48_000 });
});
