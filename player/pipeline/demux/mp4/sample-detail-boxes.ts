import { readAscii, readUint16, readUint32 } from "#player/base";
import { readColumns } from "./boxes.ts";

/** What some files tell about their samples beyond what playing them takes. */
export interface SampleDetails {
  /** ISO/IEC 14496-12, 8.9.3: what the samples of a group have in common. */
  sgpd?: SampleGroupDescriptions;
  /** 8.9.2: which runs of samples belong to which group. */
  sbgp?: SampleGroups;
  /** 8.6.4, for each sample. */
  sdtp?: SampleDependencies;
  /** 8.5.3: how much the loss of each sample hurts. */
  stdp?: { priority: Uint16Array };
  /** 8.7.7. */
  subs?: { entries: SubSamples[] };
}

interface SampleGroupDescriptions {
  type: string;
  entries: { descriptionLength: number; data: Uint8Array }[];
}

interface SampleGroups {
  groupingType: string;
  sampleCount: Int32Array;
  groupDescriptionIndex: Int32Array;
}

interface SampleDependencies {
  sampleDependsOn: Uint8Array;
  sampleIsDependedOn: Uint8Array;
  sampleHasRedundancy: Uint8Array;
}

interface SubSamples {
  /** From the sample of the entry before. */
  sampleDelta: number;
  subSamples: { priority: number; discardable: number; codecSpecificParameters: number }[];
}

/** Takes a box with such details into the record, and leaves others alone. */
export function readSampleDetails(details: SampleDetails, name: string, data: Uint8Array): void {
  if (name === "sgpd") details.sgpd = readGroupDescriptions(data);
  else if (name === "sbgp") details.sbgp = readSampleGroups(data);
  else if (name === "sdtp") details.sdtp = readDependencies(data);
  else if (name === "stdp") {
    const count = Math.max(0, (data.length - 4) >> 1);
    const priority = Uint16Array.from({ length: count }, (_, i) => readUint16(data, 4 + 2 * i));
    details.stdp = { priority };
  } else if (name === "subs") details.subs = { entries: readSubSamples(data) };
}

function readGroupDescriptions(data: Uint8Array): SampleGroupDescriptions {
  const version = data[0];
  const hasLengths = version === 1;
  const commonLength = hasLengths ? readUint32(data, 8) : 0;
  let at = version === 0 ? 8 : 12;
  const count = readUint32(data, at);
  at += 4;
  const entries: SampleGroupDescriptions["entries"] = [];
  // Where lengths are not told, a count has no bytes to prove it.
  const limit = hasLengths ? count : Math.min(count, data.length - at);
  for (let i = 0; i < limit; i++) {
    let descriptionLength = commonLength;
    if (hasLengths && commonLength === 0) {
      descriptionLength = readUint32(data, at);
      at += 4;
    }
    if (at + descriptionLength > data.length) break;
    entries.push({ descriptionLength, data: data.subarray(at, at + descriptionLength) });
    at += descriptionLength;
  }
  return { type: readAscii(data, 4, 4), entries };
}

function readSampleGroups(data: Uint8Array): SampleGroups {
  const [sampleCount, groupDescriptionIndex] = readColumns(data, 2, data[0] === 1 ? 12 : 8);
  return {
    groupingType: readAscii(data, 4, 4),
    sampleCount: new Int32Array(sampleCount),
    groupDescriptionIndex: new Int32Array(groupDescriptionIndex),
  };
}

function readDependencies(data: Uint8Array): SampleDependencies {
  const bytes = data.subarray(4);
  return {
    sampleDependsOn: bytes.map((byte) => (byte >> 4) & 3),
    sampleIsDependedOn: bytes.map((byte) => (byte >> 2) & 3),
    sampleHasRedundancy: bytes.map((byte) => byte & 3),
  };
}

function readSubSamples(data: Uint8Array): SubSamples[] {
  const sizeLength = data[0] === 1 ? 4 : 2;
  const entries: SubSamples[] = [];
  const entryCount = readUint32(data, 4);
  let at = 8;
  for (let i = 0; i < entryCount; i++) {
    const entry: SubSamples = { sampleDelta: readUint32(data, at), subSamples: [] };
    const count = readUint16(data, at + 4);
    at += 6;
    for (let j = 0; j < count; j++) {
      at += sizeLength;
      const codecSpecificParameters = readUint32(data, at + 2);
      entry.subSamples.push({
        priority: data[at],
        discardable: data[at + 1],
        codecSpecificParameters,
      });
      at += 6;
    }
    entries.push(entry);
  }
  return entries;
}
