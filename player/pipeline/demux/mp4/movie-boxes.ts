import { Logger } from "#logging";
import { readAscii, readInt16, readInt32, readUint16, readUint32, readUint64 } from "#player/base";
import { type LoadedBox, type Mp4Box, readBoxes, readInt64, readOptional } from "./boxes.ts";
import { readSampleTable, type SampleTableBox } from "./sample-table-boxes.ts";
import { readUserData, type UserData } from "./user-data.ts";

/** ISO/IEC 14496-12, 4.3. */
export interface FileType {
  major_brand: string;
  minor_version: number;
  /** All of them as one text. */
  compatible_brands: string;
}

export interface TimeHeader {
  /** Units a second. */
  timescale: number;
  duration: number;
}

/** 8.8.3: what the samples of a fragment are like unless it says otherwise. */
export interface TrackExtends {
  trackID: number;
  sampleDescriptionIndex: number;
  defaultSampleDuration: number;
  defaultSampleSize: number;
  defaultSampleFlags: number;
}

interface MovieExtends {
  mehd?: { fragmentDuration: number };
  /** By track id. */
  trex: Map<number, TrackExtends>;
}

export type TrackHeader = ReturnType<typeof readTrackHeader>;

/** 8.6.6. */
export interface Edit {
  /** In the timescale of the movie. */
  segment_duration: number;
  /** In the timescale of the track; -1 for a gap. */
  media_time: number;
  media_rate_integer: number;
  media_rate_fraction: number;
}

interface MediaBoxes {
  mdhd?: TimeHeader;
  hdlr?: { type?: string };
  minf?: { stbl?: SampleTableBox };
}

export interface TrackBox {
  tkhd?: TrackHeader;
  /** 8.3.3: the first track that this one needs. */
  tref?: { referenceType: string; trackId: number };
  edts?: { elst?: { entry_count: number; entries: Edit[] } };
  mdia?: MediaBoxes;
}

export interface Movie {
  mvhd?: TimeHeader;
  /** One that can't be read has nothing in it: the others may be enough. */
  trak: TrackBox[];
  mvex: MovieExtends[];
  /** The boxes of protection systems. */
  pssh: LoadedBox[];
  udta?: { meta: UserData }[];
}

export function readFileType({ data }: Mp4Box): FileType | undefined {
  if (!data) return undefined;
  return {
    major_brand: readAscii(data, 0, 4),
    minor_version: readUint32(data, 4),
    compatible_brands: readAscii(data.subarray(8)),
  };
}

export function readMovie({ data }: Mp4Box, logger = new Logger()): Movie {
  const movie: Movie = { trak: [], mvex: [], pssh: [] };
  for (const box of data ? readBoxes(data) : []) {
    if (box.name === "mvhd") movie.mvhd = readMovieHeader(box.data);
    else if (box.name === "trak") {
      movie.trak.push(readOptional(logger, box, (payload) => readTrack(logger, payload)) ?? {});
    } else if (box.name === "mvex") movie.mvex.push(readMovieExtends(logger, box.data));
    else if (box.name === "pssh") movie.pssh.push(box);
    else if (box.name === "udta") {
      const meta = readOptional(logger, box, readUserData);
      movie.udta ??= [];
      if (meta) movie.udta.push({ meta });
    }
  }
  return movie;
}

function readMovieHeader(data: Uint8Array): TimeHeader {
  return data[0] <= 1 ? readTimeHeader(data) : { timescale: 0, duration: 0 };
}

/** The fields that mvhd and mdhd have in common. */
function readTimeHeader(data: Uint8Array): TimeHeader {
  return data[0] === 1
    ? { timescale: readUint32(data, 20), duration: readUint64(data, 24) }
    : { timescale: readUint32(data, 12), duration: readUint32(data, 16) };
}

function readMovieExtends(logger: Logger, payload: Uint8Array): MovieExtends {
  const extensions: MovieExtends = { trex: new Map() };
  for (const box of readBoxes(payload)) {
    if (box.name === "mehd") extensions.mehd = readOptional(logger, box, readFragmentDuration);
    else if (box.name === "trex") {
      const defaults = readOptional(logger, box, readTrackExtends);
      if (defaults) extensions.trex.set(defaults.trackID, defaults);
    }
  }
  return extensions;
}

function readFragmentDuration(data: Uint8Array) {
  return { fragmentDuration: data[0] === 1 ? readUint64(data, 4) : readUint32(data, 4) };
}

function readTrackExtends(data: Uint8Array): TrackExtends {
  return {
    trackID: readUint32(data, 4),
    sampleDescriptionIndex: readUint32(data, 8),
    defaultSampleDuration: readUint32(data, 12),
    defaultSampleSize: readUint32(data, 16),
    defaultSampleFlags: readUint32(data, 20),
  };
}

function readTrack(logger: Logger, payload: Uint8Array): TrackBox {
  const track: TrackBox = {};
  for (const box of readBoxes(payload)) {
    const { name, data } = box;
    if (name === "tkhd") track.tkhd = readTrackHeader(data);
    else if (name === "tref" && data.length >= 12) {
      track.tref = { referenceType: readAscii(data, 4, 4), trackId: readUint32(data, 8) };
    } else if (name === "edts") track.edts = readOptional(logger, box, readEdits);
    else if (name === "mdia") track.mdia = readMedia(logger, data);
  }
  return track;
}

/** 8.3.2. */
function readTrackHeader(data: Uint8Array) {
  const isLong = data[0] === 1;
  const matrixAt = isLong ? 52 : 40;
  const sizeAt = matrixAt + 36;
  return {
    trackId: readUint32(data, isLong ? 20 : 12),
    isEnabled: (data[3] & 1) !== 0,
    duration: isLong ? readUint64(data, 28) : readUint32(data, 20),
    /** Fixed-point numbers; the first two of each row of three have 16 bits behind the point. */
    matrix: Array.from({ length: 9 }, (_, i) => readInt32(data, matrixAt + 4 * i)),
    width: readUint16(data, sizeAt),
    height: readUint16(data, sizeAt + 4),
  };
}

function readEdits(payload: Uint8Array): TrackBox["edts"] {
  for (const { name, data } of readBoxes(payload)) {
    if (name !== "elst") continue;
    const entry_count = readUint32(data, 4);
    const isLong = data[0] === 1;
    const entries: Edit[] = [];
    for (let i = 0; i < entry_count; i++) {
      const at = 8 + (isLong ? 20 : 12) * i;
      const rateAt = at + (isLong ? 16 : 8);
      entries.push({
        segment_duration: isLong ? readUint64(data, at) : readUint32(data, at),
        media_time: isLong ? readInt64(data, at + 8) : readInt32(data, at + 4),
        media_rate_integer: readInt16(data, rateAt),
        media_rate_fraction: readInt16(data, rateAt + 2),
      });
    }
    return { elst: { entry_count, entries } };
  }
  return {};
}

function readMedia(logger: Logger, payload: Uint8Array): MediaBoxes {
  const media: MediaBoxes = {};
  for (const { name, data } of readBoxes(payload)) {
    if (name === "mdhd") media.mdhd = readTimeHeader(data);
    else if (name === "hdlr")
      media.hdlr = { type: data[0] === 0 ? readAscii(data, 8, 4) : undefined };
    else if (name === "minf") {
      media.minf = {};
      for (const box of readBoxes(data)) {
        if (box.name === "stbl") media.minf.stbl = readSampleTable(logger, box.data);
      }
    }
  }
  return media;
}
