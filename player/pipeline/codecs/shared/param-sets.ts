import { equalBytes } from "#player/base";
import type { NalEntry, ParameterSet, TrackParamSets } from "./records.ts";

/** What a demuxer starts with for its video track. */
export function createParamSets(): TrackParamSets {
  return {
    h264: { spsList: [], ppsList: [] },
    hevc: { spsList: [], ppsList: [], vpsList: [] },
    vvc: { spsList: [], ppsList: [], vpsList: [] },
  };
}

/** Whether a decoder can be configured. */
export function isParamSetsReady(sets: {
  spsList: (ParameterSet | undefined)[];
  nalus?: NalEntry[];
}): boolean {
  return sets.nalus ? sets.nalus.length > 0 : sets.spsList.some((sps) => sps !== undefined);
}

/** Keeps a set of a configuration record. Only damaged data has ids above the standard's. */
export function keepById<Set>(
  list: (Set | undefined)[],
  id: number,
  maxId: number,
  set: Set,
): void {
  if (id >= 0 && id <= maxId) list[id] = set;
}

/*
 * A set that arrives between pictures replaces all of its kind. The answers say whether it differs
 * from the one before, which is when the track has to be described anew.
 */

export function replaceSps<Sps extends ParameterSet>(
  sets: { sps?: Sps; spsList: (Sps | undefined)[] },
  sps: Sps,
): boolean {
  const changed = differs(sets.sps, sps);
  sets.sps = sps;
  sets.spsList = [sps];
  return changed;
}

export function replacePps<Pps extends ParameterSet>(
  sets: { pps?: Pps; ppsList: (Pps | undefined)[] },
  pps: Pps,
): boolean {
  const changed = differs(sets.pps, pps);
  sets.pps = pps;
  sets.ppsList = [pps];
  return changed;
}

export function replaceVps<Vps extends ParameterSet>(
  sets: { vps?: Vps; vpsList?: (Vps | undefined)[] },
  vps: Vps,
): boolean {
  const changed = differs(sets.vps, vps);
  sets.vps = vps;
  sets.vpsList = [vps];
  return changed;
}

function differs(current: ParameterSet | undefined, next: ParameterSet): boolean {
  return !current || !equalBytes(current.data, next.data);
}
