import { writeInt32, writeUint32 } from "#player/base";
import type { Mp4AudioSample, Mp4Sample, Mp4VideoSample } from "../records/samples.ts";
import type { AudioTrack, VideoTrack } from "../records/tracks.ts";
import { BOX_HEADER_SIZE, writeBoxHeader, writeUint64 } from "./mp4-boxes.ts";
import { writeInitSegment } from "./mp4-init.ts";

/** moof, mfhd, traf, tfhd, tfdt, and the heads of sdtp and trun. */
const FRAGMENT_BASE_SIZE = 104;
/** A byte in sdtp and four numbers in trun. */
const FRAGMENT_SAMPLE_SIZE = 17;
const SAIZ_BASE_SIZE = 17;
const SAIO_SIZE = 20;
const SENC_BASE_SIZE = 16;
/** In front of every NAL unit. */
export const LENGTH_PREFIX_SIZE = 4;

/**
 * Writes fragmented MP4 (ISO/IEC 14496-12) for media-source buffers: an initialisation segment for
 * each track, and a movie fragment for each batch of samples. Every result is allocated once, at
 * its exact size, and the media bytes are copied into it and nowhere else.
 */
export const Mp4Writer = {
  moov: writeInitSegment,

  /** `init` goes in front, so that a new initialisation needs no append of its own. */
  videoMediaSegment(
    sequenceNumber: number,
    baseDecodeTime: number,
    track: VideoTrack,
    init?: Uint8Array,
  ): Uint8Array<ArrayBuffer> {
    const samples = track.mp4Samples;
    const segment = beginSegment(sequenceNumber, baseDecodeTime, track, samples, init);
    if (hasLengthPrefixes(track)) writePrefixedUnits(samples, segment.bytes, segment.offset);
    else writeBareUnits(samples, segment.bytes, segment.offset);
    return segment.bytes;
  },

  audioMediaSegment(
    sequenceNumber: number,
    baseDecodeTime: number,
    track: AudioTrack,
    init?: Uint8Array,
  ): Uint8Array<ArrayBuffer> {
    const samples = track.mp4Samples;
    const segment = beginSegment(sequenceNumber, baseDecodeTime, track, samples, init);
    writeFrames(samples, segment.bytes, segment.offset);
    return segment.bytes;
  },

  /** MPEG audio frames behind the header of an mdat box, which decoders skip. */
  audioRawMpeg({ mp4Samples }: AudioTrack): Uint8Array<ArrayBuffer> {
    const size = BOX_HEADER_SIZE + mediaSize(mp4Samples);
    const bytes = new Uint8Array(size);
    writeFrames(mp4Samples, bytes, writeBoxHeader("mdat", size, bytes, 0));
    return bytes;
  },
};

/** The open bitstream units of AV1 carry their own sizes. */
export function hasLengthPrefixes(track: VideoTrack): boolean {
  return !track.codec.startsWith("av01");
}

/** Writes everything in front of the media bytes, and answers where these go. */
function beginSegment(
  sequenceNumber: number,
  baseDecodeTime: number,
  track: AudioTrack | VideoTrack,
  samples: readonly Mp4Sample[],
  init?: Uint8Array,
) {
  const encryptionSize = sumEncryptionInfo(samples);
  const moofSize =
    FRAGMENT_BASE_SIZE +
    FRAGMENT_SAMPLE_SIZE * samples.length +
    (encryptionSize && SAIZ_BASE_SIZE + samples.length + SAIO_SIZE + SENC_BASE_SIZE) +
    encryptionSize;
  const mdatSize = BOX_HEADER_SIZE + mediaSize(samples);
  const start = init?.length ?? 0;
  const bytes = new Uint8Array(start + moofSize + mdatSize);
  if (init) bytes.set(init);

  let offset = writeBoxHeader("moof", moofSize, bytes, start);
  offset = writeBoxHeader("mfhd", 16, bytes, offset);
  writeUint32(sequenceNumber, bytes, offset + 4);
  offset = writeBoxHeader("traf", moofSize - 24, bytes, offset + 8);
  offset = writeTrackTimes(baseDecodeTime, track, bytes, offset);
  offset = writeDependencies(samples, bytes, offset);
  offset = writeRun(samples, moofSize + BOX_HEADER_SIZE, bytes, offset);
  if (encryptionSize > 0) {
    offset = writeEncryption(samples, track.useSubSampleEnc === true, start, bytes, offset);
  }
  return { bytes, offset: writeBoxHeader("mdat", mdatSize, bytes, offset) };
}

function mediaSize(samples: readonly Mp4Sample[]): number {
  let size = 0;
  for (const sample of samples) size += sample.len;
  return size;
}

