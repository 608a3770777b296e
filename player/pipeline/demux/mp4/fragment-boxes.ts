import { readInt32, readUint16, readUint32, readUint64 } from "#player/base";
import { type Mp4Box, readBoxes, readFlags, readInt64 } from "./boxes.ts";
import { type EncryptionBoxes, readEncryptionBox } from "./encryption-boxes.ts";

/** ISO/IEC 14496-12, 8.8.8. A list is empty when the run does not say so for each sample. */
export class TrackRun {
  /** 0 when absent. */
  dataOffset = 0;
  firstSampleFlags = 0;
  sampleDuration: number[] = [];
  sampleSize: number[] = [];
  sampleFlags: number[] = [];
  sampleCompositionTimeOffset: number[] = [];

  constructor(readonly sampleCount: number) {}
}

export interface TrackFragment extends EncryptionBoxes {
  tfhd?: ReturnType<typeof readTrackFragmentHeader>;
  tfdt?: { baseMediaDecodeTime: number };
  trun: TrackRun[];
}

interface MovieFragment {
  traf: TrackFragment[];
}

export function readMovieFragment({ data }: Mp4Box): MovieFragment {
  const fragment: MovieFragment = { traf: [] };
  for (const box of data ? readBoxes(data) : []) {
    if (box.name === "traf") fragment.traf.push(readTrackFragment(box.data));
  }
  return fragment;
}

function readTrackFragment(payload: Uint8Array): TrackFragment {
  const fragment: TrackFragment = { trun: [] };
  for (const { name, data } of readBoxes(payload)) {
    if (name === "tfhd") fragment.tfhd = readTrackFragmentHeader(data);
    else if (name === "tfdt") {
      // Some writers begin below zero.
      const baseMediaDecodeTime = data[0] === 1 ? readInt64(data, 4) : readUint32(data, 4);
      fragment.tfdt = { baseMediaDecodeTime };
    } else if (name === "trun") fragment.trun.push(readTrackRun(data));
    else readEncryptionBox(fragment, name, data);
  }
  return fragment;
}

/** 8.8.7. Fields are 0 when absent. */
function readTrackFragmentHeader(data: Uint8Array) {
  const flags = readFlags(data);
  let at = 8;
  /** The next field, if it is there. */
  const read = (flag: number, size: 4 | 8) => {
    if (!(flags & flag) || at + size > data.length) return 0;
    at += size;
    return size === 8 ? readUint64(data, at - 8) : readUint32(data, at - 4);
  };
  return {
    trackID: readUint32(data, 4),
    baseDataOffset: read(0x01, 8),
    sampleDescriptionIndex: read(0x02, 4),
    defaultSampleDuration: read(0x08, 4),
    defaultSampleSize: read(0x10, 4),
    defaultSampleFlags: read(0x20, 4),
  };
}

function readTrackRun(data: Uint8Array): TrackRun {
  const run = new TrackRun(readUint32(data, 4));
  const flags = readFlags(data);
  let at = 8;
  if (flags & 0x01 && at + 4 <= data.length) {
    run.dataOffset = readInt32(data, at);
    at += 4;
  }
  if (flags & 0x04 && at + 4 <= data.length) {
    run.firstSampleFlags = readUint32(data, at);
    at += 4;
  }
  if (at + 4 > data.length) return run;

  const readOffset = data[0] === 0 ? readUint32 : readInt32;
  const columns = [
    ...(flags & 0x100 ? [{ list: run.sampleDuration, read: readUint32 }] : []),
    ...(flags & 0x200 ? [{ list: run.sampleSize, read: readUint32 }] : []),
    ...(flags & 0x400 ? [{ list: run.sampleFlags, read: readUint32 }] : []),
    ...(flags & 0x800 ? [{ list: run.sampleCompositionTimeOffset, read: readOffset }] : []),
  ];
  if (columns.length === 0) return run;
  for (let i = 0; i < run.sampleCount; i++) {
    for (const { list, read } of columns) {
      list.push(read(data, at));
      at += 4;
    }
  }
  return run;
}

/** 8.16.3. */
export function readSegmentIndex({ data }: Mp4Box) {
  if (!data) return undefined;
  const isLong = data[0] !== 0;
  const timescale = readUint32(data, 8);
  const at = isLong ? 28 : 20;
  return {
    referenceID: readInt32(data, 4),
    timescale,
    earliestPresentationTime: isLong ? readUint64(data, 12) : readUint32(data, 12),
    firstOffset: isLong ? readUint64(data, 20) : readUint32(data, 16),
    references: Array.from({ length: readUint16(data, at + 2) }, (_, i) => {
      const start = at + 4 + 12 * i;
      const sized = readUint32(data, start);
      const access = readUint32(data, start + 8);
      return {
        reference_type: sized >>> 31,
        size: sized & 0x7fffffff,
        /** Seconds. */
        duration: readUint32(data, start + 4) / timescale,
        starts_with_SAP: access >>> 31,
        SAP_type: (access >>> 28) & 7,
        SAP_delta_time: access & 0x0fffffff,
      };
    }),
  };
}
