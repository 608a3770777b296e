import type { BitReader } from "#player/base";
import type { VvcSps } from "../shared/records.ts";
import { readTickRate } from "../shared/tick-rate.ts";

/** The timing and buffer (HRD) part of a sequence parameter set: Rec. ITU-T H.266, 7.3.2.4. */
export function readTiming(reader: BitReader, sps: VvcSps): void {
  readGeneralTiming(reader, sps);
  const hasEachSubLayer = sps.max_sublayers_minus1 > 0 && reader.readFlag();
  const firstSubLayer = hasEachSubLayer ? 0 : sps.max_sublayers_minus1;
  for (let i = firstSubLayer; i <= sps.max_sublayers_minus1; i++) skipSubLayerTiming(reader, sps);
}

/** general_timing_hrd_parameters(), 7.3.5.1. */
function readGeneralTiming(reader: BitReader, sps: VvcSps): void {
  sps.fps = readTickRate(reader);
  sps.general_nal_hrd_params_present_flag = reader.readBits(1);
  sps.general_vcl_hrd_params_present_flag = reader.readBits(1);
  if (!hasBufferModel(sps)) return;
  reader.skipBits(1); // general_same_pic_timing_in_all_ols_flag
  sps.general_du_hrd_params_present_flag = reader.readBits(1);
  if (sps.general_du_hrd_params_present_flag) reader.skipBits(8); // tick_divisor_minus2
  reader.skipBits(8); // bit_rate_scale, cpb_size_scale
  if (sps.general_du_hrd_params_present_flag) reader.skipBits(4); // cpb_size_du_scale
  sps.hrd_cpb_cnt_minus1 = reader.readUe();
}

/** The part of ols_timing_hrd_parameters(), 7.3.5.2, for one sub-layer. */
function skipSubLayerTiming(reader: BitReader, sps: VvcSps): void {
  // fixed_pic_rate_general_flag implies fixed_pic_rate_within_cvs_flag.
  const isFixedRate = reader.readFlag() || reader.readFlag();
  if (isFixedRate)
    reader.readUe(); // elemental_duration_in_tc_minus1
  else if (hasBufferModel(sps) && sps.hrd_cpb_cnt_minus1 === 0) reader.skipBits(1); // low_delay_hrd_flag
  if (sps.general_nal_hrd_params_present_flag) skipBufferSizes(reader, sps);
  if (sps.general_vcl_hrd_params_present_flag) skipBufferSizes(reader, sps);
}

/** sublayer_hrd_parameters(), 7.3.5.3. */
function skipBufferSizes(reader: BitReader, sps: VvcSps): void {
  for (let i = 0; i <= sps.hrd_cpb_cnt_minus1 && reader.bitsLeft() > 0; i++) {
    reader.readUe(); // bit_rate_value_minus1
    reader.readUe(); // cpb_size_value_minus1
    if (sps.general_du_hrd_params_present_flag) {
      reader.readUe(); // cpb_size_du_value_minus1
      reader.readUe(); // bit_rate_du_value_minus1
    }
    reader.skipBits(1); // cbr_flag
  }
}

function hasBufferModel(sps: VvcSps): boolean {
  return (
    sps.general_nal_hrd_params_present_flag === 1 || sps.general_vcl_hrd_params_present_flag === 1
  );
}
