import { readFile } from "node:fs/promises";
import { expect, vi } from "vitest";
import { concatBytes, ErrorDetails, KEvents, readUint32, writeUint32 } from "#player/base";
import { createCollector, h264Track } from "#player/testing/collect";
import { expectOutputOf, outputFrames } from "#player/testing/compare";
import { boxes, cutSamples } from "#player/testing/cut-samples";
import { createInlineFeeder } from "#player/testing/feeder";
import { type Frame, frames, hashes, heardFrames } from "#player/testing/frames";
import { test } from "#player/testing/test-together";
import { makeMedia } from "#testing";
import { createAudioTrack } from "../../records/tracks.ts";
import { ascii, type Box, box, uint32, uint64, writeBoxes, zeros } from "../../remux/mp4-boxes.ts";
import { readBoxes } from "./boxes.ts";

// Other browsers than Chromium take no decode times below zero, which moves the first pictures.
vi.hoisted(() => vi.stubGlobal("navigator", { userAgent: "Chrome/140.0.0.0 Safari/537.36" }));

const h264 = ["-c:v", "libx264", "-preset", "veryfast", "-bf", "3"];
const hevc = ["-c:v", "libx265", "-preset", "ultrafast", "-x265-params", "log-level=0"];
const av1 = ["-c:v", "libaom-av1", "-cpu-used", "8"];
const FAST_START = ["-movflags", "+faststart"];
const FRAGMENTS = ["-movflags", "frag_keyframe+empty_moov+default_base_moof"];
const FRAGMENTS_WITH_EDITS = ["-movflags", "frag_keyframe+delay_moov"];

const makeFilm = (...options: string[]) =>
  makeMedia("film.mp4", [
    "-f",
    "lavfi",
    "-i",
    "testsrc2=s=160x90:r=25:d=3",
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
    ...options,
  ]);
const read = async (file: string) => new Uint8Array(await readFile(file));

test.each([
  ["the index in front", FAST_START],
  ["the index at the end", []],
  ["fragments", FRAGMENTS],
  ["fragments and edit lists", FRAGMENTS_WITH_EDITS],
  ["a fragment for each track", ["-movflags", "frag_keyframe+delay_moov+separate_moof"]],
])("a film with %s, in pieces of any size", async (_, layout) => {
  const film = await makeFilm(...h264, ...layout);
  const file = await read(film);
  const feeders = [undefined, 4096, 100].map((pieceSize) =>
    createInlineFeeder().load(file, { pieceSize }),
  );
  await expectOutputOf(feeders, film);
  for (const feeder of feeders) {
    expect(feeder.payloads(KEvents.ERROR)).toEqual([]);
    expect(feeder.payloads(KEvents.PARSED_DATA)).not.toEqual([]);
  }
});

test.each([[[...hevc, "-c:a", "libmp3lame"]], [[...av1, "-c:a", "libopus"]]])(
  "%s",
  async (codecs) => {
    const film = await makeFilm(...codecs);
    const typeSupported = { hevc: true, mp3: true, mpeg: false };
    const feeder = createInlineFeeder({ typeSupported }).load(await read(film), {
      pieceSize: 4096,
    });
    await expectOutputOf(feeder, film);
    expect(feeder.payloads(KEvents.ERROR)).toEqual([]);
  },
);

test("Opus that doesn't tell its first rate", async () => {
  const film = await makeFilm(...h264, "-c:a", "libopus", ...FAST_START);
  const file = await read(film);
  writeUint32(0, file, Buffer.from(file.buffer).indexOf("dOps") + 8);
  await expectOutputOf(createInlineFeeder().load(file), film);
});

