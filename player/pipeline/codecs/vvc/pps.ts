import { type BitReader, createBitReader, removeEmulationPrevention } from "#player/base";
import { readUntilDamage } from "../shared/read-until-damage.ts";
import type { VvcPps } from "../shared/records.ts";

/** Rec. ITU-T H.266, 7.3.2.5, up to the conformance window. */
export const VvcPpsParser = {
  /** Takes the whole NAL unit. */
  parse(nal: Uint8Array): VvcPps {
    const pps: VvcPps = { pps_id: 0, sps_id: 0, width: 0, height: 0, data: nal.slice() };
    readUntilDamage(() => readPps(createBitReader(removeEmulationPrevention(nal)), pps));
    return pps;
  },
};

function readPps(reader: BitReader, pps: VvcPps): void {
  reader.skipBits(16); // NAL unit header
  pps.pps_id = reader.readBits(6);
  pps.sps_id = reader.readBits(4);
  reader.skipBits(1); // pps_mixed_nalu_types_in_pic_flag
  pps.width = reader.readUe();
  pps.height = reader.readUe();
  if (!reader.readFlag()) return;
  pps.pps_conf_win_left_offset = reader.readUe();
  pps.pps_conf_win_right_offset = reader.readUe();
  pps.pps_conf_win_top_offset = reader.readUe();
  pps.pps_conf_win_bottom_offset = reader.readUe();
}
