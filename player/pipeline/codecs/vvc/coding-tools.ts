/**
 * The coding tools in a VVC sequence parameter set (Rec. ITU-T H.266, 7.3.2.4): nothing of them is
 * kept, but timing and colour stand behind them.
 */

import type { BitReader } from "#player/base";
import { skipUes } from "../shared/skip-ues.ts";

export interface BlockFormat {
  chromaFormatIdc: number;
  /** Luma samples along the side of a coding-tree block. */
  ctbSize: number;
}

interface TransformTools {
  hasTransformSkip: boolean;
  has64Transform: boolean;
  hasLfnst: boolean;
}

/** From sps_log2_min_luma_coding_block_size_minus2 on. */
export function skipPartitioning(reader: BitReader, { chromaFormatIdc }: BlockFormat): void {
  reader.readUe(); // sps_log2_min_luma_coding_block_size_minus2
  reader.skipBits(1); // sps_partition_constraints_override_enabled_flag
  skipSplitLimits(reader); // Luma of intra slices
  const hasDualTree = chromaFormatIdc !== 0 && reader.readFlag();
  if (hasDualTree) skipSplitLimits(reader); // Chroma of intra slices
  skipSplitLimits(reader); // Inter slices
}

function skipSplitLimits(reader: BitReader): void {
  reader.readUe(); // log2_diff_min_qt_min_cb
  const depth = reader.readUe(); // max_mtt_hierarchy_depth
  if (depth !== 0) skipUes(reader, 2); // log2_diff_max_bt_min_qt, log2_diff_max_tt_min_qt
}

/** From sps_max_luma_transform_size_64_flag to sps_lmcs_enabled_flag. */
export function readTransformTools(
  reader: BitReader,
  { chromaFormatIdc, ctbSize }: BlockFormat,
): TransformTools {
  const has64Transform = ctbSize > 32 && reader.readFlag();
  const hasTransformSkip = reader.readFlag();
  if (hasTransformSkip) {
    reader.readUe(); // sps_log2_transform_skip_max_size_minus2
    reader.skipBits(1); // sps_bdpcm_enabled_flag
  }
  if (reader.readFlag()) reader.skipBits(2); // Explicit multiple transforms, intra and inter
  const hasLfnst = reader.readFlag();
  if (chromaFormatIdc !== 0) skipChromaQpTables(reader);
  reader.skipBits(1); // sps_sao_enabled_flag
  const hasAlf = reader.readFlag();
  if (hasAlf && chromaFormatIdc !== 0) reader.skipBits(1); // sps_ccalf_enabled_flag
  reader.skipBits(1); // sps_lmcs_enabled_flag
  return { hasTransformSkip, has64Transform, hasLfnst };
}

function skipChromaQpTables(reader: BitReader): void {
  const hasJointCbCr = reader.readFlag();
  const isSameForChroma = reader.readFlag();
  const ownTables = hasJointCbCr ? 3 : 2;
  const tables = isSameForChroma ? 1 : ownTables;
  for (let table = 0; table < tables; table++) {
    reader.readSe(); // sps_qp_table_start_minus26
    const points = reader.readUe() + 1;
    skipUes(reader, 2 * points);
  }
}

/** From sps_ref_wraparound_enabled_flag to sps_log2_parallel_merge_level_minus2. */
export function skipInterTools(reader: BitReader): void {
  reader.skipBits(1); // sps_ref_wraparound_enabled_flag
  if (reader.readFlag()) reader.skipBits(1); // sps_sbtmvp_enabled_flag
  const hasAdaptiveResolution = reader.readFlag(); // sps_amvr_enabled_flag
  if (reader.readFlag()) reader.skipBits(1); // sps_bdof_control_present_in_ph_flag
  reader.skipBits(1); // sps_smvd_enabled_flag
  if (reader.readFlag()) reader.skipBits(1); // sps_dmvr_control_present_in_ph_flag
  if (reader.readFlag()) reader.skipBits(1); // sps_mmvd_fullpel_only_enabled_flag
  const mergeCandidates = 6 - reader.readUe();
  reader.skipBits(1); // sps_sbt_enabled_flag
  if (reader.readFlag()) {
    reader.readUe(); // sps_five_minus_max_num_subblock_merge_cand
    reader.skipBits(1); // sps_6param_affine_enabled_flag
    if (hasAdaptiveResolution) reader.skipBits(1); // sps_affine_amvr_enabled_flag
    if (reader.readFlag()) reader.skipBits(1); // sps_prof_control_present_in_ph_flag
  }
  reader.skipBits(2); // sps_bcw_enabled_flag, sps_ciip_enabled_flag
  const hasPartitionMode = mergeCandidates >= 2 && reader.readFlag(); // sps_gpm_enabled_flag
  if (hasPartitionMode && mergeCandidates >= 3) reader.readUe(); // Their number of candidates
  reader.readUe(); // sps_log2_parallel_merge_level_minus2
}

/** From sps_isp_enabled_flag to sps_sign_data_hiding_enabled_flag. */
export function skipIntraTools(
  reader: BitReader,
  { chromaFormatIdc }: BlockFormat,
  { hasTransformSkip, has64Transform, hasLfnst }: TransformTools,
): void {
  reader.skipBits(3); // sps_isp_enabled_flag, sps_mrl_enabled_flag, sps_mip_enabled_flag
  if (chromaFormatIdc !== 0) reader.skipBits(1); // sps_cclm_enabled_flag
  if (chromaFormatIdc === 1) reader.skipBits(2); // Where chroma samples lie
  const hasPalette = reader.readFlag();
  const hasColorTransform = chromaFormatIdc === 3 && !has64Transform && reader.readFlag();
  if (hasTransformSkip || hasPalette) reader.readUe(); // sps_min_qp_prime_ts
  if (reader.readFlag()) reader.readUe(); // sps_six_minus_max_num_ibc_merge_cand
  if (reader.readFlag()) {
    const intervals = reader.readBits(2) + 1; // sps_num_ladf_intervals_minus2
    skipUes(reader, 1 + 2 * intervals); // Offsets and thresholds
  }
  if (reader.readFlag()) {
    if (hasLfnst) reader.skipBits(1); // sps_scaling_matrix_for_lfnst_disabled_flag
    // sps_scaling_matrix_for_alternative_colour_space_disabled_flag, and which space is meant
    if (hasColorTransform && reader.readFlag()) reader.skipBits(1);
  }
  reader.skipBits(2); // sps_dep_quant_enabled_flag, sps_sign_data_hiding_enabled_flag
}