test.each([
  [true, 75],
  [false, 0],
])("HEVC with software decoding: %s, next to its sound", async (wasmDecoderEnabled, count) => {
  const film = await makeFilm(...hevc);
  const feeder = createInlineFeeder({ config: { wasmDecoderEnabled } }).load(await read(film));
  const raw = feeder.payloads(KEvents.RAW_DATA);
  expect(raw.map(({ type }) => type)).toEqual(count ? ["decoderConfig", "videoFrame"] : []);
  const pictures = raw.slice(1).flatMap(({ samples }) => samples);
  expect(pictures.filter(({ units }) => units.every(({ data }) => data.length > 0))).toHaveLength(
    count,
  );
  const sound = heardFrames(await frames(film, "a"));
  expect(hashes((await outputFrames(feeder)).audio)).toEqual(hashes(sound));
  expect(feeder.segments("video")).toEqual([]);
});

/** Seconds between a picture and a sound that both files have, by the first file and the second. */
function distances(a: { video: Frame[]; audio: Frame[] }, b: { video: Frame[]; audio: Frame[] }) {
  const [picture, sound] = [b.video[30], b.audio[50]];
  const timeIn = (list: Frame[], { hash }: Frame) =>
    list.find((frame) => frame.hash === hash)?.time;
  return [a, b].map(
    ({ video, audio }) => (timeIn(video, picture) ?? 0) - (timeIn(audio, sound) ?? 0),
  );
}

test.each([
  ["a film", FAST_START],
  ["fragments", FRAGMENTS_WITH_EDITS],
])("picture and sound stay together when %s cut by edit lists", async (_, layout) => {
  const film = await makeFilm(...h264);
  const cut = await makeMedia("cut.mp4", ["-ss", "1.3", "-i", film, "-c", "copy", ...layout]);
  const output = await outputFrames(createInlineFeeder().load(await read(cut)));
  const source = { video: await frames(film, "v"), audio: await frames(film, "a") };
  const [before, after] = distances(source, output);
  expect(after).toBeCloseTo(before, 3);
});

test.each([
  ["an unknown codec", [], ["-c:v", "mpeg4"], "video codec unsupported"],
  ["an unknown sound", [], ["-c:a", "libvorbis"], "audio codec unsupported"],
  ["a cut between key pictures", ["-ss", "1.3"], [], "edit list begins between key pictures"],
  ["pictures that end early", ["-t", "1"], [], "sound goes on without pictures"],
  ["nothing special", [], [], undefined],
])("a film with %s says whether an element plays more of it", async (_, part, codec, leftOut) => {
  const film = await makeFilm(...h264);
  const other = await makeMedia("other.mp4", [
    ...part,
    "-i",
    film,
    "-i",
    film,
    "-map",
    "0:v",
    "-map",
    "1:a",
    "-c",
    "copy",
    ...codec,
    ...FAST_START,
  ]);
  const feeder = createInlineFeeder().load(await read(other));
  expect(feeder.payloads(KEvents.METADATA)[0].leftOut).toBe(leftOut);
});

test("so does one whose units have short lengths", async () => {
  const file = await read(await makeFilm(...h264, ...FAST_START));
  // The record says two bytes.
  file[Buffer.from(file.buffer).indexOf("avcC") + 8] = 0xfd;
  const [metadata] = createInlineFeeder().load(file).payloads(KEvents.METADATA);
  expect(metadata.leftOut).toBe("video codec unsupported");
});

test("so does one whose pictures can't be told from other tracks", async () => {
  const file = await read(await makeFilm(...h264, ...FAST_START));
  const handler = Buffer.from(file.buffer).indexOf("vide");
  file.fill(0, handler, handler + 4);
  const [metadata] = createInlineFeeder().load(file).payloads(KEvents.METADATA);
  expect(metadata.leftOut).toBe("damaged track");
});

