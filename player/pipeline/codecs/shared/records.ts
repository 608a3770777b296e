/**
 * What the parsers of parameter sets find. The records say how a track is described and decoded;
 * fields of the bitstream keep the names of their standard. A damaged set gives a record that is
 * filled as far as its parser got, so every field has a value from the start.
 */

import { type AspectRatio, unspecifiedColorInfo } from "#player/base";

/** A parameter set keeps its NAL unit as it came: a copy, with header and emulation prevention. */
export interface ParameterSet {
  data: Uint8Array;
}

/**
 * The parameter sets of one video track. H.264 and HEVC-like sets lie at their own id, so lists may
 * have gaps; VVC-like sets lie in order of appearance. `sps`, `pps` and `vps` came last.
 */
export interface ParamSets<Sps extends ParameterSet, Pps extends ParameterSet, Vps = never> {
  spsList: (Sps | undefined)[];
  ppsList: (Pps | undefined)[];
  /** H.264 has none. */
  vpsList?: (Vps | undefined)[];
  sps?: Sps;
  pps?: Pps;
  vps?: Vps;
  /** SEI units found in an hvcC record. */
  seiList?: NalEntry[];
  /** Every unit of a qrLC record. */
  nalus?: NalEntry[];
}

export type H264ParamSets = ParamSets<H264Sps, H264Pps>;
export type HevcParamSets = ParamSets<HevcSps, HevcPps, HevcVps>;
export type VvcParamSets = ParamSets<VvcSps, VvcPps, VvcVps>;

/** A track's codec may change in mid-stream, so the sets of each NAL syntax are kept apart. */
export interface TrackParamSets {
  h264: H264ParamSets;
  /** Of all HEVC-like codecs. */
  hevc: HevcParamSets;
  /** Of all VVC-like codecs. */
  vvc: VvcParamSets;
}

export interface NalEntry {
  /** Number of `H264NalType`, `HevcNalType` or `VvcNalType`. */
  type: number;
  data: Uint8Array;
}

export class H264Sps implements ParameterSet {
  sps_id = 0;
  profile_string = "Unknown";
  level_string = "0.0";
  bit_depth_luma = 8;
  bit_depth_chroma = 8;
  chroma_format_idc = 1;
  chroma_format_string = "4:2:0";
  frame_rate = { fixed: true, fps: 0, fps_den: 0, fps_num: 0 };
  sar: AspectRatio = { width: 1, height: 1 };
  /** The cropped picture, in luma samples. */
  codec_size = { width: 0, height: 0 };
  color_info = unspecifiedColorInfo();
  /** Such as "avc1.640028". */
  codec = "";
  pic_order_cnt_type = 0;
  log2_max_frame_num = 0;
  log2_max_poc_lsb = 0;
  frame_mbs_only_flag = 0;
  delta_pic_order_always_zero_flag = 0;
  offset_for_non_ref_pic = 0;
  offset_for_top_to_bottom_field = 0;
  num_ref_frames_in_pic_order_cnt_cycle = 0;
  offset_for_ref_frame: number[] = [];
  ref_frame_count = 0;

  constructor(readonly data: Uint8Array) {}
}

export class H264Pps implements ParameterSet {
  pps_id = 0;
  sps_id = 0;
  cabac = 0;
  pic_order_present = 0;
  slice_group_count = 1;
  mb_slice_group_map_type = 0;
  /** Default active reference counts of lists 0 and 1. */
  ref_count: [number, number] = [1, 1];
  weighted_pred = 0;
  weighted_bipred_idc = 0;
  chroma_qp_index_offset: number[] = [0];
  deblocking_filter_parameters_present = 0;
  constrained_intra_pred = 0;
  redundant_pic_cnt_present = 0;

  constructor(readonly data: Uint8Array) {}
}

/** The general part of a profile-tier-level, or that of one sub-layer. */
export class HevcPtlCommon {
  profile_space = 0;
  tier_flag = 0;
  profile_idc = 0;
  profile_compatibility_flag: number[] = [];
  /** The 32 flags as one unsigned number, flag j at bit 31 - j. */
  profile_compatibility = 0;
  /** The six bytes behind the flags. */
  constraint_indicator: number[] = [];
  level_idc = 0;
  profile_string = "";
  level_string = "";
}

export class HevcPtl {
  general_ptl = new HevcPtlCommon();
  sub_layer_ptl: HevcPtlCommon[] = [];
  sub_layer_profile_present_flag: number[] = [];
  sub_layer_level_present_flag: number[] = [];
}

export interface HevcVps extends ParameterSet {
  vps_id: number;
  /** 0 without timing information. */
  fps: number;
  ptl: HevcPtl;
}

