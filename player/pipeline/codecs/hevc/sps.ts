import {
  type BitReader,
  CodecType,
  createBitReader,
  removeEmulationPrevention,
} from "#player/base";
import { chromaUnit } from "../shared/chroma-format.ts";
import { readUntilDamage } from "../shared/read-until-damage.ts";
import { type HevcPtlCommon, HevcSps } from "../shared/records.ts";
import { skipUes } from "../shared/skip-ues.ts";
import { readTickRate } from "../shared/tick-rate.ts";
import { readVuiPictureInfo } from "../shared/vui.ts";
import { HevcPtlParser } from "./ptl.ts";
import { skipShortTermSets } from "./reference-sets.ts";

const MAX_SPS_ID = 15;
const MAX_LONG_TERM_PICTURES = 31;

const profileSpaces = ["", "A", "B", "C"];

/** The maker's codecs that write more into the set than H.265 does. */
const withOneMoreField: ReadonlySet<CodecType> = new Set([
  CodecType.qrx4,
  CodecType.qrx5,
  CodecType.qrx6,
]);

/** Rec. ITU-T H.265, 7.3.2.2.1, which also serves the codecs made from it. */
export const HevcSpsParser = {
  /** Takes the whole NAL unit. */
  parse(nal: Uint8Array, codecType: CodecType = CodecType.hevc): HevcSps {
    const sps = new HevcSps(nal.slice());
    readUntilDamage(() => {
      const reader = createBitReader(removeEmulationPrevention(nal));
      if (readSps(reader, sps, codecType)) describe(sps, codecType);
    });
    return sps;
  },

  /** The flags stand in the order of the bitstream, other than in RFC 6381 texts. */
  getCodec(general: HevcPtlCommon, codecType: CodecType): string {
    const constraints = general.constraint_indicator.map((byte) => byte.toString(16));
    while (constraints.at(-1) === "0") constraints.pop();
    return [
      codecType === CodecType.hevc ? "hev1" : codecType,
      `${profileSpaces[general.profile_space]}${general.profile_idc}`,
      general.profile_compatibility.toString(16).replace(/0+$/, "") || "0",
      `${general.tier_flag ? "H" : "L"}${general.level_idc}`,
      ...constraints,
    ].join(".");
  },
};

/** Answers whether the set stays within the standard's limits; reading ends where it does not. */
function readSps(reader: BitReader, sps: HevcSps, codecType: CodecType): boolean {
  reader.skipBits(16); // NAL unit header
  sps.vps_id = reader.readBits(4);
  const subLayerCount = reader.readBits(3) + 1;
  reader.skipBits(1); // sps_temporal_id_nesting_flag
  if (!HevcPtlParser.parsePTL(reader, sps.ptl, subLayerCount)) return false;
  sps.sps_id = reader.readUe();
  if (sps.sps_id > MAX_SPS_ID) return false;

  const coded = readPictureFormat(reader, sps);
  const hasOrderingOfEach = reader.readFlag();
  for (let i = hasOrderingOfEach ? 0 : subLayerCount - 1; i < subLayerCount; i++) {
    sps.temporal_layer.push({ max_dec_pic_buffering: reader.readUe() + 1 });
    reader.readUe(); // sps_max_num_reorder_pics
    reader.readUe(); // sps_max_latency_increase_plus1
  }
  readBlockSizes(reader, sps, codecType);
  sps.ctb_width = Math.ceil(coded.width / 2 ** sps.log2_ctb_size);
  sps.ctb_height = Math.ceil(coded.height / 2 ** sps.log2_ctb_size);

  if (reader.readFlag() && reader.readFlag()) skipScalingLists(reader);
  reader.skipBits(2); // amp_enabled_flag, sample_adaptive_offset_enabled_flag
  if (reader.readFlag()) {
    reader.skipBits(8); // Bit depths of PCM samples
    reader.readUe(); // log2_min_pcm_luma_coding_block_size_minus3
    reader.readUe(); // log2_diff_max_min_pcm_luma_coding_block_size
    reader.skipBits(1); // pcm_loop_filter_disabled_flag
  }
  if (!skipShortTermSets(reader)) return false;
  if (reader.readFlag()) {
    const count = reader.readUe();
    if (count > MAX_LONG_TERM_PICTURES) return false;
    reader.skipBits(count * (Math.min(sps.log2_max_poc_lsb, 16) + 1));
  }
  reader.skipBits(2); // sps_temporal_mvp_enabled_flag, strong_intra_smoothing_enabled_flag
  if (reader.readFlag()) readVui(reader, sps);
  return true;
}

