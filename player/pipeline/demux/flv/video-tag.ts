/** The heads of FLV video tags, in the old form and in the enhanced one with a four-character code. */

import { CodecType, readAscii, readInt24 } from "#player/base";

export type FlvVideoCodec = typeof CodecType.h264 | typeof CodecType.hevc | typeof CodecType.av1;

export interface FlvVideoTag {
  codec: FlvVideoCodec;
  /** A configuration record, or the units of a picture. */
  content: "configuration" | "frame";
  data: Uint8Array;
  isKey: boolean;
  /** Composition offset in milliseconds. */
  cts: number;
}

const KEY_FRAME = 1;

enum PacketType {
  SEQUENCE_START = 0,
  CODED_FRAMES = 1,
  SEQUENCE_END = 2,
  CODED_FRAMES_WITHOUT_TIME = 3,
}

const codecIds: ReadonlyMap<number, FlvVideoCodec> = new Map([
  [7, CodecType.h264],
  [12, CodecType.hevc],
  [13, CodecType.av1],
]);

export function isEnhanced(body: Uint8Array): boolean {
  return (body[0] & 0x80) !== 0;
}

/** Answers nothing for tags without media data, and a text that says what is wrong with others. */
export function readVideoTag(body: Uint8Array): FlvVideoTag | string | undefined {
  return isEnhanced(body) ? readEnhancedTag(body) : readLegacyTag(body);
}

function readLegacyTag(body: Uint8Array): FlvVideoTag | string | undefined {
  const id = body[0] & 0x0f;
  const codec = codecIds.get(id);
  if (!codec) return `Flv: Unsupported codec in video frame: ${id}`;
  if (body.length < 5) return undefined;
  const type = body[1];
  if (type === PacketType.SEQUENCE_END) return undefined;
  if (type > PacketType.SEQUENCE_END) return `Flv: Invalid video packet type ${type}`;
  const cts = type === PacketType.CODED_FRAMES ? readInt24(body, 2) : 0;
  return describe(body, codec, type, 5, cts);
}

function readEnhancedTag(body: Uint8Array): FlvVideoTag | string | undefined {
  const type = body[0] & 0x0f;
  const fourCC = readAscii(body, 1, 4);
  if (fourCC !== "hvc1" && fourCC !== "av01") {
    return `Flv: Unsupported codec in video frame enhanced: ${fourCC}`;
  }
  const codec = fourCC === "hvc1" ? CodecType.hevc : CodecType.av1;
  if (type === PacketType.SEQUENCE_START) return describe(body, codec, type, 5, 0);
  if (type === PacketType.CODED_FRAMES) {
    if (codec === CodecType.av1) return describe(body, codec, type, 5, 0);
    return body.length < 8 ? undefined : describe(body, codec, type, 8, readInt24(body, 5));
  }
  const isFrame = type === PacketType.CODED_FRAMES_WITHOUT_TIME && codec === CodecType.hevc;
  return isFrame ? describe(body, codec, type, 5, 0) : undefined;
}

function describe(
  body: Uint8Array,
  codec: FlvVideoCodec,
  type: PacketType,
  start: number,
  cts: number,
): FlvVideoTag {
  return {
    codec,
    content: type === PacketType.SEQUENCE_START ? "configuration" : "frame",
    data: body.subarray(start),
    isKey: ((body[0] >> 4) & 7) === KEY_FRAME,
    cts,
  };
}
