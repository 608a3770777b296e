/**
 * Parameter sets that come between the pictures of a stream. They are kept by their ids, since a
 * stream may use several of a kind in turn. The answers say whether the unit is one that the stream
 * did not have before.
 */

import type { Logger } from "#logging";
import { type CodecType, equalBytes } from "#player/base";
import { H264PpsParser } from "../../codecs/h264/pps.ts";
import { H264SpsParser } from "../../codecs/h264/sps.ts";
import { HevcPpsParser } from "../../codecs/hevc/pps.ts";
import { HevcSpsParser } from "../../codecs/hevc/sps.ts";
import { HevcVpsParser } from "../../codecs/hevc/vps.ts";
import { keepById } from "../../codecs/shared/param-sets.ts";
import type { H264ParamSets, HevcParamSets, ParameterSet } from "../../codecs/shared/records.ts";
import { H264NalType, HevcNalType } from "../../codecs/shared/unit-types.ts";

export function takeH264Set(type: H264NalType, unit: Uint8Array, sets: H264ParamSets): boolean {
  if (type === H264NalType.H264_NAL_SPS) {
    const known = find(sets.spsList, unit);
    sets.sps = known ?? H264SpsParser.parse(unit);
    keepById(sets.spsList, sets.sps.sps_id, 31, sets.sps);
    return !known;
  }
  if (type === H264NalType.H264_NAL_PPS) {
    const known = find(sets.ppsList, unit);
    sets.pps = known ?? H264PpsParser.parse(unit);
    keepById(sets.ppsList, sets.pps.pps_id, 255, sets.pps);
    return !known;
  }
  return false;
}

export function takeHevcSet(
  logger: Logger,
  type: HevcNalType,
  unit: Uint8Array,
  sets: HevcParamSets,
  codecType: CodecType,
): boolean {
  if (type === HevcNalType.HEVC_NAL_VPS) {
    sets.vpsList ??= [];
    const known = find(sets.vpsList, unit);
    sets.vps = known ?? HevcVpsParser.parse(logger, unit);
    keepById(sets.vpsList, sets.vps.vps_id, 15, sets.vps);
    return !known;
  }
  if (type === HevcNalType.HEVC_NAL_SPS) {
    const known = find(sets.spsList, unit);
    sets.sps = known ?? HevcSpsParser.parse(unit, codecType);
    keepById(sets.spsList, sets.sps.sps_id, 15, sets.sps);
    return !known;
  }
  if (type === HevcNalType.HEVC_NAL_PPS) {
    const known = find(sets.ppsList, unit);
    sets.pps = known ?? HevcPpsParser.parse(unit);
    keepById(sets.ppsList, sets.pps.pps_id, 63, sets.pps);
    return !known;
  }
  return false;
}

function find<Set extends ParameterSet>(
  list: readonly (Set | undefined)[],
  unit: Uint8Array,
): Set | undefined {
  return list.find((set) => set && equalBytes(set.data, unit));
}
