import type { Logger } from "#logging";
import { CodecType, concatBytes, readUint16, writeUint16, writeUint32 } from "#player/base";
import type { VideoSample } from "../../records/samples.ts";
import {
  CONFIG_LOG_TAG,
  limitDpbSize,
  MAX_DPB_SIZE,
  toConfigSample,
  toNalEntries,
  withLengths,
  withoutGaps,
} from "../shared/config-parts.ts";
import { keepById, replacePps, replaceSps, replaceVps } from "../shared/param-sets.ts";
import type { HevcParamSets, HevcPps, HevcSps, NalEntry, ParameterSet } from "../shared/records.ts";
import { HevcNalType } from "../shared/unit-types.ts";
import { HevcPpsParser } from "./pps.ts";
import { HevcSpsParser } from "./sps.ts";
import { HevcVpsParser } from "./vps.ts";

/** Bytes in front of the arrays of an HEVCDecoderConfigurationRecord: ISO/IEC 14496-15, 8.3.3.1. */
const FIXED_SIZE = 23;
const MAX_VPS_ID = 15;
const MAX_SPS_ID = 15;
const MAX_PPS_ID = 63;

/** Always answers sets, which may be empty. */
export function parseHVCC(
  logger: Logger,
  record: Uint8Array,
  codecType: CodecType = CodecType.hevc,
): { paramSets: HevcParamSets } {
  const paramSets: HevcParamSets = { vpsList: [], spsList: [], ppsList: [] };
  for (const unit of unitsOf(record)) keepUnit(logger, paramSets, unit, codecType);
  return { paramSets };
}

/** The units of all arrays, up to one that the record's end cuts short. */
function* unitsOf(record: Uint8Array): Generator<NalEntry> {
  let at = FIXED_SIZE;
  while (at + 3 < record.length) {
    const type = record[at] & 0x3f;
    const count = readUint16(record, at + 1);
    at += 3;
    for (let i = 0; i < count; i++) {
      if (at + 2 >= record.length) return;
      const end = at + 2 + readUint16(record, at);
      if (end > record.length) return;
      if (end > at + 2) yield { type, data: record.subarray(at + 2, end) };
      at = end;
    }
  }
}

function keepUnit(
  logger: Logger,
  sets: HevcParamSets,
  { type, data }: NalEntry,
  codecType: CodecType,
): void {
  switch (type) {
    case HevcNalType.HEVC_NAL_VPS: {
      logger.v(CONFIG_LOG_TAG, `VPS lengh ${data.length}`);
      const vps = HevcVpsParser.parse(logger, data);
      sets.vpsList ??= [];
      keepById(sets.vpsList, vps.vps_id, MAX_VPS_ID, vps);
      break;
    }
    case HevcNalType.HEVC_NAL_SPS:
      logger.v(CONFIG_LOG_TAG, `SPS lengh ${data.length}`);
      sets.sps = HevcSpsParser.parse(data, codecType);
      keepById(sets.spsList, sets.sps.sps_id, MAX_SPS_ID, sets.sps);
      break;
    case HevcNalType.HEVC_NAL_PPS:
      logger.v(CONFIG_LOG_TAG, `PPS lengh ${data.length}`);
      sets.pps = HevcPpsParser.parse(data);
      keepById(sets.ppsList, sets.pps.pps_id, MAX_PPS_ID, sets.pps);
      break;
    case HevcNalType.HEVC_NAL_SEI_PREFIX:
    case HevcNalType.HEVC_NAL_SEI_SUFFIX:
      logger.i(CONFIG_LOG_TAG, `sei ${type} in hvcc`);
      sets.seiList ??= [];
      sets.seiList.push({ type, data: data.slice() });
      break;
    default:
      logger.i(CONFIG_LOG_TAG, `found ${type} nalu in hvcc.`);
  }
}

