import type { Logger } from "#logging";
import { readUint16 } from "#player/base";
import type { VideoSample } from "../../records/samples.ts";
import { CONFIG_LOG_TAG, toConfigSample, toNalEntries } from "../shared/config-parts.ts";
import { replacePps, replaceSps, replaceVps } from "../shared/param-sets.ts";
import type { NalEntry, VvcParamSets, VvcPps, VvcSps, VvcVps } from "../shared/records.ts";
import { VvcNalType } from "../shared/unit-types.ts";
import { VvcPpsParser } from "./pps.ts";
import { VvcSpsParser } from "./sps.ts";
import { parseVvcVps } from "./vps.ts";

/** Bytes of the maker's records in front of their arrays. */
const BV2C_FIXED_SIZE = 19;
const QRLC_FIXED_SIZE = 6;

/** A VvcConfigurationBox: ISO/IEC 14496-15, 11.2.4. */
export function parseVvcC(logger: Logger, record: Uint8Array): { paramSets: VvcParamSets } {
  const hasProfile = (record[4] & 1) === 1; // ptl_present_flag
  const arraysStart = (hasProfile ? endOfProfile(record) : 5) + 1;
  return { paramSets: collect(logger, unitsOf(record, arraysStart)) };
}

/** The position behind VvcPTLRecord, picture size and frame rate. */
function endOfProfile(record: Uint8Array): number {
  const subLayers = (record[6] >> 4) & 7;
  let at = 8;
  at += 3 + (record[at] & 0x3f); // num_bytes_constraint_info
  if (subLayers > 1) {
    // Flags, and a level for each that is set. They belong to the byte's high end, but some muxers
    // write them to the low one.
    const flags = record[at];
    at++;
    for (let rest = flags; rest > 0; rest >>= 1) at += rest & 1;
  }
  const subProfiles = record[at];
  return at + 1 + 4 * subProfiles + 6;
}

export function parseBV2C(logger: Logger, record: Uint8Array): { paramSets: VvcParamSets } {
  return { paramSets: collect(logger, unitsOf(record, BV2C_FIXED_SIZE)) };
}

/** Keeps every unit besides: the decoder gets them all. */
export function parseQrLC(logger: Logger, record: Uint8Array): { paramSets: VvcParamSets } {
  const units = [...unitsOf(record, QRLC_FIXED_SIZE)];
  const nalus = units.map(({ type, data }) => ({ type, data: data.slice() }));
  return { paramSets: { ...collect(logger, units), nalus } };
}

/**
 * The units of all arrays, up to one that the record's end cuts short. Fails with a range error
 * when a length lies behind the end.
 */
function* unitsOf(record: Uint8Array, start: number): Generator<NalEntry> {
  let at = start;
  while (at < record.length) {
    const type = record[at] & 0x1f;
    at++;
    let count = 1;
    if (type !== VvcNalType.VVC_NAL_UNIT_DCI && type !== VvcNalType.VVC_NAL_UNIT_OPI) {
      count = readUint16(record, at);
      at += 2;
    }
    for (let i = 0; i < count; i++) {
      const end = at + 2 + readUint16(record, at);
      if (end > record.length) return;
      if (end > at + 2) yield { type, data: record.subarray(at + 2, end) };
      at = end;
    }
  }
}

function collect(logger: Logger, units: Iterable<NalEntry>): VvcParamSets {
  const vpsList: VvcVps[] = [];
  const spsList: VvcSps[] = [];
  const ppsList: VvcPps[] = [];
  for (const { type, data } of units) {
    if (type === VvcNalType.VVC_NAL_UNIT_VPS) {
      logger.v(CONFIG_LOG_TAG, `VPS lengh ${data.length}`);
      vpsList.push(parseVvcVps(data));
    } else if (type === VvcNalType.VVC_NAL_UNIT_SPS) {
      logger.v(CONFIG_LOG_TAG, `SPS lengh ${data.length}`);
      spsList.push(VvcSpsParser.parse(data));
    } else if (type === VvcNalType.VVC_NAL_UNIT_PPS) {
      logger.v(CONFIG_LOG_TAG, `PPS lengh ${data.length}`);
      ppsList.push(VvcPpsParser.parse(data));
    }
  }
  return { vpsList, spsList, ppsList, sps: spsList.at(-1), pps: ppsList.at(-1) };
}

/* Take a set that came between pictures. They answer whether it differs from the one before. */

export function onVVCVPSNalu(nal: Uint8Array, sets: VvcParamSets): boolean {
  return replaceVps(sets, parseVvcVps(nal));
}

export function onVVCSPSNalu(nal: Uint8Array, sets: VvcParamSets): boolean {
  return replaceSps(sets, VvcSpsParser.parse(nal));
}

export function onVVCPPSNalu(nal: Uint8Array, sets: VvcParamSets): boolean {
  return replacePps(sets, VvcPpsParser.parse(nal));
}

export function vvcDecoderConfigToNalu(sets: VvcParamSets): NalEntry[] {
  return (
    sets.nalus ?? [
      ...toNalEntries(VvcNalType.VVC_NAL_UNIT_VPS, sets.vpsList),
      ...toNalEntries(VvcNalType.VVC_NAL_UNIT_SPS, sets.spsList),
      ...toNalEntries(VvcNalType.VVC_NAL_UNIT_PPS, sets.ppsList),
    ]
  );
}

export function vvcDecoderConfigToSample(sets: VvcParamSets, time: number): VideoSample {
  return toConfigSample(vvcDecoderConfigToNalu(sets), time);
}
