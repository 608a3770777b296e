/**
 * What the parsers of parameter sets find. The records say how a track is described and decoded;
 * fields of the bitstream keep the names of their standard. A damaged set gives a record that is
 * filled as far as its parser got, so every field has a value from the start.
 */

import type { AspectRatio, ColorInfo } from "#player/base";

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

export interface H264Sps extends ParameterSet {
  sps_id: number;
  profile_string: string;
  level_string: string;
  bit_depth_luma: number;
  bit_depth_chroma: number;
  chroma_format_idc: number;
  chroma_format_string: string;
  frame_rate: { fixed: boolean; fps: number; fps_den: number; fps_num: number };
  sar: AspectRatio;
  /** The cropped picture, in luma samples. */
  codec_size: { width: number; height: number };
  color_info: ColorInfo;
  /** Such as "avc1.640028". */
  codec: string;
  pic_order_cnt_type: number;
  log2_max_frame_num: number;
  log2_max_poc_lsb: number;
  frame_mbs_only_flag: number;
  delta_pic_order_always_zero_flag: number;
  offset_for_non_ref_pic: number;
  offset_for_top_to_bottom_field: number;
  num_ref_frames_in_pic_order_cnt_cycle: number;
  offset_for_ref_frame: number[];
  ref_frame_count: number;
}

export interface H264Pps extends ParameterSet {
  pps_id: number;
  sps_id: number;
  cabac: number;
  pic_order_present: number;
  slice_group_count: number;
  mb_slice_group_map_type: number;
  /** Default active reference counts of lists 0 and 1. */
  ref_count: [number, number];
  weighted_pred: number;
  weighted_bipred_idc: number;
  chroma_qp_index_offset: number[];
  deblocking_filter_parameters_present: number;
  constrained_intra_pred: number;
  redundant_pic_cnt_present: number;
}

/** The general part of a profile-tier-level, or that of one sub-layer. */
export interface HevcPtlCommon {
  profile_space: number;
  tier_flag: number;
  profile_idc: number;
  profile_compatibility_flag: number[];
  /** The 32 flags as one unsigned number, flag j at bit 31 - j. */
  profile_compatibility: number;
  /** The six bytes behind the flags. */
  constraint_indicator: number[];
  level_idc: number;
  profile_string: string;
  level_string: string;
}

export interface HevcPtl {
  general_ptl: HevcPtlCommon;
  sub_layer_ptl: HevcPtlCommon[];
  sub_layer_profile_present_flag: number[];
  sub_layer_level_present_flag: number[];
}

export interface HevcVps extends ParameterSet {
  vps_id: number;
  /** 0 without timing information. */
  fps: number;
  ptl: HevcPtl;
}

export interface HevcSps extends ParameterSet {
  vps_id: number;
  sps_id: number;
  /** 0 with separate colour planes. */
  chroma_format_idc: number;
  separate_colour_plane_flag: number;
  chroma_format_string: string;
  /** The picture inside the conformance window, in luma samples. */
  width: number;
  height: number;
  conformance_window_flag: number;
  conf_win_left_offset: number;
  conf_win_right_offset: number;
  conf_win_top_offset: number;
  conf_win_bottom_offset: number;
  bit_depth_luma: number;
  bit_depth_chroma: number;
  log2_max_poc_lsb: number;
  temporal_layer: { max_dec_pic_buffering: number }[];
  log2_min_cb_size: number;
  log2_diff_max_min_coding_block_size: number;
  log2_min_tb_size: number;
  log2_max_trafo_size: number;
  log2_ctb_size: number;
  /** The coded picture in coding-tree blocks. */
  ctb_width: number;
  ctb_height: number;
  min_spatial_segmentation_idc: number;
  sar: AspectRatio;
  color_info: ColorInfo;
  /** 0 without timing information. */
  fps: number;
  ptl: HevcPtl;
  profile_string: string;
  level_string: string;
  /** Such as "hev1.1.6.L93.90". */
  codec: string;
}

export interface HevcPps extends ParameterSet {
  pps_id: number;
  sps_id: number;
  dependent_slice_segments_enabled_flag: number;
  output_flag_present_flag: number;
  num_extra_slice_header_bits: number;
  sign_data_hiding_enabled_flag: number;
  cabac_init_present_flag: number;
  num_ref_idx_l0_default_active: number;
  num_ref_idx_l1_default_active: number;
  constrained_intra_pred_flag: number;
  transform_skip_enabled_flag: number;
  tiles_enabled_flag: number;
  entropy_coding_sync_enabled_flag: number;
}

export interface VvcVps extends ParameterSet {
  vps_id: number;
}

export interface VvcSps extends ParameterSet {
  width: number;
  height: number;
  codec: string;
  profile_idc: number;
  profile_string: string;
  level_idc: number;
  level_string: string;
  chroma_format_string: string;
  bitdepth: number;
  color_info: ColorInfo;
  /** 0 without timing information. */
  fps: number;
  max_sublayers_minus1: number;
  sps_long_term_ref_pics_flag: number;
  sps_inter_layer_prediction_enabled_flag: number;
  /** One count for each of the two lists. */
  sps_num_ref_pic_lists: number[];
  sps_weighted_pred_flag: number;
  sps_weighted_bipred_flag: number;
  sps_log2_max_pic_order_cnt_lsb_minus4: number;
  general_nal_hrd_params_present_flag: number;
  general_vcl_hrd_params_present_flag: number;
  general_du_hrd_params_present_flag: number;
  hrd_cpb_cnt_minus1: number;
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

export interface Av1SequenceHeader {
  seq_profile: number;
  profile_string: string;
  reduced_still_picture_header: number;
  seq_level_idx_0: number;
  seq_tier_0: number;
  level_string: string;
  /** The largest frame. */
  width: number;
  height: number;
  high_bitdepth: number;
  twelve_bit: number;
  monochrome: number;
  chroma_subsampling_x: number;
  chroma_subsampling_y: number;
  chroma_sample_position: number;
  bit_depth_luma: number;
  chroma_format_string: string;
  color_info: ColorInfo;
  /** Such as "av01.0.08M.08". */
  codec: string;
  /** The payload, without OBU header and size. */
  data: Uint8Array;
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
