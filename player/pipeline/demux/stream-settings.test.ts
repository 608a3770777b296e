import { readFile } from "node:fs/promises";
import { beforeAll, describe, expect, test } from "vitest";
import { concatBytes, KEvents } from "#player/base";
import { type CutSamples, cutSamples } from "#player/testing/cut-samples";
import { toTs } from "#player/testing/elementary";
import { createInlineFeeder } from "#player/testing/feeder";
import { writeFlv } from "#player/testing/flv-writer";
import { makeMedia } from "#testing";

/** Three seconds of 25 pictures, each second a group of its own. */
const cutFilm = async (...codec: string[]) => {
  const film = await makeMedia("film.mp4", [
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
    "-c:v",
    ...codec,
  ]);
  return cutSamples(new Uint8Array(await readFile(film)));
};
let h264: CutSamples;
let hevc: CutSamples;

beforeAll(async () => {
  h264 = await cutFilm("libx264");
  hevc = await cutFilm("libx265", "-x265-params", "log-level=0");
});

describe.each([
  {
    container: "MPEG-TS",
    write: (film: CutSamples) => toTs(film, undefined, { codec: film === hevc ? "hevc" : "h264" }),
  },
  { container: "FLV", write: (film: CutSamples) => writeFlv(film, film === hevc ? 12 : 7) },
])("$container", ({ write }) => {
  test("fragments that follow each other join without a gap", () => {
    const isFirst = ({ dts }: { dts: number }, timescale: number) => dts < 2 * timescale;
    const halves = [true, false].map((first) => ({
      ...h264,
      video: h264.video.filter((sample) => isFirst(sample, h264.videoTimescale) === first),
      audio: h264.audio.filter((sample) => isFirst(sample, h264.audioTimescale) === first),
    }));
    const [head, tail] = halves.map(write);
    const feeder = createInlineFeeder();
    // What is left of a packet at the end of a fragment must not move the next one.
    feeder.push(concatBytes([head, Uint8Array.of(0x47, 1, 2)]), { pieceSize: 4096 });
    feeder.push(tail, { pieceSize: 4096, contiguous: true, trackSwitch: false, timeOffset: 2 });
    for (const [type, count] of [["video", 75] as const, ["audio", h264.audio.length] as const]) {
      const segments = feeder.segments(type);
      expect(segments.reduce((sum, { sampleCount }) => sum + sampleCount, 0)).toBe(count);
      for (const [i, { startDTS }] of segments.slice(1).entries()) {
        expect(startDTS).toBeCloseTo(segments[i].endDTS, 4);
      }
    }
    expect(feeder.payloads(KEvents.PARSED_DATA)).toHaveLength(2);
    expect(feeder.payloads(KEvents.ERROR)).toEqual([]);
  });

  test("puts out whole groups of pictures", () => {
    const feeder = createInlineFeeder({ config: { gopRemux: true } });
    feeder.push(write(h264), { pieceSize: 4096 }).end();
    const counts = feeder.segments("video").map(({ sampleCount }) => sampleCount);
    expect(counts).toEqual([25, 25, 25]);
  });

  test("gives pictures away that are decoded in software, their parameter sets first", () => {
    const feeder = createInlineFeeder({ config: { wasmDecoderEnabled: true } });
    feeder.push(write(hevc), { pieceSize: 4096 }).end();
    const [sets, ...batches] = feeder.payloads(KEvents.RAW_DATA);
    expect(sets).toMatchObject({ type: "decoderConfig", samples: [{ dts: 0 }] });
    expect(sets.samples[0].units.map(({ type }) => type)).toEqual(
      expect.arrayContaining([32, 33, 34]),
    );
    expect(batches.flatMap(({ samples }) => samples)).toHaveLength(75);
    // What is transferred with one batch is gone for all others.
    const buffers = batches.flatMap(({ samples }) => [
      ...new Set(samples.flatMap(({ units }) => units.map(({ data }) => data.buffer))),
    ]);
    expect(new Set(buffers).size).toBe(buffers.length);
    expect(feeder.payloads(KEvents.ERROR)).toEqual([]);
  });

  test("leaves out tracks that are not wanted", () => {
    const feeder = createInlineFeeder({ config: { videoEnabled: false } });
    feeder.push(write(h264), { pieceSize: 4096 }).end();
    expect(feeder.segments("video")).toEqual([]);
    const frames = feeder.segments("audio").reduce((sum, { sampleCount }) => sum + sampleCount, 0);
    expect(frames).toBe(h264.audio.length);
  });
});
