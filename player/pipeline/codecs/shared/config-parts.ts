/** What the readers and writers of all decoder configuration records share. */

import { writeUint16 } from "#player/base";
import type { VideoSample } from "../../records/samples.ts";
import type { NalEntry, ParameterSet } from "./records.ts";

export const CONFIG_LOG_TAG = "video-config";

/** The smallest decoded-picture buffer, in pictures. */
const MIN_DPB_SIZE = 2;
/** The largest decoded-picture buffer, in pictures; also assumed while no set is known. */
export const MAX_DPB_SIZE = 16;

export function limitDpbSize(pictures: number): number {
  return Math.min(Math.max(pictures, MIN_DPB_SIZE), MAX_DPB_SIZE);
}

/** Each set behind its 16-bit length. */
export function withLengths(sets: readonly ParameterSet[]): Uint8Array[] {
  return sets.flatMap(({ data }) => {
    const length = new Uint8Array(2);
    writeUint16(data.length, length);
    return [length, data];
  });
}

/** With copies: units in samples may be given away to another thread. */
export function toNalEntries(
  type: number,
  sets: readonly (ParameterSet | undefined)[] = [],
): NalEntry[] {
  return withoutGaps(sets).map(({ data }) => ({ type, data: data.slice() }));
}

export function withoutGaps<Set>(sets: readonly (Set | undefined)[] = []): Set[] {
  return sets.filter((set) => set !== undefined);
}

/** What configures a software decoder, as a sample that goes in front of the first picture. */
export function toConfigSample(units: NalEntry[], time: number): VideoSample {
  return {
    units,
    dts: 0,
    cts: 0,
    pts: 0,
    originDTS: time,
    originPTS: time,
    key: false,
    size: 0,
  };
}