export class HevcSps implements ParameterSet {
  vps_id = 0;
  sps_id = 0;
  /** 0 with separate colour planes. */
  chroma_format_idc = 0;
  separate_colour_plane_flag = 0;
  chroma_format_string = "";
  /** The picture inside the conformance window, in luma samples. */
  width = 0;
  height = 0;
  conformance_window_flag = 0;
  conf_win_left_offset = 0;
  conf_win_right_offset = 0;
  conf_win_top_offset = 0;
  conf_win_bottom_offset = 0;
  bit_depth_luma = 8;
  bit_depth_chroma = 8;
  log2_max_poc_lsb = 0;
  temporal_layer: { max_dec_pic_buffering: number }[] = [];
  log2_min_cb_size = 0;
  log2_diff_max_min_coding_block_size = 0;
  log2_min_tb_size = 0;
  log2_max_trafo_size = 0;
  log2_ctb_size = 0;
  /** The coded picture in coding-tree blocks. */
  ctb_width = 0;
  ctb_height = 0;
  min_spatial_segmentation_idc = 0;
  sar: AspectRatio = { width: 1, height: 1 };
  color_info = unspecifiedColorInfo();
  /** 0 without timing information. */
  fps = 0;
  ptl = new HevcPtl();
  profile_string = "";
  level_string = "";
  /** Such as "hev1.1.6.L93.90". */
  codec = "";

  constructor(readonly data: Uint8Array) {}
}

export class HevcPps implements ParameterSet {
  pps_id = 0;
  sps_id = 0;
  dependent_slice_segments_enabled_flag = 0;
  output_flag_present_flag = 0;
  num_extra_slice_header_bits = 0;
  sign_data_hiding_enabled_flag = 0;
  cabac_init_present_flag = 0;
  num_ref_idx_l0_default_active = 1;
  num_ref_idx_l1_default_active = 1;
  constrained_intra_pred_flag = 0;
  transform_skip_enabled_flag = 0;
  tiles_enabled_flag = 0;
  entropy_coding_sync_enabled_flag = 0;

  constructor(readonly data: Uint8Array) {}
}

export interface VvcVps extends ParameterSet {
  vps_id: number;
}

export class VvcSps implements ParameterSet {
  width = 0;
  height = 0;
  codec = "";
  profile_idc = 0;
  profile_string = "";
  level_idc = 0;
  level_string = "";
  chroma_format_string = "";
  bitdepth = 8;
  color_info = unspecifiedColorInfo();
  /** 0 without timing information. */
  fps = 0;
  max_sublayers_minus1 = 0;
  sps_long_term_ref_pics_flag = 0;
  sps_inter_layer_prediction_enabled_flag = 0;
  /** One count for each of the two lists. */
  sps_num_ref_pic_lists: number[] = [];
  sps_weighted_pred_flag = 0;
  sps_weighted_bipred_flag = 0;
  sps_log2_max_pic_order_cnt_lsb_minus4 = 0;
  general_nal_hrd_params_present_flag = 0;
  general_vcl_hrd_params_present_flag = 0;
  general_du_hrd_params_present_flag = 0;
  hrd_cpb_cnt_minus1 = 0;

  constructor(readonly data: Uint8Array) {}
}

export interface VvcPps extends ParameterSet {
  pps_id: number;
  sps_id: number;
  width: number;
  height: number;
  /** The offsets are there only with a conformance window. */
  pps_conf_win_left_offset?: number;
  pps_conf_win_right_offset?: number;
  pps_conf_win_top_offset?: number;
  pps_conf_win_bottom_offset?: number;
}

export class Av1SequenceHeader {
  seq_profile = 0;
  profile_string = "Unknown";
  reduced_still_picture_header = 0;
  seq_level_idx_0 = 0;
  seq_tier_0 = 0;
  level_string = "";
  /** The largest frame. */
  width = 0;
  height = 0;
  high_bitdepth = 0;
  twelve_bit = 0;
  monochrome = 0;
  chroma_subsampling_x = 1;
  chroma_subsampling_y = 1;
  chroma_sample_position = 0;
  bit_depth_luma = 8;
  chroma_format_string = "";
  color_info = unspecifiedColorInfo();
  /** Such as "av01.0.08M.08". */
  codec = "";

  constructor(readonly data: Uint8Array) {}
}

export interface Av1FrameInfo {
  keyframe: boolean;
}

/** What the walk over a track's OBUs remembers from sample to sample. */
export interface Av1ObuContext {
  /** The sequence header parsed last. */
  sh?: Av1SequenceHeader;
  /** What the last frame header said. */
  frame?: Av1FrameInfo;
}

export interface Av1Obu {
  obu_forbidden_bit: number;
  /** An `Av1ObuType`, or a reserved number. */
  obu_type: number;
  obu_extension_flag: number;
  obu_has_size_field: number;
  temporal_id?: number;
  spatial_id?: number;
  /** The whole unit: header, size field and payload. */
  data: Uint8Array;
  /** Of sequence headers, and of frame headers and frames. */
  content?: Av1SequenceHeader | Av1FrameInfo;
}
