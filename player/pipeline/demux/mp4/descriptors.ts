import { readAscii, readUint16, readUint24, readUint32 } from "#player/base";

/** Reads on from `pos`. */
interface DescriptorCursor {
  data: Uint8Array;
  pos: number;
}

/** ES_Descriptor: ISO/IEC 14496-1, 7.2.6.5. */
interface EsDescriptor {
  tag: typeof ES_TAG;
  data: Uint8Array;
  id: number;
  /** 0 when absent, as `ocrESID`. */
  dependsOnESID: number;
  url: string;
  ocrESID: number;
  descs?: Descriptor[];
}

/** DecoderConfigDescriptor: 7.2.6.6. */
interface DecoderConfigDescriptor {
  tag: typeof DECODER_CONFIG_TAG;
  data: Uint8Array;
  /** objectTypeIndication: the codec. */
  oti: number;
  streamType: number;
  bufferSize: number;
  maxBitrate: number;
  avgBitrate: number;
  descs?: Descriptor[];
}

interface OtherDescriptor {
  tag: number;
  data: Uint8Array;
  descs?: undefined;
}

export type Descriptor = EsDescriptor | DecoderConfigDescriptor | OtherDescriptor;

const ES_TAG = 3;
const DECODER_CONFIG_TAG = 4;
const DECODER_SPECIFIC_TAG = 5;

/** Descriptors hold others two levels deep; only damaged data has more. */
const MAX_DEPTH = 4;

function parseOneDescriptor(cursor: DescriptorCursor, depth = 0): Descriptor {
  const { data } = cursor;
  const tag = data[cursor.pos];
  cursor.pos++;
  const size = readSize(cursor);
  if (tag === ES_TAG && depth < MAX_DEPTH) return readEsDescriptor(cursor, depth);
  if (tag === DECODER_CONFIG_TAG && depth < MAX_DEPTH) return readDecoderConfig(cursor, depth);
  const payload = data.subarray(cursor.pos, cursor.pos + size);
  cursor.pos += size;
  return { tag, data: payload };
}

/** Seven bits a byte; all bytes but the last have the top bit. */
function readSize(cursor: DescriptorCursor): number {
  const { data } = cursor;
  let size = 0;
  for (let hasMore = true; hasMore && cursor.pos < data.length; cursor.pos++) {
    const byte = data[cursor.pos];
    size = size * 128 + (byte & 0x7f);
    hasMore = byte >= 0x80;
  }
  return size;
}

function readEsDescriptor(cursor: DescriptorCursor, depth: number): EsDescriptor {
  const { data } = cursor;
  const descriptor: EsDescriptor = {
    tag: ES_TAG,
    data,
    id: readUint16(data, cursor.pos),
    dependsOnESID: 0,
    url: "",
    ocrESID: 0,
  };
  const flags = data[cursor.pos + 2];
  cursor.pos += 3;
  if (flags & 0x80) {
    descriptor.dependsOnESID = readUint16(data, cursor.pos);
    cursor.pos += 2;
  }
  if (flags & 0x40) {
    const length = data[cursor.pos];
    if (length > 0) descriptor.url = readAscii(data, cursor.pos + 1, length);
    cursor.pos += 1 + length;
  }
  if (flags & 0x20) {
    descriptor.ocrESID = readUint16(data, cursor.pos);
    cursor.pos += 2;
  }
  descriptor.descs = readList(cursor, depth);
  return descriptor;
}

function readDecoderConfig(cursor: DescriptorCursor, depth: number): DecoderConfigDescriptor {
  const { data, pos } = cursor;
  const descriptor: DecoderConfigDescriptor = {
    tag: DECODER_CONFIG_TAG,
    data,
    oti: data[pos],
    streamType: data[pos + 1],
    bufferSize: readUint24(data, pos + 2),
    maxBitrate: readUint32(data, pos + 5),
    avgBitrate: readUint32(data, pos + 9),
  };
  cursor.pos += 13;
  descriptor.descs = readList(cursor, depth);
  return descriptor;
}

/** All that follow, also those behind the end of the descriptor around them. */
function readList(cursor: DescriptorCursor, depth: number): Descriptor[] | undefined {
  if (cursor.pos >= cursor.data.length) return undefined;
  const list: Descriptor[] = [];
  while (cursor.pos < cursor.data.length) list.push(parseOneDescriptor(cursor, depth + 1));
  return list;
}

/** The descriptors of an esds box, which say how audio is coded. */
export const Mp4DescriptorParser = {
  parseOneDescriptor(cursor: DescriptorCursor): Descriptor {
    return parseOneDescriptor(cursor);
  },

  /** The first decoder-specific information: an AudioSpecificConfig for AAC. */
  getAudioConfig(descriptor: Descriptor): Uint8Array | undefined {
    if (descriptor.tag === DECODER_SPECIFIC_TAG) return descriptor.data;
    for (const inner of descriptor.descs ?? []) {
      const config = Mp4DescriptorParser.getAudioConfig(inner);
      if (config) return config;
    }
    return undefined;
  },

  /** -1 without a decoder configuration. */
  getObjectTypeIndication(descriptor: Descriptor): number {
    const config = descriptor.descs?.find((inner) => "oti" in inner);
    return config && "oti" in config ? config.oti : -1;
  },
};
