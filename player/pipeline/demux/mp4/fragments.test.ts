import { expect, test } from "vitest";
import { createAudioTrack, createVideoTrack } from "../../records/tracks.ts";
import type { TrackFragment, TrackRun } from "./fragment-boxes.ts";
import { FragmentReader } from "./fragments.ts";
import { Mp4SampleTable } from "./sample-table.ts";

const MOOF_POSITION = 1000;

function run(sampleSize: number[], run: Partial<TrackRun> = {}): TrackRun {
  return {
    sampleCount: sampleSize.length,
    sampleSize,
    dataOffset: 0,
    firstSampleFlags: 0,
    sampleDuration: [],
    sampleFlags: [],
    sampleCompositionTimeOffset: [],
    ...run,
  };
}

function fragment(trun: TrackRun[], more: Partial<TrackFragment> = {}): TrackFragment {
  const tfhd = {
    trackID: 1,
    baseDataOffset: 0,
    sampleDescriptionIndex: 0,
    defaultSampleDuration: 40,
    defaultSampleSize: 0,
    defaultSampleFlags: 0,
  };
  return { tfhd, trun, ...more };
}

const video = { timescale: 1000, offset: 0 };

function samples(table: Mp4SampleTable) {
  return Array.from({ length: table.length }, (_, i) => table.at(i));
}

test("runs without a place lie one after the other", () => {
  const reader = new FragmentReader(MOOF_POSITION);
  const [pictures, sounds] = [new Mp4SampleTable(), new Mp4SampleTable()];
  const track = createVideoTrack(0);
  reader.read(fragment([run([10, 20]), run([30])]), pictures, track, video, undefined);
  reader.read(fragment([run([1, 1])]), sounds, createAudioTrack(0), video, undefined);
  for (const { table, from, to } of reader.unplaced) table.place(from, to, 5000);
  expect(samples(pictures).map((sample) => sample?.start)).toEqual([5000, 5010, 5030]);
  expect(samples(sounds).map((sample) => sample?.start)).toEqual([5060, 5061]);
});

test("a run without a place follows one that has it", () => {
  const reader = new FragmentReader(MOOF_POSITION);
  const table = new Mp4SampleTable();
  const runs = [run([10], { dataOffset: 200 }), run([20, 30])];
  reader.read(fragment(runs), table, createVideoTrack(0), video, undefined);
  expect(samples(table).map((sample) => sample?.start)).toEqual([1200, 1210, 1230]);
  expect(reader.unplaced).toEqual([]);
});

test("samples have their own encryption data", () => {
  const reader = new FragmentReader(MOOF_POSITION);
  const table = new Mp4SampleTable();
  const parts = fragment([run([10, 10], { sampleDuration: [40, 50] })], {
    senc: { useSubSampleEnc: true, sampleCount: 2, encData: Uint8Array.of(1, 2, 3) },
    saiz: { defaultSampleInfoSize: 0, sampleCount: 2, sampleInfoSize: Uint8Array.of(1, 2) },
  });
  const track = createVideoTrack(0);
  reader.read(parts, table, track, video, undefined);
  expect(samples(table)).toMatchObject([
    { dts: 0, duration: 40, auxiliaryInfo: { enc: Uint8Array.of(1) } },
    { dts: 40, duration: 50, auxiliaryInfo: { enc: Uint8Array.of(2, 3) } },
  ]);
  expect(track.useSubSampleEnc).toBe(true);
});

test.each([
  ["begin at their own time, though the last one was to last longer", 90, [90, 130, 170, 210]],
  ["that overlap by more are in time again as soon as they can", 50, [81, 90, 130, 170]],
  ["whose clock begins anew go on at the end", 0, [100, 140, 180, 220]],
])("samples %s", (_, baseMediaDecodeTime, expected) => {
  const reader = new FragmentReader(MOOF_POSITION);
  const table = new Mp4SampleTable();
  const parts = fragment([run([10, 10, 10, 10])], { tfdt: { baseMediaDecodeTime } });
  const before = { start: 0, last: 80, end: 100 };
  const span = reader.read(parts, table, createVideoTrack(0), video, before);
  expect(samples(table).map((sample) => sample?.dts)).toEqual(expected);
  expect(span).toMatchObject({ start: expected[0], last: expected[3] });
});

test("runs whose samples are all alike do not fill the memory", () => {
  const reader = new FragmentReader(MOOF_POSITION);
  const table = new Mp4SampleTable();
  const runs = new Array(1000).fill(run([], { sampleCount: 2 ** 32 - 1 }));
  reader.read(fragment(runs), table, createVideoTrack(0), video, undefined);
  expect(table.length).toBeLessThan(1_000_000);
});
