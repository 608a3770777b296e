import { createCipheriv } from "node:crypto";
import { readFile } from "node:fs/promises";
import { beforeAll, describe, expect, vi } from "vitest";
import { concatBytes, KEvents, readAscii } from "#player/base";
import { allOutputFrames, expectOutputOf } from "#player/testing/compare";
import { cutSamples } from "#player/testing/cut-samples";
import { type ElementaryOptions, toTs } from "#player/testing/elementary";
import { createInlineFeeder } from "#player/testing/feeder";
import { frames, hashes } from "#player/testing/frames";
import { test } from "#player/testing/test-together";
import { cutTsPackets, type TsPacket } from "#player/testing/ts-packets";
import {
  AUDIO_PID,
  packAnywhere,
  packLastSlices,
  packShifted,
  packUnits,
  type TimedUnit,
  VIDEO_PID,
  writeTs,
} from "#player/testing/ts-writer";
import { makeMedia } from "#testing";

// Other browsers get no decode times below zero, which moves the first pictures.
vi.hoisted(() => vi.stubGlobal("navigator", { userAgent: "Chrome/130.0.0.0 Safari/537.36" }));

const h264 = ["-c:v", "libx264", "-preset", "veryfast", "-bf", "3"];
const hevc = ["-c:v", "libx265", "-preset", "ultrafast", "-x265-params", "log-level=0"];

const codecs = { h264, hevc, av1: ["-c:v", "libaom-av1", "-cpu-used", "8"] };

const makeFilm = (...codecs: string[]) =>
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
    ...codecs,
  ]);

/** Plays a stream in pieces of these sizes. */
const play = (stream: Uint8Array, ...pieceSizes: (number | undefined)[]) =>
  pieceSizes.map((pieceSize) => {
    const feeder = createInlineFeeder({ typeSupported: { hevc: true, mp3: true, mpeg: false } });
    feeder.push(stream, { pieceSize }).end();
    expect(feeder.payloads(KEvents.ERROR)).toEqual([]);
    return feeder;
  });

test.each([[[...h264, "-c:a", "aac"]], [[...hevc, "-c:a", "libmp3lame"]]])(
  "%s in pieces of any size",
  async (codecs) => {
    const film = await makeFilm(...codecs);
    const stream = await readFile(await makeMedia("film.ts", ["-i", film, "-c", "copy"]));
    await expectOutputOf(play(new Uint8Array(stream), undefined, 64 * 1024, 4096, 100), film);
  },
);

const cutFilm = async (film: string) => cutSamples(new Uint8Array(await readFile(film)));

test.each<[string, typeof packUnits, ElementaryOptions]>([
  ["H.264 in packets cut anywhere", packAnywhere, {}],
  ["H.264 without delimiters in packets cut anywhere", packAnywhere, { delimiters: false }],
  ["HEVC in packets cut anywhere", packAnywhere, { codec: "hevc" }],
  ["AV1", packUnits, { codec: "av1" }],
  ["times that run over", packUnits, { start: 2 ** 33 - 120_000 }],
])("%s", async (_, pack, options) => {
  const film = await makeFilm(...codecs[options.codec ?? "h264"]);
  const stream = toTs(await cutFilm(film), pack, options);
  await expectOutputOf(play(stream, undefined, 4096), film);
});

test("fragments go on where the one before ended, also when only some are encrypted", async () => {
  const film = await makeFilm(...h264);
  const { video, audio, ...rest } = await cutFilm(film);
  const [key, iv] = [new Uint8Array(16).fill(3), new Uint8Array(16).fill(5)];
  const fragments = [0, 1, 2].map((second) => {
    const sounds = audio.slice(47 * second, second < 2 ? 47 * (second + 1) : undefined);
    const pictures = video.slice(25 * second, 25 * (second + 1));
    const bytes = toTs({ ...rest, video: pictures, audio: sounds });
    if (second === 1) return { bytes, decryptdata: null };
    const cipher = createCipheriv("aes-128-cbc", key, iv);
    const encrypted = concatBytes([cipher.update(bytes), cipher.final()]);
    return { bytes: encrypted, decryptdata: { method: "AES-128", key, iv } };
  });
  const feeders = [undefined, 4096, 100].map((pieceSize) => {
    const feeder = createInlineFeeder();
    fragments.forEach(({ bytes, decryptdata }, i) => {
      const place = { timeOffset: i, trackSwitch: i === 0, contiguous: i > 0 };
      feeder.push(bytes, { ...place, decryptdata, pieceSize });
    });
    return feeder;
  });
  await expectOutputOf(feeders, film);
  for (const feeder of feeders) {
    expect(feeder.payloads(KEvents.ERROR)).toEqual([]);
    expect(feeder.payloads(KEvents.PARSED_DATA)).toHaveLength(3);
  }
});

test("takes the first of several programs", async () => {
  const [film, other] = [await makeFilm(...h264), await makeFilm(...hevc)];
  const stream = await makeMedia("programs.ts", [
    "-i",
    film,
    "-i",
    other,
    "-map",
    "0",
    "-map",
    "1",
    "-c",
    "copy",
    "-program",
    "title=first:st=0:st=1",
    "-program",
    "title=second:st=2:st=3",
  ]);
  const feeder = createInlineFeeder()
    .push(new Uint8Array(await readFile(stream)))
    .end();
  await expectOutputOf(feeder, film);
});

