import { readUint32, readUint64 } from "#player/base";
import type { SampleAuxiliaryInfo } from "../../records/samples.ts";
import { readFlags } from "./boxes.ts";

/** How the samples of a track or of a track fragment are encrypted. */
export interface EncryptionBoxes {
  saiz?: AuxiliaryInfoSizes;
  saio?: { entryCount: number; offset: number[] };
  senc?: SampleEncryption;
}

/** ISO/IEC 14496-12, 8.7.8: bytes of encryption data for each sample. */
interface AuxiliaryInfoSizes {
  /** 0 when the sizes differ. */
  defaultSampleInfoSize: number;
  sampleCount: number;
  sampleInfoSize: Uint8Array;
}

/** ISO/IEC 23001-7, 7.2. */
interface SampleEncryption {
  useSubSampleEnc: boolean;
  sampleCount: number;
  /** Of all samples, to be cut by `AuxiliaryInfoSizes`. */
  encData: Uint8Array;
}

/** Takes a box that is about encryption into the record, and leaves others alone. */
export function readEncryptionBox(boxes: EncryptionBoxes, name: string, data: Uint8Array): void {
  if (name === "saiz") boxes.saiz = readAuxiliaryInfoSizes(data);
  else if (name === "saio") boxes.saio = readAuxiliaryInfoOffsets(data);
  else if (name === "senc") {
    boxes.senc = {
      useSubSampleEnc: (readFlags(data) & 0x02) !== 0,
      sampleCount: readUint32(data, 4),
      encData: data.subarray(8),
    };
  }
}

/** Type and parameter of the data may stand behind version and flags. */
function skipType(data: Uint8Array): number {
  return readFlags(data) & 0x01 ? 12 : 4;
}

function readAuxiliaryInfoSizes(data: Uint8Array): AuxiliaryInfoSizes {
  const sampleInfoSize = new Uint8Array(0);
  if (data[0] !== 0) return { defaultSampleInfoSize: 0, sampleCount: 0, sampleInfoSize };
  const at = skipType(data);
  const sampleCount = readUint32(data, at + 1);
  const defaultSampleInfoSize = data[at];
  if (defaultSampleInfoSize > 0) return { defaultSampleInfoSize, sampleCount, sampleInfoSize };
  return {
    defaultSampleInfoSize,
    sampleCount,
    sampleInfoSize: data.subarray(at + 5, at + 5 + sampleCount),
  };
}

/** 8.7.9. */
function readAuxiliaryInfoOffsets(data: Uint8Array): EncryptionBoxes["saio"] {
  const at = skipType(data);
  const entryCount = readUint32(data, at);
  const offset: number[] = [];
  for (let i = 0; i < entryCount; i++) {
    offset.push(
      data[0] === 0 ? readUint32(data, at + 4 + 4 * i) : readUint64(data, at + 4 + 8 * i),
    );
  }
  return { entryCount, offset };
}

/** Answers the encryption data of one sample after the other. */
export function cutEncryptionData({
  senc,
  saiz,
}: EncryptionBoxes): () => SampleAuxiliaryInfo | undefined {
  if (!senc?.encData.length || !saiz) return () => undefined;
  let index = 0;
  let at = 0;
  return () => {
    const start = at;
    at += saiz.sampleInfoSize[index++] ?? saiz.defaultSampleInfoSize;
    return { enc: senc.encData.subarray(start, at) };
  };
}
