import type { Logger } from "#logging";
import { readUint16, readUint32, readUint64 } from "#player/base";
import { type LoadedBox, readBoxes, readColumns, readOptional, readUint32List } from "./boxes.ts";
import { type EncryptionBoxes, readEncryptionBox } from "./encryption-boxes.ts";
import { readSampleDetails, type SampleDetails } from "./sample-detail-boxes.ts";

/*
 * The tables of a film may have an entry for each of its samples, so they are kept as columns of
 * numbers.
 */

/** ISO/IEC 14496-12, 8.6.1.2: how long runs of samples last. */
interface TimeToSample {
  sampleCount: Uint32Array;
  sampleDelta: Uint32Array;
}

/** 8.7.4: how many samples runs of chunks hold. Chunks count from 1. */
export interface SampleToChunk {
  firstChunk: Uint32Array;
  samplesPerChunk: Uint32Array;
  sampleDescriptionIndex: Uint32Array;
}

/** 8.6.1.3: from decoding to presentation. */
interface CompositionOffsets {
  sampleCount: Uint32Array;
  sampleOffset: Int32Array;
}

/** 8.7.3. */
export interface SampleSizes {
  sampleCount: number;
  /** One for all, or one for each. */
  SampleSize: number | Uint32Array;
}

export interface SampleTableBox extends EncryptionBoxes, SampleDetails {
  stsd?: { sampleEntrys: LoadedBox[]; boxData: Uint8Array };
  stts?: { timeToSample: TimeToSample };
  stsc?: { sampleToChunkBox: SampleToChunk };
  stco?: { chunkOffset: Uint32Array | Float64Array };
  stsz?: SampleSizes;
  /** Samples at which decoding can start, counted from 1. */
  stss?: { sampleNumber: Uint32Array };
  ctts?: { compositionOffset: CompositionOffsets };
}

export function readSampleTable(logger: Logger, payload: Uint8Array): SampleTableBox {
  const table: SampleTableBox = {};
  for (const box of readBoxes(payload)) {
    const { name, data } = box;
    switch (name) {
      case "stsd":
        table.stsd = { sampleEntrys: [...readBoxes(data.subarray(8))], boxData: data };
        break;
      case "stts": {
        const [sampleCount, sampleDelta] = readColumns(data, 2);
        table.stts = { timeToSample: { sampleCount, sampleDelta } };
        break;
      }
      case "stsc": {
        const [firstChunk, samplesPerChunk, sampleDescriptionIndex] = readColumns(data, 3);
        table.stsc = { sampleToChunkBox: { firstChunk, samplesPerChunk, sampleDescriptionIndex } };
        break;
      }
      case "stco":
        table.stco = { chunkOffset: readUint32List(data, 8, readUint32(data, 4)) };
        break;
      case "co64":
        table.stco = { chunkOffset: readUint64List(data, 8, readUint32(data, 4)) };
        break;
      case "stsz":
        table.stsz = readSampleSizes(data);
        break;
      case "stz2":
        table.stsz = readCompactSampleSizes(data);
        break;
      case "stss":
        table.stss = { sampleNumber: readUint32List(data, 8, readUint32(data, 4)) };
        break;
      case "ctts": {
        // Version 0 has no signs, but some writers put negative offsets into it all the same.
        const [sampleCount, sampleOffset] = readColumns(data, 2);
        const compositionOffset = {
          sampleCount,
          sampleOffset: new Int32Array(sampleOffset.buffer),
        };
        table.ctts = { compositionOffset };
        break;
      }
      default:
        readEncryptionBox(table, name, data);
        readOptional(logger, box, () => readSampleDetails(table, name, data));
    }
  }
  return table;
}

function readUint64List(data: Uint8Array, offset: number, count: number): Float64Array {
  if (count > 0) readUint64(data, offset + 8 * (count - 1));
  return Float64Array.from({ length: count }, (_, i) => readUint64(data, offset + 8 * i));
}

function readSampleSizes(data: Uint8Array): SampleSizes {
  const constantSize = readUint32(data, 4);
  const sampleCount = readUint32(data, 8);
  return { sampleCount, SampleSize: constantSize || readUint32List(data, 12, sampleCount) };
}

/** 8.7.3.3: sizes of 4, 8 or 16 bits. */
function readCompactSampleSizes(data: Uint8Array): SampleSizes {
  const fieldSize = data[7];
  const sampleCount = readUint32(data, 8);
  if (fieldSize !== 4 && fieldSize !== 8 && fieldSize !== 16) {
    return { sampleCount, SampleSize: new Uint32Array(0) };
  }
  const end = 12 + Math.ceil((sampleCount * fieldSize) / 8);
  if (end > data.length) throw new RangeError(`uin8arr out of range. ${end}/${data.length}`);
  const sizes = new Uint32Array(sampleCount);
  for (let i = 0; i < sampleCount; i++) {
    if (fieldSize === 16) sizes[i] = readUint16(data, 12 + 2 * i);
    else if (fieldSize === 8) sizes[i] = data[12 + i];
    else sizes[i] = i % 2 === 0 ? data[12 + (i >> 1)] >> 4 : data[12 + (i >> 1)] & 15;
  }
  return { sampleCount, SampleSize: sizes };
}