test("finds the picture behind many sound tracks, in a program map of several packets", async () => {
  const film = await makeFilm(...h264);
  const sounds = new Array(40).fill(["-map", "0:a"]).flat();
  const stream = await makeMedia("sounds.ts", ["-i", film, ...sounds, "-map", "0:v", "-c", "copy"]);
  await expectOutputOf(play(new Uint8Array(await readFile(stream)), undefined, 100), film);
});

test.each([undefined, 4096])("pictures of a new size, in pieces of %s bytes", async (pieceSize) => {
  const film = await makeFilm(...h264);
  const small = await makeMedia("small.mp4", ["-i", film, "-vf", "scale=96:54", ...h264]);
  const stream = concatBytes([
    toTs(await cutFilm(film)),
    toTs(await cutFilm(small), packUnits, { start: 90_000 * 4 }),
  ]);
  const feeder = createInlineFeeder().push(stream, { pieceSize }).end();
  const widths = feeder
    .payloads(KEvents.PARSING_INIT_SEGMENT)
    .map(({ tracks }) => tracks.video?.metadata.codedWidth);
  expect(widths).toEqual([160, 96]);
  const counts: number[] = [];
  for (const { payload, sampleCount } of feeder.segments("video")) {
    if (readAscii(payload, 4, 4) === "ftyp") counts.push(0);
    counts[counts.length - 1] += sampleCount;
  }
  expect(counts).toEqual([75, 75]);
});

interface Fragments {
  count: number;
  /** Frames of the next fragment that one has too. */
  repeated?: (index: number) => number;
  /** How many are missing behind the second. */
  lost?: number;
  restarts?: boolean;
}

