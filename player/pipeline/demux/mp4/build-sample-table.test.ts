import { expect, test } from "vitest";
import { buildSampleTable } from "./build-sample-table.ts";
import type { EditOffset } from "./edit-list.ts";
import { readEditOffset } from "./edit-list.ts";
import type { Edit } from "./movie-boxes.ts";
import type { SampleTableBox } from "./sample-table-boxes.ts";

const list = (...values: number[]) => Uint32Array.from(values);

/** Five samples of 10 bytes, two in each chunk, 40 ms apart. */
function build(boxes: SampleTableBox = {}, edits?: EditOffset) {
  const sampleToChunkBox = {
    firstChunk: list(1),
    samplesPerChunk: list(2),
    sampleDescriptionIndex: list(1),
  };
  const table = buildSampleTable(
    {
      stsc: { sampleToChunkBox },
      stco: { chunkOffset: list(100, 200, 300) },
      stsz: { sampleCount: 5, SampleSize: 10 },
      stts: { timeToSample: { sampleCount: list(5), sampleDelta: list(40) } },
      ...boxes,
    },
    { timescale: 1000, duration: 200 },
    edits,
    true,
  );
  const samples = Array.from({ length: Math.min(table.length, 5) }, (_, i) => table.at(i));
  return { table, samples, dts: samples.map((sample) => sample?.dts) };
}

test("samples lie in their chunks, at their times", () => {
  const { table, samples, dts } = build();
  expect(samples.map((sample) => sample?.start)).toEqual([100, 110, 200, 210, 300]);
  expect(dts).toEqual([0, 40, 80, 120, 160]);
  expect(table).toMatchObject({ size: 50, duration: 0.2, keyframes: [{ time: 0, position: 100 }] });
});

test.each<[string, SampleTableBox, number[]]>([
  [
    "the last duration goes on",
    { stts: { timeToSample: { sampleCount: list(1, 0, 1), sampleDelta: list(10, 70, 20) } } },
    [0, 10, 30, 50, 70],
  ],
  [
    "no sample lasts less than a millisecond, and later ones keep their times",
    { stts: { timeToSample: { sampleCount: list(2, 3), sampleDelta: list(0, 40) } } },
    [0, 1, 2, 40, 80],
  ],
  ["samples behind the last chunk are left out", { stco: { chunkOffset: list(100) } }, [0, 40]],
  ["a chunk at 0 is left out", { stco: { chunkOffset: list(100, 0, 300) } }, [0, 40, 80]],
  [
    "the first picture is shown at 0",
    {
      ctts: {
        compositionOffset: { sampleCount: list(1, 4), sampleOffset: Int32Array.of(80, 0) },
      },
    },
    [-80, -40, 0, 40, 80],
  ],
  ["a table without sizes has no samples", { stsz: undefined }, []],
])("%s", (_, boxes, dts) => {
  expect(build(boxes).dts).toEqual(dts);
});

test("a key frame without a place is left to the next sample", () => {
  const stss = { sampleNumber: list(1, 3, 4) };
  const { keyframes } = build({ stco: { chunkOffset: list(100, 0, 300) }, stss }).table;
  expect(keyframes).toEqual([
    { time: 0, position: 100, videoIdx: 0 },
    { time: 0.08, position: 300, videoIdx: 2 },
  ]);
});

test("samples of fragments come behind those that are listed, and go again", () => {
  const { table } = build();
  const late = { dts: 500, cts: 0, duration: 30, start: 900, size: 10 };
  table.push(late);
  table.push({ ...late, dts: 530, start: 910 });
  expect([4, 5, 6].map((index) => table.dtsAt(index))).toEqual([160, 500, 530]);
  table.clear();
  table.push({ ...late, dts: 700 });
  expect(table.at(5)).toMatchObject({ dts: 700, duration: 30 });
  for (const guess of [0, 3, 6, 99]) {
    expect(table.firstFrom(0.08, 1000, guess)).toBe(2);
    expect(table.indexAtPosition(205, guess)).toBe(2);
    expect(table.firstFrom(9, 1000, guess)).toBe(6);
  }
});

const noRuns = { sampleCount: list(), sampleDelta: list(), sampleOffset: new Int32Array(0) };

test.each<[string, SampleTableBox]>([
  ["timeToSample", { stts: { timeToSample: noRuns } }],
  ["compositionOffset", { ctts: { compositionOffset: noRuns } }],
])("an empty %s is an error", (name, boxes) => {
  expect(() => build(boxes)).toThrow(`mp4 stbl error. ${name}`);
});

test("a few bytes do not stand for any number of samples", () => {
  const sampleToChunkBox = {
    firstChunk: list(1),
    samplesPerChunk: list(2 ** 32 - 1),
    sampleDescriptionIndex: list(1),
  };
  const stsz = { sampleCount: 2 ** 32 - 1, SampleSize: 1 };
  const { table } = build({ stsc: { sampleToChunkBox }, stsz });
  expect(table.length).toBeLessThan(3_000_000);
});

const edit = (media_time: number, segment_duration = 0): Edit => {
  return { media_time, segment_duration, media_rate_integer: 1, media_rate_fraction: 0 };
};
const movie = { timescale: 600, duration: 0 };
const media = { timescale: 1000, duration: 0 };

test.each<[string, Edit[], SampleTableBox, number[], number[]]>([
  // [first decode times], [times of the key frames]
  ["a cut", [edit(30)], {}, [-30, 10], [0, 0.08]],
  ["a gap", [edit(-1, 300)], {}, [500, 540], [0, 0.58]],
  ["a gap and a cut", [edit(-1, 300), edit(40)], {}, [460, 500], [0, 0.54]],
  [
    "a cut of the composition offset",
    [edit(80)],
    { ctts: { compositionOffset: { sampleCount: list(5), sampleOffset: Int32Array.of(80) } } },
    [-80, -40],
    [0, 0.08],
  ],
])("%s moves the samples", (_, edits, boxes, dts, keyTimes) => {
  const stss = { sampleNumber: list(1, 3) };
  const built = build({ ...boxes, stss }, readEditOffset(edits, movie, media));
  expect(built.dts.slice(0, 2)).toEqual(dts);
  expect(built.table.keyframes.map(({ time }) => time)).toEqual(keyTimes);
});

test("what an edit list leaves at the end isn't shown, nor are pictures that it is made from", () => {
  // The second picture is shown behind the next two.
  const sampleOffset = Int32Array.of(40, 120, 0, 0, 40);
  const compositionOffset = { sampleCount: list(1, 1, 1, 1, 1), sampleOffset };
  const stss = { sampleNumber: list(1, 5) };
  const edits = readEditOffset([edit(40, 60)], movie, media);
  const { table } = build({ ctts: { compositionOffset }, stss }, edits);
  const times = Array.from({ length: table.length }, (_, i) => table.ptsAt(i));
  expect(times).toEqual([0, 79, 40, 80]);
  expect(table.at(3)?.duration).toBe(20);
  expect(table).toMatchObject({ duration: 0.1, keyframes: [{ time: 0 }] });
});

test("a gap doesn't tell how long a film in fragments is", () => {
  expect(buildSampleTable({}, media, { delay: 500 }, true).duration).toBe(0);
});

test.each([
  [[edit(0), edit(100)]],
  [[edit(-2)]],
  [[edit(-1), edit(-1)]],
  [[edit(-1), edit(0), edit(9)]],
])("an edit list can't be followed: %j", (edits) => {
  expect(readEditOffset(edits, movie, media)).toBeUndefined();
});
