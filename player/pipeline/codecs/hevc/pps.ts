import { type BitReader, createBitReader, removeEmulationPrevention } from "#player/base";
import { readUntilDamage } from "../shared/read-until-damage.ts";
import { HevcPps } from "../shared/records.ts";

/** Rec. ITU-T H.265, 7.3.2.3.1, up to entropy_coding_sync_enabled_flag. */
export const HevcPpsParser = {
  /** Takes the whole NAL unit. */
  parse(nal: Uint8Array): HevcPps {
    const pps = new HevcPps(nal.slice());
    readUntilDamage(() => readPps(createBitReader(removeEmulationPrevention(nal)), pps));
    return pps;
  },
};

function readPps(reader: BitReader, pps: HevcPps): void {
  reader.skipBits(16); // NAL unit header
  pps.pps_id = reader.readUe();
  pps.sps_id = reader.readUe();
  pps.dependent_slice_segments_enabled_flag = reader.readBits(1);
  pps.output_flag_present_flag = reader.readBits(1);
  pps.num_extra_slice_header_bits = reader.readBits(3);
  pps.sign_data_hiding_enabled_flag = reader.readBits(1);
  pps.cabac_init_present_flag = reader.readBits(1);
  pps.num_ref_idx_l0_default_active = reader.readUe() + 1;
  pps.num_ref_idx_l1_default_active = reader.readUe() + 1;
  reader.readSe(); // init_qp_minus26
  pps.constrained_intra_pred_flag = reader.readBits(1);
  pps.transform_skip_enabled_flag = reader.readBits(1);
  if (reader.readFlag()) reader.readUe(); // diff_cu_qp_delta_depth
  reader.readSe(); // pps_cb_qp_offset
  reader.readSe(); // pps_cr_qp_offset
  // Chroma offsets in slices, both weighted predictions, bypass of the transform.
  reader.skipBits(4);
  pps.tiles_enabled_flag = reader.readBits(1);
  pps.entropy_coding_sync_enabled_flag = reader.readBits(1);
}