export function generateHVCC(logger: Logger, sets: HevcParamSets): Uint8Array | undefined {
  logger.i(CONFIG_LOG_TAG, "generate hvcc");
  const vpsList = withoutGaps(sets.vpsList);
  const spsList = withoutGaps(sets.spsList);
  const ppsList = withoutGaps(sets.ppsList);
  if (!sets.sps || !sets.pps) return undefined;
  if (vpsList.length === 0 || spsList.length === 0 || ppsList.length === 0) return undefined;
  return concatBytes([
    describe(sets.sps, sets.pps),
    ...toArray(HevcNalType.HEVC_NAL_VPS, vpsList),
    ...toArray(HevcNalType.HEVC_NAL_SPS, spsList),
    ...toArray(HevcNalType.HEVC_NAL_PPS, ppsList),
  ]);
}

/** The part in front of the arrays, their count included. */
function describe(sps: HevcSps, pps: HevcPps): Uint8Array {
  const general = sps.ptl.general_ptl;
  const fixed = new Uint8Array(FIXED_SIZE);
  fixed[0] = 1;
  fixed[1] = (general.profile_space << 6) | (general.tier_flag << 5) | general.profile_idc;
  writeUint32(general.profile_compatibility, fixed, 2);
  fixed.set(general.constraint_indicator, 6);
  fixed[12] = general.level_idc;
  fixed[13] = 0xf0; // min_spatial_segmentation_idc 0
  fixed[15] = 0xfc | parallelismType(pps);
  fixed[16] = 0xfc | sps.chroma_format_idc;
  fixed[17] = 0xf8 | (sps.bit_depth_luma - 8);
  fixed[18] = 0xf8 | (sps.bit_depth_chroma - 8);
  fixed[21] = 0x03; // Lengths of four bytes
  fixed[22] = 3; // Arrays
  return fixed;
}

function parallelismType(pps: HevcPps): number {
  if (pps.entropy_coding_sync_enabled_flag) return pps.tiles_enabled_flag ? 0 : 3;
  return pps.tiles_enabled_flag ? 2 : 1;
}

function toArray(type: HevcNalType, sets: ParameterSet[]): Uint8Array[] {
  const head = Uint8Array.of(type, 0, 0);
  writeUint16(sets.length, head, 1);
  return [head, ...withLengths(sets)];
}

/* Take a set that came between pictures. They answer whether it differs from the one before. */

export function onHEVCVPSNalu(logger: Logger, nal: Uint8Array, sets: HevcParamSets): boolean {
  return replaceVps(sets, HevcVpsParser.parse(logger, nal));
}

export function onHEVCSPSNalu(
  nal: Uint8Array,
  sets: HevcParamSets,
  codecType: CodecType = CodecType.hevc,
): boolean {
  return replaceSps(sets, HevcSpsParser.parse(nal, codecType));
}

export function onHEVCPPSNalu(nal: Uint8Array, sets: HevcParamSets): boolean {
  return replacePps(sets, HevcPpsParser.parse(nal));
}

export function hevDecoderConfigToNalu(sets: HevcParamSets): NalEntry[] {
  return [
    ...(sets.seiList ?? []),
    ...toNalEntries(HevcNalType.HEVC_NAL_VPS, sets.vpsList),
    ...toNalEntries(HevcNalType.HEVC_NAL_SPS, sets.spsList),
    ...toNalEntries(HevcNalType.HEVC_NAL_PPS, sets.ppsList),
  ];
}

export function hevDecoderConfigToSample(sets: HevcParamSets, time: number): VideoSample {
  return toConfigSample(hevDecoderConfigToNalu(sets), time);
}

/** The size of the decoded-picture buffer. */
export function getDPBHEVC({ sps }: HevcParamSets): number {
  if (!sps) return MAX_DPB_SIZE;
  return limitDpbSize(
    Math.max(0, ...sps.temporal_layer.map((layer) => layer.max_dec_pic_buffering)),
  );
}
