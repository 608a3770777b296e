import type { Logger } from "#logging";
import { CodecType, failureMessage, isHevcLike, isVvcLike } from "#player/base";
import { PrivNal } from "../../codecs/private-nal.ts";
import { SeiParser } from "../../codecs/sei.ts";
import type {
  H264ParamSets,
  HevcParamSets,
  TrackParamSets,
  VvcParamSets,
} from "../../codecs/shared/records.ts";
import { H264NalType, HevcNalType, VvcNalType } from "../../codecs/shared/unit-types.ts";
import { VideoConfig } from "../../codecs/video-config.ts";
import type { PrivNalInfo, SeiMessage } from "../../records/samples.ts";
import type { RemuxConfig } from "../../records/settings.ts";

/** One unit of a sample, and what the inspection found out about it. */
export interface NalInfo {
  /** Without its length prefix. */
  data: Uint8Array;
  /** Belongs to a random-access picture. */
  keyframe: boolean;
  /** Is a parameter set that differs from the one before. */
  psUpdated: boolean;
  naluType: number;
  /** VVC. */
  temporalId: number;
}

export function newNalInfo(data: Uint8Array): NalInfo {
  return { data, keyframe: false, psUpdated: false, naluType: 0, temporalId: 0 };
}

/** Bytes of a start code in front of a unit; 0 without one. */
function startCodeLength(unit: Uint8Array): number {
  if (unit.length <= 4 || unit[0] !== 0 || unit[1] !== 0) return 0;
  if (unit[2] === 0 && unit[3] === 1) return 4;
  return unit[2] === 1 ? 3 : 0;
}

/**
 * Reads what the NAL units of samples say besides the picture: key pictures, changed parameter
 * sets, and side data, which is added to the lists given.
 */
export class NalInspector {
  constructor(
    private readonly logger: Logger,
    private readonly config: RemuxConfig,
    private readonly tag: string,
  ) {}

  /** Inspects by the codec's family. */
  inspect(
    info: NalInfo,
    codecType: CodecType,
    seiList: SeiMessage[],
    privNalList: PrivNalInfo[],
    paramSets: TrackParamSets,
  ): void {
    if (isVvcLike(codecType)) this.inspectVvcNal(info, paramSets.vvc);
    else if (isHevcLike(codecType)) {
      this.inspectHevcNal(info, seiList, privNalList, paramSets.hevc, codecType);
    } else this.inspectH264Nal(info, seiList, privNalList, paramSets.h264);
  }

  inspectH264Nal(
    info: NalInfo,
    seiList: SeiMessage[],
    privNalList: PrivNalInfo[],
    paramSets: H264ParamSets,
  ): void {
    if (info.data.length < 2) return;
    let type = info.data[0] & 0x1f;
    if (type === H264NalType.H264_NAL_UNSPECIFIED && this.cutStartCode(info)) {
      type = info.data[0] & 0x1f;
    }
    info.naluType = type;
    if (type === H264NalType.H264_NAL_IDR_SLICE) info.keyframe = true;
    else if (type === H264NalType.H264_NAL_SPS) {
      info.psUpdated = VideoConfig.onH264SPSNalu(info.data, paramSets);
    } else if (type === H264NalType.H264_NAL_PPS) {
      info.psUpdated = VideoConfig.onH264PPSNalu(info.data, paramSets);
    } else this.readH264SideData(info.data, type, seiList, privNalList);
  }

  inspectHevcNal(
    info: NalInfo,
    seiList: SeiMessage[],
    privNalList: PrivNalInfo[],
    paramSets: HevcParamSets,
    codecType: CodecType = CodecType.hevc,
  ): void {
    if (info.data.length < 2) return;
    let type = (info.data[0] & 0x7e) >> 1;
    if (type === HevcNalType.HEVC_NAL_TRAIL_N && this.cutStartCode(info)) {
      type = (info.data[0] & 0x7e) >> 1;
    }
    info.naluType = type;
    switch (type) {
      case HevcNalType.HEVC_NAL_IDR_W_RADL:
      case HevcNalType.HEVC_NAL_IDR_N_LP:
      case HevcNalType.HEVC_NAL_CRA_NUT:
        info.keyframe = true;
        break;
      case HevcNalType.HEVC_NAL_VPS:
        info.psUpdated = VideoConfig.onHEVCVPSNalu(this.logger, info.data, paramSets);
        break;
      case HevcNalType.HEVC_NAL_SPS:
        info.psUpdated = VideoConfig.onHEVCSPSNalu(info.data, paramSets, codecType);
        break;
      case HevcNalType.HEVC_NAL_PPS:
        info.psUpdated = VideoConfig.onHEVCPPSNalu(info.data, paramSets);
        break;
      default:
        this.readHevcSideData(info.data, type, seiList, privNalList);
    }
  }

  inspectVvcNal(info: NalInfo, paramSets: VvcParamSets): void {
    const { data } = info;
    if (data.length < 2) return;
    info.naluType = (data[1] & 0xf8) >> 3;
    info.temporalId = (data[1] & 7) - 1;
    switch (info.naluType) {
      case VvcNalType.VVC_NAL_UNIT_CODED_SLICE_IDR_W_RADL:
      case VvcNalType.VVC_NAL_UNIT_CODED_SLICE_IDR_N_LP:
        info.keyframe = true;
        break;
      case VvcNalType.VVC_NAL_UNIT_VPS:
        info.psUpdated = VideoConfig.onVVCVPSNalu(data, paramSets);
        break;
      case VvcNalType.VVC_NAL_UNIT_SPS:
        info.psUpdated = VideoConfig.onVVCSPSNalu(data, paramSets);
        break;
      case VvcNalType.VVC_NAL_UNIT_PPS:
        info.psUpdated = VideoConfig.onVVCPPSNalu(data, paramSets);
        break;
    }
  }

  /** Adds the unit's SEI messages or private record, if it is a unit of that kind. */
  readH264SideData(
    unit: Uint8Array,
    type: number,
    seiList: SeiMessage[],
    privNalList: PrivNalInfo[],
  ): void {
    if (type === H264NalType.H264_NAL_SEI) seiList.push(...SeiParser.parse(unit.subarray(1)));
    if (type === H264NalType.PRIV_NAL_MAGIC_H264) this.readPrivNal(unit, true, privNalList);
  }

  readHevcSideData(
    unit: Uint8Array,
    type: number,
    seiList: SeiMessage[],
    privNalList: PrivNalInfo[],
  ): void {
    const isSei =
      type === HevcNalType.HEVC_NAL_SEI_PREFIX || type === HevcNalType.HEVC_NAL_SEI_SUFFIX;
    if (isSei) seiList.push(...SeiParser.parse(unit.subarray(2)));
    if (type === HevcNalType.PRIV_NAL_MAGIC_HEVC) this.readPrivNal(unit, false, privNalList);
  }

  private readPrivNal(unit: Uint8Array, isH264: boolean, privNalList: PrivNalInfo[]): void {
    try {
      privNalList.push(PrivNal.parse(unit, isH264));
    } catch (failure) {
      this.logger.w(this.tag, `PrivNal parse error ${failureMessage(failure)}`);
    }
  }

  /** Some muxers leave the start code in front of a unit. It reads as a type of 0. */
  private cutStartCode(info: NalInfo): boolean {
    if (!this.config.detectNaluStartCode) return false;
    const length = startCodeLength(info.data);
    info.data = info.data.subarray(length);
    return length > 0;
  }
}