test.each([
  ["whose first half lies behind the second", "indexOf", 1 / 2, 0],
  ["whose sound lies far behind its pictures", "lastIndexOf", 1, 2 ** 20],
] as const)("so does one %s", async (_, search, part, gap) => {
  const file = await read(await makeFilm(...h264, ...FAST_START));
  const table = Buffer.from(file.buffer)[search]("stco");
  const count = readUint32(file, table + 8);
  for (let chunk = 0; chunk < part * count; chunk++) {
    const at = table + 12 + 4 * chunk;
    writeUint32(readUint32(file, at) + file.length + gap, file, at);
  }
  const feeder = createInlineFeeder().load(concatBytes([file, zeros(gap), file]));
  expect(feeder.payloads(KEvents.METADATA)[0].leftOut).toBe("what plays together lies apart");
});

test("a film whose sound pauses needs no element, though much of the film lies before the next sound", async () => {
  const film = await makeMedia("pause.mp4", [
    "-f",
    "lavfi",
    "-i",
    "testsrc2=s=640x360:r=5:d=30",
    "-f",
    "lavfi",
    "-i",
    "sine=d=30",
    "-af",
    "aselect=lt(t\\,1)+gt(t\\,28)",
    "-c:v",
    "libx264",
    "-preset",
    "ultrafast",
    "-g",
    "5",
    ...FAST_START,
  ]);
  const feeder = createInlineFeeder().load(await read(film));
  expect(feeder.payloads(KEvents.METADATA)[0].leftOut).toBeUndefined();
});

test("damaged boxes that playback can do without are left out", async () => {
  const film = await makeFilm(...h264, "-metadata", "title=A film", ...FAST_START);
  const file = await read(film);
  const placeOf = (name: string) => Buffer.from(file.buffer).indexOf(name);
  // Groups of samples without end, and user data that end within the head of a box.
  writeUint32(2 ** 32 - 1, file, placeOf("sbgp") + 12);
  file[placeOf("meta") - 1] -= 2;
  await expectOutputOf(createInlineFeeder().load(file), film);
});

test("the images of a sound's chapters make no film of it", async () => {
  const file = await read(await makeFilm("-c:v", "mjpeg", ...FAST_START));
  // The last of the flags says that the track is on.
  file[Buffer.from(file.buffer).indexOf("tkhd") + 7] = 0;
  const feeder = createInlineFeeder().load(file);
  expect(feeder.payloads(KEvents.METADATA)[0].leftOut).toBe(undefined);
  expect(feeder.payloads(KEvents.VIDEO_CODEC_DETECTED)).toEqual([]);
});

/** Joins films without sound as editors do that encode nothing: each keeps its own description. */
function joinFilms(films: Uint8Array[]): Uint8Array {
  const containers = ["trak", "mdia", "minf", "stbl"];
  const tables = films.map((film) =>
    containers.reduce((bytes, name) => boxes(bytes, name)[0], boxes(film, "moov")[0]),
  );
  const rows = (name: string, from: number) =>
    tables.map((table) => boxes(table, name)[0].subarray(from));
  const fileType = box("ftyp", boxes(films[0], "ftyp")[0]);
  const media = films.map((film) => boxes(film, "mdat")[0]);
  const start = fileType.size + 8;
  const sizes = rows("stsz", 12);
  const [first, second] = sizes.map(({ length }) => length / 4);
  const joined: Record<string, Uint8Array[] | undefined> = {
    stsd: [uint32(0, 2), ...rows("stsd", 8)],
    stts: [uint32(0, 1, first + second), rows("stts", 12)[0]],
    stsc: [uint32(0, 2, 1, first, 1, 2, second, 2)],
    stco: [uint32(0, 2, start, start + media[0].length)],
    stsz: [uint32(0, 0, first + second), ...sizes],
    // That of the first one would end the film with it.
    edts: [],
  };
  const join = (bytes: Uint8Array): Box[] =>
    Array.from(readBoxes(bytes), ({ name, data }) =>
      box(name, ...(containers.includes(name) ? join(data) : (joined[name] ?? [data]))),
    );
  const index = box("moov", ...join(boxes(films[0], "moov")[0]));
  return writeBoxes(fileType, box("mdat", ...media), index);
}

