/** What the readers and writers of all decoder configuration records share. */

import { writeUint16 } from "../io/bytes.ts";
import type { NalEntry, ParameterSet } from "./records.ts";

export const CONFIG_LOG_TAG = "video-config";

/** Each set behind its 16-bit length. */
export function withLengths(sets: readonly ParameterSet[]): Uint8Array[] {
  return sets.flatMap(({ data }) => {
    const length = new Uint8Array(2);
    writeUint16(data.length, length);
    return [length, data];
  });
}

export function toNalEntries(
  type: number,
  sets: readonly (ParameterSet | undefined)[] = [],
): NalEntry[] {
  return withoutGaps(sets).map(({ data }) => ({ type, data }));
}

export function withoutGaps<Set>(sets: readonly (Set | undefined)[] = []): Set[] {
  return sets.filter((set) => set !== undefined);
}