/** Answers the size of the coded picture, which the conformance window may make smaller. */
function readPictureFormat(reader: BitReader, sps: HevcSps) {
  sps.chroma_format_idc = reader.readUe();
  if (sps.chroma_format_idc === 3) {
    sps.separate_colour_plane_flag = reader.readBits(1);
    if (sps.separate_colour_plane_flag) sps.chroma_format_idc = 0;
  }
  const coded = { width: reader.readUe(), height: reader.readUe() };
  sps.conformance_window_flag = reader.readBits(1);
  if (sps.conformance_window_flag) {
    sps.conf_win_left_offset = reader.readUe();
    sps.conf_win_right_offset = reader.readUe();
    sps.conf_win_top_offset = reader.readUe();
    sps.conf_win_bottom_offset = reader.readUe();
  }
  const unit = chromaUnit(sps.chroma_format_idc);
  sps.width = coded.width - (sps.conf_win_left_offset + sps.conf_win_right_offset) * unit.x;
  sps.height = coded.height - (sps.conf_win_top_offset + sps.conf_win_bottom_offset) * unit.y;
  sps.bit_depth_luma = reader.readUe() + 8;
  sps.bit_depth_chroma = reader.readUe() + 8;
  sps.log2_max_poc_lsb = reader.readUe() + 4;
  return coded;
}

function readBlockSizes(reader: BitReader, sps: HevcSps, codecType: CodecType): void {
  sps.log2_min_cb_size = reader.readUe() + 3;
  sps.log2_diff_max_min_coding_block_size = reader.readUe();
  sps.log2_ctb_size = sps.log2_min_cb_size + sps.log2_diff_max_min_coding_block_size;
  if (withOneMoreField.has(codecType)) reader.readUe();
  if (codecType !== CodecType.hevc && reader.readUe() !== 0) {
    reader.readUe();
    reader.readUe();
  }
  sps.log2_min_tb_size = reader.readUe() + 2;
  sps.log2_max_trafo_size = sps.log2_min_tb_size + reader.readUe();
  reader.readUe(); // max_transform_hierarchy_depth_inter
  reader.readUe(); // max_transform_hierarchy_depth_intra
}

/** scaling_list_data(), 7.3.4. */
function skipScalingLists(reader: BitReader): void {
  for (let size = 0; size < 4; size++) {
    const coefficients = Math.min(64, 1 << (4 + 2 * size));
    for (let matrix = 0; matrix < (size === 3 ? 2 : 6); matrix++) {
      if (!reader.readFlag()) {
        reader.readUe(); // scaling_list_pred_matrix_id_delta
        continue;
      }
      if (size > 1) reader.readSe(); // scaling_list_dc_coef_minus8
      for (let i = 0; i < coefficients; i++) reader.readSe();
    }
  }
}

/** vui_parameters(), E.2.1, up to the timing information. */
function readVui(reader: BitReader, sps: HevcSps): void {
  readVuiPictureInfo(reader, sps);
  reader.skipBits(3); // neutral_chroma_indication_flag, field_seq_flag, frame_field_info_present_flag
  if (reader.readFlag()) skipUes(reader, 4); // Default display window
  if (reader.readFlag()) sps.fps = readTickRate(reader);
}

function describe(sps: HevcSps, codecType: CodecType): void {
  const general = sps.ptl.general_ptl;
  sps.chroma_format_string = sps.chroma_format_idc === 3 ? "4:4:4" : "4:2:0";
  sps.profile_string = general.profile_string;
  sps.level_string = general.level_string;
  sps.codec = HevcSpsParser.getCodec(general, codecType);
}