describe("streams with faults", () => {
  let film: string;
  /** The program's tables, and everything else. */
  let tables: Uint8Array[];
  let packets: TsPacket[];
  beforeAll(async () => {
    film = await makeFilm(...h264, "-slices", "4");
    const all = cutTsPackets(toTs(await cutFilm(film)));
    tables = all.slice(0, 2).map(({ bytes }) => bytes);
    packets = all.slice(2);
  });
  const bytesOf = (list: TsPacket[]) => list.map(({ bytes }) => bytes);

  test("one that begins in the middle of a group of pictures starts at the next", async () => {
    const pictures = packets.filter(({ pid, startsUnit }) => pid === VIDEO_PID && startsUnit);
    const rest = packets.slice(packets.indexOf(pictures[10]));
    const feeders = play(concatBytes([...tables, ...bytesOf(rest)]), undefined, 4096, 100);
    const [video, audio] = [await frames(film, "v"), await frames(film, "a")];
    for (const output of await allOutputFrames(feeders)) {
      expect(hashes(output.video)).toEqual(hashes(video).slice(25));
      expect(hashes(output.audio)).toEqual(hashes(audio).slice(-output.audio.length));
    }
    for (const feeder of feeders) {
      const described = feeder.payloads(KEvents.PARSING_INIT_SEGMENT);
      expect(described.map(({ tracks }) => Object.keys(tracks))).toEqual([["audio", "video"]]);
    }
  });

  test("the last slices of a picture stay with it when their packet says another time", async () => {
    const stream = toTs(await cutFilm(film), packLastSlices);
    await expectOutputOf(play(stream, undefined, 4096), film);
  });

  test("packets in front of the program map are read once that is there", async () => {
    const [early, late] = [bytesOf(packets.slice(0, 200)), bytesOf(packets.slice(200))];
    const stream = concatBytes([...early, ...tables, ...late]);
    await expectOutputOf(play(stream, undefined, 4096), film);
  });

  test("packets are found again behind a lost byte, which is one error", async () => {
    const empty = new Uint8Array(2 * 188 - 1);
    empty.set([0x47, 0x1f, 0xff, 0x10]);
    const stream = concatBytes([...tables, empty, ...bytesOf(packets)]);
    const feeders = [undefined, 4096, 100].map((pieceSize) =>
      createInlineFeeder().push(stream, { pieceSize }).end(),
    );
    await expectOutputOf(feeders, film);
    for (const feeder of feeders) {
      expect(feeder.payloads(KEvents.ERROR)).toMatchObject([
        { reason: "TS packet did not start with 0x47", fatal: false },
      ]);
    }
  });

  test.each<[string, Fragments]>([
    ["each fragment repeats some", { count: 15, repeated: () => 3 }],
    ["one repeats some and others are lost", { count: 15, repeated: (i) => (i ? 0 : 3), lost: 6 }],
    ["the clock begins anew with each fragment", { count: 3, restarts: true }],
  ])("sound keeps its time where %s", async (_, fragments) => {
    const { count, repeated = () => 0, lost = 0, restarts = false } = fragments;
    const { video, audio, ...rest } = await cutFilm(film);
    const feeder = createInlineFeeder();
    for (let i = 0; i < count; i++) {
      if (i > 1 && i <= lost) continue;
      const [from, to] = [i, i + 1].map((part) => part / count);
      const pictures = video.slice(from * video.length, to * video.length);
      const sounds = audio.slice(from * audio.length, to * audio.length + repeated(i));
      const start = restarts ? 90_000 * (1 - 3 * from) : 90_000;
      const fragment = toTs({ ...rest, video: pictures, audio: sounds }, packUnits, { start });
      const place = { timeOffset: 3 * from, trackSwitch: i === 0, contiguous: i > 0 };
      feeder.push(fragment, place);
    }
    const sound = feeder.segments("audio");
    expect(Math.abs(sound[sound.length - 1].endDTS - 3)).toBeLessThan(0.3);
  });

  test.each(["aac", "mp2"])("joined recordings with %s play one after the other", async (codec) => {
    const source = ["-i", film, "-c:v", "copy", "-c:a", codec];
    const recording = new Uint8Array(await readFile(await makeMedia("joined.ts", source)));
    const [feeder] = play(concatBytes([recording, recording]), 4096);
    const [{ video }] = await allOutputFrames([feeder]);
    const pictures = hashes(await frames(film, "v"));
    expect(hashes(video)).toEqual([...pictures, ...pictures]);
    expect(video[video.length - 1].time).toBeCloseTo(5.96, 1);
    const sound = feeder.segments("audio");
    expect(Math.abs(sound[sound.length - 1].endDTS - 6)).toBeLessThan(0.1);
  });

  test("damage that looks like the header of a sound frame doesn't end the playback", async () => {
    const damage = Uint8Array.of(0xff, 0xf1, 0x7c, 0x80, 2, 0, 0, 0);
    const { audio, ...rest } = await cutFilm(film);
    const stream = toTs({ ...rest, audio }, (units) =>
      packUnits(units).map(({ times, payload }, i) => {
        const isDamaged = i === 40 && payload[0] === 0xff;
        return { times, payload: isDamaged ? concatBytes([damage, payload]) : payload };
      }),
    );
    const feeder = createInlineFeeder().push(stream);
    expect(feeder.payloads(KEvents.ERROR)).toMatchObject([{ fatal: false }]);
    const frameCount = feeder.segments("audio").reduce((sum, part) => sum + part.sampleCount, 0);
    expect(frameCount).toBe(audio.length);
  });

  test("sound whose frames are cut by packets keeps its time behind a loss", async () => {
    const packSound = (units: readonly TimedUnit[]) => packShifted(units).toSpliced(40, 50);
    const isSound = ([{ data }]: readonly TimedUnit[]) => data[0] > 0; // It has no start codes.
    const aac = toTs(await cutFilm(film), (units) =>
      isSound(units) ? packSound(units) : packUnits(units),
    );
    const mp3Film = await makeFilm(...h264, "-c:a", "libmp3lame");
    const mp3Frames = (await cutFilm(mp3Film)).audio.map(({ unit, pts }) => {
      const time = 90_000 + Math.round((pts * 90_000) / 48_000);
      return { data: unit, pts: time, dts: time };
    });
    const mp3 = writeTs([{ pid: AUDIO_PID, type: 3, packets: packSound(mp3Frames) }]);
    const outputs = await allOutputFrames([...play(aac, 4096), ...play(mp3, 4096)]);
    for (const [i, source] of [film, mp3Film].entries()) {
      const [first, last] = [0, -1].map((at) => outputs[i].audio.at(at)?.time ?? 0);
      const sound = await frames(source, "a");
      expect(last - first).toBeCloseTo(sound[sound.length - 1].time - sound[0].time, 2);
    }
  });

  test.each([
    ["192k", ["audio", "video"]],
    ["384k", ["video"]],
  ])("MPEG layer II in mono at %s leaves %s", async (rate, tracks) => {
    const sound = ["-c:a", "mp2", "-ac", "1", "-b:a", rate];
    const source = await makeMedia("layer2.ts", ["-i", film, "-c:v", "copy", ...sound]);
    const [feeder] = play(new Uint8Array(await readFile(source)), 4096);
    const [described] = feeder.payloads(KEvents.PARSING_INIT_SEGMENT);
    expect(Object.keys(described.tracks)).toEqual(tracks);
    const pictures = feeder
      .segments("video")
      .reduce((sum, segment) => sum + segment.sampleCount, 0);
    expect(pictures).toBe(75);
  });
});

test("sound that begins in a later fragment isn't taken for the silence before it", async () => {
  const film = cutSamples(new Uint8Array(await readFile(await makeFilm(...h264))));
  const feeder = createInlineFeeder();
  feeder.push(toTs({ ...film, audio: [] }));
  feeder.push(toTs(film), { contiguous: true, trackSwitch: false, timeOffset: 3 });
  const sounds = feeder.payloads(KEvents.PARSING_INIT_SEGMENT).map(({ tracks }) => tracks.audio);
  expect(sounds.at(-1)?.metadata).toMatchObject({ audioSampleRate: 48_000 });
});