test("films that were joined without encoding play one after the other", async () => {
  const parts = await Promise.all(
    ["high", "baseline"].map((profile) => {
      const source = ["-f", "lavfi", "-i", "testsrc2=s=160x90:r=25:d=1", "-pix_fmt", "yuv420p"];
      return makeMedia("part.mp4", [...source, ...h264, "-bf", "0", "-profile:v", profile]);
    }),
  );
  const film = joinFilms(await Promise.all(parts.map(read)));
  const { video } = await outputFrames(createInlineFeeder().load(film));
  const sources = await Promise.all(parts.map((part) => frames(part, "v")));
  expect(hashes(video)).toEqual(hashes(sources.flat()));
});

test("loading starts again at any key frame", async () => {
  const film = await makeFilm(...h264, ...FAST_START);
  const file = await read(film);
  const feeder = createInlineFeeder().load(file);
  const whole = await outputFrames(feeder);
  const [{ keyframes = [], videoFramesInfo = [] }] = feeder.payloads(KEvents.METADATA);
  expect(keyframes.map(({ time }) => time)).toEqual([0, 1, 2]);
  // The first picture is put out a little early, to begin with the sound.
  const [, ...listed] = Array.from(videoFramesInfo, (time) => time.toFixed(3));
  expect(listed).toEqual(whole.video.slice(1).map(({ time }) => time.toFixed(3)));

  const [start, second, third] = keyframes;
  const index = file.subarray(0, start.position);
  for (const [entered, { time, position }] of [
    [createInlineFeeder().push(index, { fragEnd: false }), second],
    [feeder, second],
    [feeder, third],
  ] as const) {
    entered.replies.length = 0;
    const place = { timeOffset: time, accurateTimeOffset: false };
    entered.push(file.subarray(position), { ...place, pieceSize: 100 });
    const { video, audio } = await outputFrames(entered);
    expect(hashes(video)).toEqual(hashes(whole.video.slice(25 * time)));
    expect(hashes(audio)).toEqual(hashes(whole.audio.slice(-audio.length)));
    expect(audio[0].time).toBeLessThan(time + 0.04);
    expect(video[5].time).toBeCloseTo(whole.video[25 * time + 5].time, 3);
    expect(audio[5].time).toBeCloseTo(whole.audio.slice(-audio.length)[5].time, 3);
  }
});

test("so it does at the places of a segment index", async () => {
  const film = await makeFilm(...h264, "-movflags", "cmaf+frag_keyframe+global_sidx");
  const file = await read(film);
  // ffmpeg does not say that the fragments begin with key frames.
  const index = Buffer.from(file.buffer).indexOf("sidx") + 4;
  for (let reference = 0; reference < 3; reference++) file[index + 40 + 12 * reference] = 0x90;
  const feeder = createInlineFeeder().push(file);
  const whole = await outputFrames(feeder);
  const [{ keyframes }] = feeder.payloads(KEvents.KEY_FRAME_INDEXS);
  expect(keyframes.map(({ time }) => time)).toEqual([0, 1, 2]);

  feeder.replies.length = 0;
  feeder.push(file.subarray(keyframes[2].position), { timeOffset: 2, accurateTimeOffset: false });
  const { video, audio } = await outputFrames(feeder);
  expect(hashes(video)).toEqual(hashes(whole.video.slice(50)));
  expect(video[5].time).toBeCloseTo(whole.video[55].time, 3);
  expect(audio[5].time).toBeCloseTo(whole.audio.slice(-audio.length)[5].time, 3);
});

