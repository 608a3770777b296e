import { readInt32, readUint16, readUint32 } from "#player/base";
import type {
  AudioSample,
  SampleAuxiliaryInfo,
  VideoSample,
  VideoUnit,
} from "../pipeline/records/samples.ts";

/** The samples of a film that ffmpeg wrote: an MP4 with a video and an audio track. */
export interface CutSamples {
  video: VideoSample[];
  audio: AudioSample[];
  videoTimescale: number;
  audioTimescale: number;
  decConf: Uint8Array;
  /** Content of the sample description box. */
  videoStsd: Uint8Array;
}

interface PlacedSample {
  data: Uint8Array;
  dts: number;
  cts: number;
  key: boolean;
}

/** Reads well-formed sample tables only. Times begin where the film's edit lists say. */
export function cutSamples(bytes: Uint8Array): CutSamples {
  const tracks = boxes(boxes(bytes, "moov")[0], "trak");
  const [videoTrack, audioTrack] = ["vide", "soun"].map((handler) => {
    const found = tracks.find((track) => textAt(find(track, "mdia", "hdlr"), 8) === handler);
    if (!found) throw new Error(`no track of the kind ${handler}`);
    return found;
  });
  const videoStsd = find(videoTrack, "mdia", "minf", "stbl", "stsd");
  const { type, decConf } = readDecoderConfiguration(videoStsd);
  const protection = readSampleProtection(videoTrack);
  return {
    video: readSamples(bytes, videoTrack).map(({ data, dts, cts, key }, i) => {
      const units = type === "av1C" ? [{ type: 0, data }] : splitUnits(data);
      const times = { dts, pts: dts + cts, cts, originDTS: dts, originPTS: dts + cts };
      return { units, key, size: data.length, ...times, auxiliaryInfo: protection[i] };
    }),
    audio: readSamples(bytes, audioTrack).map(({ data, dts }) => {
      return { unit: data, dts, pts: dts, originDTS: dts, originPTS: dts };
    }),
    videoTimescale: readTimescale(videoTrack),
    audioTimescale: readTimescale(audioTrack),
    decConf,
    videoStsd,
  };
}

function readTimescale(track: Uint8Array): number {
  return readUint32(find(track, "mdia", "mdhd"), 12);
}

function readDecoderConfiguration(stsd: Uint8Array) {
  const entry = stsd.subarray(8 + 86);
  for (const type of ["avcC", "hvcC", "av1C"]) {
    const [decConf] = boxes(entry, type);
    if (decConf) return { type, decConf };
  }
  throw new Error("no decoder configuration");
}

/** Of common encryption with vectors of 8 bytes and sub-samples. */
function readSampleProtection(track: Uint8Array): SampleAuxiliaryInfo[] {
  const [senc] = boxes(find(track, "mdia", "minf", "stbl"), "senc");
  if (!senc) return [];
  const samples: SampleAuxiliaryInfo[] = [];
  for (let at = 8; at < senc.length; ) {
    const end = at + 10 + 6 * readUint16(senc, at + 8);
    samples.push({ enc: senc.subarray(at, end) });
    at = end;
  }
  return samples;
}

function readSamples(file: Uint8Array, track: Uint8Array): PlacedSample[] {
  const table = find(track, "mdia", "minf", "stbl");
  const sizes = find(table, "stsz");
  const durations = readRuns(find(table, "stts"));
  const offsets = boxes(table, "ctts").flatMap(readRuns);
  const keys = boxes(table, "stss").flatMap((box) => readList(box, 1));
  const chunks = readList(find(table, "stco"), 1);
  const chunkRuns = readList(find(table, "stsc"), 3);
  const [edits] = boxes(track, "edts");
  let dts = edits ? -readInt32(find(edits, "elst"), 12) : 0;

  const samples: PlacedSample[] = [];
  chunks.forEach((start, chunk) => {
    let run = 0;
    while (chunkRuns[run + 3] <= chunk + 1) run += 3;
    let at = start;
    for (let i = 0; i < chunkRuns[run + 1]; i++) {
      const index = samples.length;
      const size = readUint32(sizes, 4) || readUint32(sizes, 12 + 4 * index);
      const key = keys.length === 0 || keys.includes(index + 1);
      samples.push({ data: file.subarray(at, at + size), dts, cts: offsets[index] ?? 0, key });
      dts += durations[index];
      at += size;
    }
  });
  return samples;
}

/** A value for each sample, from a table of counts and values. */
function readRuns(box: Uint8Array): number[] {
  const list = readList(box, 2);
  const values: number[] = [];
  for (let i = 0; i < list.length; i += 2) {
    for (let repeated = 0; repeated < list[i]; repeated++) values.push(list[i + 1]);
  }
  return values;
}

function readList(box: Uint8Array, columns: number): number[] {
  const length = readUint32(box, 4) * columns;
  return Array.from({ length }, (_, i) => readUint32(box, 8 + 4 * i));
}

function splitUnits(data: Uint8Array): VideoUnit[] {
  const units: VideoUnit[] = [];
  for (let at = 0; at < data.length; ) {
    const start = at + 4;
    at = start + readUint32(data, at);
    units.push({ type: data[start] & 31, data: data.subarray(start, at) });
  }
  return units;
}

/** The content of the first box below each name. */
export function find(bytes: Uint8Array, ...path: string[]): Uint8Array {
  return path.reduce((content, type) => {
    const [found] = boxes(content, type);
    if (!found) throw new Error(`no box ${path.join("/")}`);
    return found;
  }, bytes);
}

/** The contents of all boxes of a type that lie side by side. */
export function boxes(bytes: Uint8Array, type: string): Uint8Array[] {
  const found: Uint8Array[] = [];
  for (let at = 0; at < bytes.length; ) {
    const size = readUint32(bytes, at);
    if (textAt(bytes, at + 4) === type) found.push(bytes.subarray(at + 8, at + size));
    at += size;
  }
  return found;
}

function textAt(bytes: Uint8Array, at: number): string {
  return String.fromCharCode(...bytes.subarray(at, at + 4));
}
