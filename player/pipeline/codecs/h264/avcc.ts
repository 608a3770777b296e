import type { Logger } from "#logging";
import { concatBytes, readUint16 } from "#player/base";
import {
  CONFIG_LOG_TAG,
  limitDpbSize,
  MAX_DPB_SIZE,
  toNalEntries,
  withLengths,
  withoutGaps,
} from "../shared/config-parts.ts";
import { keepById, replacePps, replaceSps } from "../shared/param-sets.ts";
import type { H264ParamSets, NalEntry } from "../shared/records.ts";
import { H264NalType } from "../shared/unit-types.ts";
import { H264PpsParser } from "./pps.ts";
import { H264SpsParser } from "./sps.ts";

/** An AVCDecoderConfigurationRecord: ISO/IEC 14496-15, 5.3.3.1. */
interface AvcConfig {
  version: number;
  avcProfile: number;
  profileCompatibility: number;
  avcLevel: number;
  naluLengthSize: number;
  paramSets: H264ParamSets;
}

const MAX_SPS_ID = 31;
const MAX_PPS_ID = 255;

/** Fails with a range error when a length lies behind the record's end. */
export function parseAVCC(logger: Logger, record: Uint8Array): AvcConfig | undefined {
  const [version, avcProfile, profileCompatibility, avcLevel] = record;
  if (version !== 1 || !avcProfile) {
    logger.i(CONFIG_LOG_TAG, "Invalid AVCDecoderConfigurationRecord");
    return undefined;
  }
  const lengthSizeMinusOne = record[4] & 3;
  if (lengthSizeMinusOne < 2) {
    logger.i(CONFIG_LOG_TAG, `MP4: Strange NaluLengthSizeMinusOne: ${lengthSizeMinusOne}`);
    return undefined;
  }
  const paramSets: H264ParamSets = { spsList: [], ppsList: [] };

  const spsCount = record[5] & 0x1f;
  if (!isUsableCount(logger, "SPS", spsCount)) return undefined;
  const spsUnits = readUnits(record, 6, spsCount);
  for (const unit of spsUnits.units) {
    const sps = H264SpsParser.parse(unit);
    keepById(paramSets.spsList, sps.sps_id, MAX_SPS_ID, sps);
    paramSets.sps = sps;
  }

  if (spsUnits.end >= record.length) return undefined;
  const ppsCount = record[spsUnits.end];
  if (!isUsableCount(logger, "PPS", ppsCount)) return undefined;
  for (const unit of readUnits(record, spsUnits.end + 1, ppsCount).units) {
    const pps = H264PpsParser.parse(unit);
    keepById(paramSets.ppsList, pps.pps_id, MAX_PPS_ID, pps);
    paramSets.pps = pps;
  }

  return {
    version,
    avcProfile,
    profileCompatibility,
    avcLevel,
    naluLengthSize: lengthSizeMinusOne + 1,
    paramSets,
  };
}

function isUsableCount(logger: Logger, kind: "SPS" | "PPS", count: number): boolean {
  if (count === 0) logger.i(CONFIG_LOG_TAG, `Invalid H264 ${kind} count: ${count}`);
  if (count > 1) logger.w(CONFIG_LOG_TAG, `H264 ${kind} count: ${count}`);
  return count > 0;
}

/** Units behind 16-bit lengths. The last may be cut short by the record's end. */
function readUnits(record: Uint8Array, start: number, count: number) {
  const units: Uint8Array[] = [];
  let end = start;
  for (let i = 0; i < count; i++) {
    const length = readUint16(record, end);
    end += 2;
    if (length > 0) units.push(record.subarray(end, end + length));
    end += length;
  }
  return { units, end };
}

export function generateAVCC(logger: Logger, sets: H264ParamSets): Uint8Array | undefined {
  logger.i(CONFIG_LOG_TAG, "generate avcc");
  const spsList = withoutGaps(sets.spsList);
  const ppsList = withoutGaps(sets.ppsList);
  if (!sets.sps || !sets.pps || spsList.length === 0 || ppsList.length === 0) return undefined;
  const [, profile, compatibility, level] = sets.sps.data;
  return concatBytes([
    Uint8Array.of(1, profile, compatibility, level, 0xff, 0xe0 | spsList.length),
    ...withLengths(spsList),
    Uint8Array.of(ppsList.length),
    ...withLengths(ppsList),
  ]);
}

/** Takes a set that came between pictures. Answers whether it differs from the one before. */
export function onH264SPSNalu(nal: Uint8Array, sets: H264ParamSets): boolean {
  return replaceSps(sets, H264SpsParser.parse(nal));
}

export function onH264PPSNalu(nal: Uint8Array, sets: H264ParamSets): boolean {
  return replacePps(sets, H264PpsParser.parse(nal));
}

export function avcDecoderConfigToNalu(sets: H264ParamSets): NalEntry[] {
  return [
    ...toNalEntries(H264NalType.H264_NAL_SPS, sets.spsList),
    ...toNalEntries(H264NalType.H264_NAL_PPS, sets.ppsList),
  ];
}

/** The size of the decoded-picture buffer. */
export function getDPB264({ sps }: H264ParamSets): number {
  return sps ? limitDpbSize(sps.ref_frame_count) : MAX_DPB_SIZE;
}