function sumEncryptionInfo(samples: readonly Mp4Sample[]): number {
  let size = 0;
  for (const sample of samples) size += sample.auxiliaryInfo?.enc.length ?? 0;
  return size;
}

function writeTrackTimes(
  baseDecodeTime: number,
  track: AudioTrack | VideoTrack,
  bytes: Uint8Array,
  start: number,
): number {
  let offset = writeBoxHeader("tfhd", 20, bytes, start);
  // Offsets count from the moof; the sample description's index is given.
  writeUint32(0x020002, bytes, offset);
  writeUint32(track.id, bytes, offset + 4);
  writeUint32((track.sampleDescIndex || 1) & 0xff, bytes, offset + 8);
  offset = writeBoxHeader("tfdt", 20, bytes, offset + 12);
  writeUint32(1 << 24, bytes, offset);
  writeUint64(baseDecodeTime, bytes, offset + 4);
  return offset + 12;
}

function writeDependencies(samples: readonly Mp4Sample[], bytes: Uint8Array, start: number) {
  let offset = writeBoxHeader("sdtp", 12 + samples.length, bytes, start) + 4;
  for (const { flags } of samples) {
    bytes[offset++] = (flags.dependsOn << 4) | (flags.isDependedOn << 2) | flags.hasRedundancy;
  }
  return offset;
}

function writeRun(
  samples: readonly Mp4Sample[],
  dataOffset: number,
  bytes: Uint8Array,
  start: number,
): number {
  let offset = writeBoxHeader("trun", 20 + 16 * samples.length, bytes, start);
  // Version 1 has signed composition offsets. Given are the offset of the data, and for each
  // sample duration, size, flags and composition offset.
  writeUint32((1 << 24) | 0x000f01, bytes, offset);
  writeUint32(samples.length, bytes, offset + 4);
  writeUint32(dataOffset, bytes, offset + 8);
  offset += 12;
  for (const { duration, len, flags, cts } of samples) {
    writeUint32(duration, bytes, offset);
    writeUint32(len, bytes, offset + 4);
    bytes[offset + 8] = (flags.isLeading << 2) | flags.dependsOn;
    bytes[offset + 9] = (flags.isDependedOn << 6) | (flags.hasRedundancy << 4) | flags.isNonSync;
    bytes[offset + 10] = flags.degradPrio >> 8;
    bytes[offset + 11] = flags.degradPrio;
    writeInt32(cts, bytes, offset + 12);
    offset += 16;
  }
  return offset;
}

/** ISO/IEC 23001-7: senc holds the vectors and sub-samples, saiz their sizes, saio their place. */
function writeEncryption(
  samples: readonly Mp4Sample[],
  hasSubSamples: boolean,
  moofStart: number,
  bytes: Uint8Array,
  start: number,
): number {
  let offset = writeBoxHeader("saiz", SAIZ_BASE_SIZE + samples.length, bytes, start) + 5;
  writeUint32(samples.length, bytes, offset);
  offset += 4;
  for (const sample of samples) bytes[offset++] = sample.auxiliaryInfo?.enc.length ?? 0;

  offset = writeBoxHeader("saio", SAIO_SIZE, bytes, offset) + 4;
  writeUint32(1, bytes, offset);
  const sencStart = offset + 8;
  writeUint32(sencStart + SENC_BASE_SIZE - moofStart, bytes, offset + 4);

  const sencSize = SENC_BASE_SIZE + sumEncryptionInfo(samples);
  offset = writeBoxHeader("senc", sencSize, bytes, sencStart);
  writeUint32(hasSubSamples ? 2 : 0, bytes, offset);
  writeUint32(samples.length, bytes, offset + 4);
  offset += 8;
  for (const { auxiliaryInfo } of samples) {
    if (!auxiliaryInfo) continue;
    bytes.set(auxiliaryInfo.enc, offset);
    offset += auxiliaryInfo.enc.length;
  }
  return offset;
}

function writePrefixedUnits(
  samples: readonly Mp4VideoSample[],
  bytes: Uint8Array,
  start: number,
): void {
  let offset = start;
  for (const sample of samples) {
    for (const { data } of sample.units) {
      writeUint32(data.length, bytes, offset);
      bytes.set(data, offset + LENGTH_PREFIX_SIZE);
      offset += LENGTH_PREFIX_SIZE + data.length;
    }
  }
}

function writeBareUnits(
  samples: readonly Mp4VideoSample[],
  bytes: Uint8Array,
  start: number,
): void {
  let offset = start;
  for (const sample of samples) {
    for (const { data } of sample.units) {
      bytes.set(data, offset);
      offset += data.length;
    }
  }
}

function writeFrames(samples: readonly Mp4AudioSample[], bytes: Uint8Array, start: number): void {
  let offset = start;
  for (const { unit } of samples) {
    bytes.set(unit, offset);
    offset += unit.length;
  }
}
