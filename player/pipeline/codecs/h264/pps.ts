import { type BitReader, createBitReader, removeEmulationPrevention } from "#player/base";
import { readUntilDamage } from "../shared/read-until-damage.ts";
import { H264Pps } from "../shared/records.ts";
import { skipUes } from "../shared/skip-ues.ts";

/** Rec. ITU-T H.264, 7.3.2.2, up to redundant_pic_cnt_present_flag. */
export const H264PpsParser = {
  /** Takes the whole NAL unit. */
  parse(nal: Uint8Array): H264Pps {
    const pps = new H264Pps(nal.slice());
    readUntilDamage(() => readPps(createBitReader(removeEmulationPrevention(nal)), pps));
    return pps;
  },
};

function readPps(reader: BitReader, pps: H264Pps): void {
  reader.skipBits(8); // NAL unit header
  pps.pps_id = reader.readUe();
  pps.sps_id = reader.readUe();
  pps.cabac = reader.readBits(1);
  pps.pic_order_present = reader.readBits(1);
  pps.slice_group_count = reader.readUe() + 1;
  if (pps.slice_group_count > 1) {
    pps.mb_slice_group_map_type = reader.readUe();
    skipSliceGroupMap(reader, pps.mb_slice_group_map_type, pps.slice_group_count);
  }
  pps.ref_count = [reader.readUe() + 1, reader.readUe() + 1];
  pps.weighted_pred = reader.readBits(1);
  pps.weighted_bipred_idc = reader.readBits(2);
  reader.readSe(); // pic_init_qp_minus26
  reader.readSe(); // pic_init_qs_minus26
  pps.chroma_qp_index_offset = [reader.readSe()];
  pps.deblocking_filter_parameters_present = reader.readBits(1);
  pps.constrained_intra_pred = reader.readBits(1);
  pps.redundant_pic_cnt_present = reader.readBits(1);
}

function skipSliceGroupMap(reader: BitReader, mapType: number, groupCount: number): void {
  if (mapType === 0) {
    skipUes(reader, groupCount); // run_length_minus1
  } else if (mapType === 2) {
    skipUes(reader, 2 * (groupCount - 1)); // top_left, bottom_right
  } else if (mapType >= 3 && mapType <= 5) {
    reader.skipBits(1); // slice_group_change_direction_flag
    reader.readUe(); // slice_group_change_rate_minus1
  } else if (mapType === 6) {
    const mapUnits = reader.readUe() + 1;
    reader.skipBits(mapUnits * Math.ceil(Math.log2(groupCount))); // slice_group_id
  }
}