test.each([
  ["a film", []],
  ["sound alone", ["-vn"]],
])("%s that begins late in its file is entered at the times of its output", async (_, part) => {
  const film = await makeMedia("late.mp4", [
    "-f",
    "lavfi",
    "-i",
    "testsrc2=s=160x90:r=25:d=12",
    "-f",
    "lavfi",
    "-i",
    "aevalsrc=sin(300*t*t):s=48000:d=12",
    "-pix_fmt",
    "yuv420p",
    ...h264,
    ...part,
    ...FAST_START,
    "-output_ts_offset",
    "3",
  ]);
  const file = await read(film);
  const feeder = createInlineFeeder().load(file);
  const whole = await outputFrames(feeder);
  const [{ keyframes = [], duration }] = feeder.payloads(KEvents.METADATA);
  expect(duration).toBeCloseTo(12, 1);

  const { time, position } = keyframes[1];
  feeder.replies.length = 0;
  feeder.push(file.subarray(position), { timeOffset: time, accurateTimeOffset: false });
  const { audio } = await outputFrames(feeder);
  expect(Math.abs(audio[0].time - time)).toBeLessThan(0.1);
  expect(audio[5].time).toBeCloseTo(whole.audio.slice(-audio.length)[5].time, 3);
});

test("a host that knows no ranges sends the whole film again", async () => {
  const film = await makeFilm(...h264, ...FAST_START);
  const file = await read(film);
  const feeder = createInlineFeeder().push(file);
  feeder.replies.length = 0;
  await expectOutputOf(feeder.push(file, { pieceSize: 4096, accurateTimeOffset: false }), film);
});

test("loading starts where only the picture goes on", async () => {
  const film = await makeFilm(...h264, "-af", "atrim=end=1");
  const file = await read(film);
  const feeder = createInlineFeeder().load(file);
  const position = feeder.payloads(KEvents.METADATA)[0].keyframes?.[2].position;
  feeder.replies.length = 0;
  feeder.push(file.subarray(position), { timeOffset: 2, accurateTimeOffset: false });
  const { video } = await outputFrames(feeder);
  expect(hashes(video)).toEqual(hashes((await frames(film, "v")).slice(50)));
});

test("a film whose sound ends early is played before it is loaded", async () => {
  const film = await makeMedia("film.mp4", [
    "-f",
    "lavfi",
    "-i",
    "testsrc2=s=160x90:r=25:d=20",
    "-f",
    "lavfi",
    "-i",
    "sine=sample_rate=48000:duration=1",
    "-pix_fmt",
    "yuv420p",
    ...h264,
    ...FAST_START,
  ]);
  const file = await read(film);
  const feeder = createInlineFeeder({ config: { enableRemuxBufferSecLimit: false } });
  feeder.push(file.subarray(0, 0.95 * file.length), { pieceSize: 4096, fragEnd: false });
  expect(feeder.segments("video").at(-1)?.endPTS).toBeGreaterThan(14);
});

const key = "76a6c65c5ea762046bd749a2e632ccbb";
const encryption = ["-encryption_scheme", "cenc-aes-ctr", "-encryption_key", key];

test("a film goes on in fragments behind the samples that its index lists", async () => {
  const film = await makeFilm("-c:v", "libx264", "-bf", "0", "-movflags", "isml+frag_keyframe");
  const file = await read(film);
  const feeder = createInlineFeeder();
  await expectOutputOf(feeder.push(file, { pieceSize: 4096 }), film);
  const position = feeder.payloads(KEvents.METADATA)[0].keyframes?.[0].position;
  feeder.replies.length = 0;
  await expectOutputOf(feeder.push(file.subarray(position)), film);
});

test("a film whose pictures can't be decoded is entered anywhere for its sound", async () => {
  const file = await read(await makeFilm("-c:v", "mpeg4"));
  const feeder = createInlineFeeder().load(file);
  const whole = await outputFrames(feeder);
  const entry = feeder.payloads(KEvents.METADATA)[0].keyframes?.[2];
  feeder.replies.length = 0;
  feeder.push(file.subarray(entry?.position), { timeOffset: 2, accurateTimeOffset: false });
  const { audio } = await outputFrames(feeder);
  expect(audio.length).toBeLessThan(60);
  expect(hashes(audio)).toEqual(hashes(whole.audio.slice(-audio.length)));
});

