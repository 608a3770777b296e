import type { BitReader } from "#player/base";
import type { VvcSps } from "../shared/records.ts";

/** The reference picture lists of a sequence parameter set: Rec. ITU-T H.266, 7.3.2.4. */
export function readReferenceLists(reader: BitReader, sps: VvcSps): void {
  const listCount = reader.readFlag() ? 1 : 2; // sps_rpl1_same_as_rpl0_flag
  for (let list = 0; list < listCount; list++) {
    const structures = reader.readUe();
    sps.sps_num_ref_pic_lists.push(structures);
    for (let i = 0; i < structures && reader.bitsLeft() > 0; i++) skipStructure(reader, sps);
  }
}

/** ref_pic_list_struct(), 7.3.10. */
function skipStructure(reader: BitReader, sps: VvcSps): void {
  const entries = reader.readUe();
  const hasLongTerm = sps.sps_long_term_ref_pics_flag === 1;
  const isLongTermInHeader = hasLongTerm && entries > 0 && reader.readFlag();
  const isWeighted = sps.sps_weighted_pred_flag === 1 || sps.sps_weighted_bipred_flag === 1;
  for (let i = 0; i < entries && reader.bitsLeft() > 0; i++) {
    if (sps.sps_inter_layer_prediction_enabled_flag && reader.readFlag()) {
      reader.readUe(); // ilrp_idx
    } else if (!hasLongTerm || reader.readFlag()) {
      const codedDelta = reader.readUe(); // abs_delta_poc_st
      const delta = isWeighted && i > 0 ? codedDelta : codedDelta + 1;
      if (delta > 0) reader.skipBits(1); // strp_entry_sign_flag
    } else if (!isLongTermInHeader) {
      reader.skipBits(sps.sps_log2_max_pic_order_cnt_lsb_minus4 + 4); // rpls_poc_lsb_lt
    }
  }
}
