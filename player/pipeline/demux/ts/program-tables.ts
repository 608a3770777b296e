/** The tables of ISO/IEC 13818-1 that say which packets carry what. */

import type { Logger } from "#logging";
import { CodecType, concatBytes, readAscii } from "#player/base";
import type { TypeSupported } from "../../records/settings.ts";

const TAG = "ts-demuxer";
/** Up to the section's length, which counts the rest. */
const LENGTH_END = 3;
const CRC_SIZE = 4;
/** Bytes of a program association section in front of its entries. */
const PAT_HEADER_SIZE = 8;
const PMT_TABLE_ID = 2;
const PMT_HEADER_SIZE = 12;
const PMT_ENTRY_SIZE = 5;
const REGISTRATION_TAG = 5;
const AV1_TAG = 95;
/** Stream types of pictures: MPEG-1, MPEG-2, MPEG-4, VVC, AVS2, VC-1. */
const otherVideo: readonly number[] = [0x01, 0x02, 0x10, 0x33, 0xd2, 0xea];

export class ProgramMap {
  /** -1 without one. */
  audioPid = -1;
  videoPid = -1;
  audioCodec: CodecType = CodecType.unknown;
  videoCodec: CodecType = CodecType.h264;
  /** There are pictures of a kind that is not read. */
  hasOtherVideo = false;
}

/** What the platform and the fragment allow to be taken. */
interface StreamSupport extends Pick<TypeSupported, "mpeg" | "mp3" | "av1"> {
  /** Streams with encrypted samples have types of their own. */
  sampleAes: boolean;
}

/** Joins the payloads of one PID's packets to sections. */
export class SectionGatherer {
  private gathered: Uint8Array | undefined;

  /** Answers the section that the payload completes. */
  add(payload: Uint8Array, isUnitStart: boolean): Uint8Array | undefined {
    // The first byte counts those that lie in front of the section.
    if (isUnitStart) this.gathered = payload.subarray(1 + payload[0]);
    else if (this.gathered) this.gathered = concatBytes([this.gathered, payload]);
    const section = this.gathered;
    if (!section || section.length < LENGTH_END) return undefined;
    if (section.length < LENGTH_END + readLength(section, 1)) return undefined;
    this.gathered = undefined;
    return section;
  }

  clear(): void {
    this.gathered = undefined;
  }
}

/** The PID that carries the map of the first program, from a program association section. */
export function readProgramMapPid(section: Uint8Array): number {
  const end = sectionEnd(section);
  for (let at = PAT_HEADER_SIZE; at + 4 <= end; at += 4) {
    const programNumber = (section[at] << 8) | section[at + 1];
    // Number 0 announces the network information instead.
    if (programNumber !== 0) return readPid(section, at + 2);
  }
  return -1;
}

/** Answers nothing for a section of another table. */
export function readProgramMap(
  logger: Logger,
  section: Uint8Array,
  support: StreamSupport,
): ProgramMap | undefined {
  if (section[0] !== PMT_TABLE_ID) return undefined;
  const map = new ProgramMap();
  const end = sectionEnd(section);
  let at = PMT_HEADER_SIZE + readLength(section, 10);
  while (at + PMT_ENTRY_SIZE <= end) {
    const infoStart = at + PMT_ENTRY_SIZE;
    const infoEnd = infoStart + readLength(section, at + 3);
    const descriptors = section.subarray(infoStart, Math.min(infoEnd, end));
    readEntry(logger, map, section[at], readPid(section, at + 1), descriptors, support);
    at = infoEnd;
  }
  return map;
}

function sectionEnd(section: Uint8Array): number {
  return Math.min(LENGTH_END + readLength(section, 1) - CRC_SIZE, section.length);
}

function readLength(section: Uint8Array, at: number): number {
  return ((section[at] & 0x0f) << 8) | section[at + 1];
}

function readPid(section: Uint8Array, at: number): number {
  return ((section[at] & 0x1f) << 8) | section[at + 1];
}

function readEntry(
  logger: Logger,
  map: ProgramMap,
  streamType: number,
  pid: number,
  descriptors: Uint8Array,
  support: StreamSupport,
): void {
  logger.v(TAG, "PMT stream_type: ", streamType);
  switch (streamType) {
    case 0xcf:
      if (!support.sampleAes) break;
      takeAudio(map, pid, CodecType.aac);
      return;
    case 0x0f:
      takeAudio(map, pid, CodecType.aac);
      return;
    case 0xdb:
      if (!support.sampleAes) break;
      takeVideo(map, pid, CodecType.h264);
      return;
    case 0x1b:
      takeVideo(map, pid, CodecType.h264);
      return;
    case 0x24:
      takeVideo(map, pid, CodecType.hevc);
      return;
    case 0x03:
    case 0x04: {
      const isSupported = support.mpeg || support.mp3;
      if (!isSupported) logger.i(TAG, "MPEG audio found, not supported in this browser for now");
      takeAudio(map, isSupported ? pid : -1, CodecType.mp3);
      return;
    }
    case 0x15: // Metadata
      return;
  }
  if (otherVideo.includes(streamType)) map.hasOtherVideo = true;
  if (streamType >= 0x80) logger.i(TAG, " PMT User Private: ", streamType);
  else if (streamType !== 0x06) {
    logger.v(TAG, "unkown stream type:", streamType);
    return;
  }
  const codec = readPrivateCodec(descriptors);
  if (codec === undefined) return;
  const isSupported = codec !== CodecType.av1 || support.av1 === true;
  if (!isSupported) logger.i(TAG, "AV1 video found, not supported in this browser for now");
  takeVideo(map, isSupported ? pid : -1, codec);
  if (!isSupported) map.hasOtherVideo = true;
}

/** The first stream of a kind is taken. Until then its codec tells what there is. */
function takeAudio(map: ProgramMap, pid: number, codec: CodecType): void {
  if (map.audioPid !== -1) return;
  map.audioPid = pid;
  map.audioCodec = codec;
}

function takeVideo(map: ProgramMap, pid: number, codec: CodecType): void {
  if (map.videoPid !== -1) return;
  map.videoPid = pid;
  map.videoCodec = codec;
}

const registeredCodecs: ReadonlyMap<string, CodecType> = new Map([
  ["AV01", CodecType.av1],
  ["QRX3", CodecType.qrx3],
  ["QRX4", CodecType.qrx4],
  ["QRX5", CodecType.qrx5],
  ["QRX6", CodecType.qrx6],
]);

/** The codec that the descriptors of a private stream name. */
function readPrivateCodec(descriptors: Uint8Array): CodecType | undefined {
  let codec: CodecType | undefined;
  for (let at = 0; at + 2 < descriptors.length; at += 2 + descriptors[at + 1]) {
    const tag = descriptors[at];
    if (tag === AV1_TAG) codec = CodecType.av1;
    if (tag === REGISTRATION_TAG) {
      codec = registeredCodecs.get(readAscii(descriptors, at + 2, 4)) ?? codec;
    }
  }
  return codec;
}