test("encrypted fragments keep their encryption, and open with the key", async () => {
  const film = await makeFilm(...h264, ...encryption, "-encryption_kid", key);
  const { video, videoTimescale, videoStsd, decConf } = cutSamples(await read(film));
  const track = h264Track(videoTimescale, decConf);
  Object.assign(track, { samples: video, stsd: videoStsd, useSubSampleEnc: true });
  const writer = createCollector();
  writer.remuxer.remux(createAudioTrack(0), track, 0, false, true, true, [zeros(24)]);
  const fragments = concatBytes(writer.segments.map(({ payload }) => payload));

  const feeder = createInlineFeeder().push(fragments, { pieceSize: 4096 });
  const output = await outputFrames(feeder, "-seekable", "0", "-decryption_key", key);
  expect(hashes(output.video)).toEqual(hashes(await frames(film, "v", "-decryption_key", key)));
});

/** Adds boxes to the index of a film, which is its last box. */
function extendIndex(file: Uint8Array, extend: (index: Uint8Array) => Parameters<typeof box>[1][]) {
  const moov = [...readBoxes(file)].find(({ name }) => name === "moov");
  if (!moov) throw new Error("no moov");
  const index = writeBoxes(box("moov", ...extend(moov.data)));
  return concatBytes([file.subarray(0, -moov.size), index]);
}

test.each([
  ["with", [box("pssh", zeros(24))]],
  ["without", []],
])("so does an encrypted film without fragments, %s protection system", async (_, systems) => {
  const film = await makeFilm(...h264, ...encryption, "-encryption_kid", key);
  const file = extendIndex(await read(film), (index) => [index, ...systems]);
  const feeder = createInlineFeeder().load(file);
  const output = await outputFrames(feeder, "-seekable", "0", "-decryption_key", key);
  const source = (kind: "v" | "a") => frames(film, kind, "-decryption_key", key);
  expect(hashes(output.video)).toEqual(hashes(await source("v")));
  expect(hashes(output.audio)).toEqual(hashes(heardFrames(await source("a"))));
});

test.each([
  ["an empty track", "in front", 0],
  ["a preview", "behind", 2],
])("a film is played that has %s %s", async (_, place, pictures) => {
  const film = await makeFilm(...h264);
  const file = extendIndex(await read(film), (index) => {
    const [track] = boxes(index, "trak");
    const other = track.slice();
    const sizes = Buffer.from(other.buffer).indexOf("stsz");
    writeUint32(pictures, other, sizes + 12);
    return place === "behind" ? [index, box("trak", other)] : [box("trak", other), index];
  });
  await expectOutputOf(createInlineFeeder().load(file), film);
});

const ftyp = writeBoxes(box("ftyp", ascii("isom"), uint32(512), ascii("isom")));

test.each([
  ["32 bits", [uint32(108), ascii("mdat")], 128],
  ["64 bits", [uint32(1), ascii("mdat"), uint64(2 ** 33)], 20 + 2 ** 33],
])("the index is looked for behind media data whose size has %s", (_, head, pos) => {
  const feeder = createInlineFeeder();
  feeder.push(concatBytes([ftyp, ...head, zeros(50)]), { pieceSize: 7 });
  expect(feeder.payloads(KEvents.MP4_NOT_FASTSTART)).toEqual([{ pos }]);
  expect(feeder.payloads(KEvents.ERROR)).toEqual([]);
});

test("media data without end in front of the index is an error", () => {
  const feeder = createInlineFeeder();
  feeder.push(concatBytes([ftyp, uint32(0), ascii("mdat"), zeros(50)]));
  expect(feeder.payloads(KEvents.ERROR)).toMatchObject([
    { details: ErrorDetails.PARSING_ERROR, fatal: true },
  ]);
});
