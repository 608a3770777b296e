import type { Logger } from "#logging";
import { createBitReader, removeEmulationPrevention } from "#player/base";
import { MAX_DPB_SIZE } from "../../codecs/shared/config-parts.ts";
import type { HevcParamSets } from "../../codecs/shared/records.ts";
import { HevcNalType } from "../../codecs/shared/unit-types.ts";
import { HevcSliceType } from "./picture-types.ts";
import { findPocMsb, type Slice, TAG, unlessDamaged } from "./slice.ts";

/** More than the fields up to the picture order count take. */
const MAX_HEADER_SIZE = 64;

/** Pictures that others may leave out of their counting, by H.265, 8.3.1. */
const passedOver: ReadonlySet<HevcNalType> = new Set([
  HevcNalType.HEVC_NAL_TRAIL_N,
  HevcNalType.HEVC_NAL_TSA_N,
  HevcNalType.HEVC_NAL_STSA_N,
  HevcNalType.HEVC_NAL_RADL_N,
  HevcNalType.HEVC_NAL_RADL_R,
  HevcNalType.HEVC_NAL_RASL_N,
  HevcNalType.HEVC_NAL_RASL_R,
]);

/** Reads the slice segment headers of one stream, in its order, as far as the order of pictures. */
export class HevcSliceReader {
  /** Picture order count of the last picture that others count from. */
  private pocTid0 = 0;
  /** Of the picture that started the group. */
  private firstPoc = 0;
  private last: Slice | undefined;

  constructor(
    private readonly logger: Logger,
    private readonly sets: HevcParamSets,
  ) {}

  /** Fails when the slice names parameter sets that never came. */
  read(unit: Uint8Array, type: HevcNalType): Slice | undefined {
    return unlessDamaged(this.logger, () => this.readSlice(unit, type));
  }

  /** Rec. ITU-T H.265, 7.3.6.1. */
  private readSlice(unit: Uint8Array, type: HevcNalType): Slice | undefined {
    const start = removeEmulationPrevention(unit.subarray(0, MAX_HEADER_SIZE));
    const reader = createBitReader(start);
    reader.skipBits(16); // NAL unit header
    const isFirstSegment = reader.readFlag();
    // Of random-access pictures: no_output_of_prior_pics_flag
    if (type >= HevcNalType.HEVC_NAL_BLA_W_LP) reader.skipBits(1);
    const pps = this.sets.ppsList[reader.readUe()];
    if (!pps) throw new Error("raw hevc slice header error. pps undefined");
    const sps = this.sets.spsList[pps.sps_id];
    if (!sps) throw new Error("raw hevc slice header error. sps undefined");
    this.sets.pps = pps;
    this.sets.sps = sps;
    this.sets.vps = this.sets.vpsList?.[sps.vps_id];

    if (!isFirstSegment) {
      const isDependent = pps.dependent_slice_segments_enabled_flag === 1 && reader.readFlag();
      const blockCount = sps.ctb_width * sps.ctb_height;
      const address = reader.readBits(Math.ceil(Math.log2(blockCount)));
      if (address >= blockCount) {
        this.logger.i(TAG, `Invalid slice segment address: ${address}.`);
        return undefined;
      }
      if (isDependent) return this.last && { ...this.last, startsPicture: false };
    }
    reader.skipBits(pps.num_extra_slice_header_bits);
    const sliceType = reader.readUe();
    if (!(sliceType in HevcSliceType)) {
      this.logger.i(TAG, "Unknown slice type: %d.\n", sliceType);
      return undefined;
    }
    if (pps.output_flag_present_flag) reader.skipBits(1);
    if (sps.separate_colour_plane_flag) reader.skipBits(2);

    const isIdr =
      type === HevcNalType.HEVC_NAL_IDR_W_RADL || type === HevcNalType.HEVC_NAL_IDR_N_LP;
    const isBrokenLink =
      type >= HevcNalType.HEVC_NAL_BLA_W_LP && type <= HevcNalType.HEVC_NAL_BLA_N_LP;
    // A stream may be cut at any picture of random access.
    const startsGroup = isIdr || isBrokenLink || !this.last;
    let poc = isIdr ? 0 : reader.readBits(sps.log2_max_poc_lsb);
    if (!startsGroup) poc += this.findMsb(poc, 2 ** sps.log2_max_poc_lsb);
    const temporalId = (unit[1] & 7) - 1;
    if (temporalId === 0 && !passedOver.has(type)) this.pocTid0 = poc;
    if (startsGroup) this.firstPoc = poc;

    const layers = sps.temporal_layer.map((layer) => layer.max_dec_pic_buffering);
    const startsPicture = isFirstSegment || this.last?.poc !== poc;
    this.last = {
      startsPicture,
      startsGroup,
      // Where a stream is cut, its first picture must do as a key picture.
      key: startsGroup && type >= HevcNalType.HEVC_NAL_BLA_W_LP,
      poc,
      orderCount: poc - this.firstPoc,
      maxReordering: Math.min(Math.max(0, ...layers), MAX_DPB_SIZE),
    };
    return this.last;
  }

  private findMsb(lsb: number, range: number): number {
    const previousLsb = ((this.pocTid0 % range) + range) % range;
    return findPocMsb(lsb, range, { msb: this.pocTid0 - previousLsb, lsb: previousLsb });
  }
}
