import { type BitReader, createBitReader, removeEmulationPrevention } from "#player/base";
import { chromaUnit } from "../shared/chroma-format.ts";
import { readUntilDamage } from "../shared/read-until-damage.ts";
import { VvcSps } from "../shared/records.ts";
import { skipUes } from "../shared/skip-ues.ts";
import {
  type BlockFormat,
  readTransformTools,
  skipInterTools,
  skipIntraTools,
  skipPartitioning,
} from "./coding-tools.ts";
import { vvcChromaFormatName } from "./names.ts";
import { readProfileTierLevel } from "./profile-tier-level.ts";
import { readReferenceLists } from "./reference-lists.ts";
import { skipSubpictures } from "./subpictures.ts";
import { readTiming } from "./timing.ts";
import { readVvcVui } from "./vui.ts";

/** Rec. ITU-T H.266, 7.3.2.4. */
export const VvcSpsParser = {
  /** Takes the whole NAL unit. */
  parse(nal: Uint8Array): VvcSps {
    const sps = new VvcSps(nal.slice());
    readUntilDamage(() => readSps(createBitReader(removeEmulationPrevention(nal)), sps));
    return sps;
  },
};

function readSps(reader: BitReader, sps: VvcSps): void {
  reader.skipBits(16 + 4); // NAL unit header, sps_seq_parameter_set_id
  const vpsId = reader.readBits(4);
  sps.max_sublayers_minus1 = reader.readBits(3);
  const chromaFormatIdc = reader.readBits(2);
  sps.chroma_format_string = vvcChromaFormatName(chromaFormatIdc);
  const format: BlockFormat = { chromaFormatIdc, ctbSize: 2 ** (reader.readBits(2) + 5) };
  const hasProfileAndTiming = reader.readFlag(); // sps_ptl_dpb_hrd_params_present_flag
  if (hasProfileAndTiming) readProfileTierLevel(reader, sps);

  readPictureFormat(reader, sps, format);
  readHeaderExtras(reader, sps);
  if (hasProfileAndTiming) skipPictureBuffer(reader, sps.max_sublayers_minus1);
  skipPartitioning(reader, format);
  const transformTools = readTransformTools(reader, format);
  sps.sps_weighted_pred_flag = reader.readBits(1);
  sps.sps_weighted_bipred_flag = reader.readBits(1);
  sps.sps_long_term_ref_pics_flag = reader.readBits(1);
  if (vpsId > 0) sps.sps_inter_layer_prediction_enabled_flag = reader.readBits(1);
  reader.skipBits(1); // sps_idr_rpl_present_flag
  readReferenceLists(reader, sps);
  skipInterTools(reader);
  skipIntraTools(reader, format, transformTools);
  skipVirtualBoundaries(reader);

  if (hasProfileAndTiming && reader.readFlag()) readTiming(reader, sps);
  reader.skipBits(1); // sps_field_seq_flag
  if (reader.readFlag()) {
    reader.readUe(); // sps_vui_payload_size_minus1
    reader.byteAlign();
    readVvcVui(reader, sps.color_info);
  }
}

/** From sps_gdr_enabled_flag to sps_bitdepth_minus8. */
function readPictureFormat(reader: BitReader, sps: VvcSps, format: BlockFormat): void {
  reader.skipBits(1); // sps_gdr_enabled_flag
  if (reader.readFlag()) reader.skipBits(1); // sps_res_change_in_clvs_allowed_flag
  const width = reader.readUe();
  const height = reader.readUe();
  sps.width = width;
  sps.height = height;
  if (reader.readFlag()) {
    const [left, right, top, bottom] = Array.from({ length: 4 }, () => reader.readUe());
    const unit = chromaUnit(format.chromaFormatIdc);
    sps.width -= (left + right) * unit.x;
    sps.height -= (top + bottom) * unit.y;
  }
  if (reader.readFlag()) skipSubpictures(reader, width, height, format.ctbSize);
  sps.bitdepth = reader.readUe() + 8;
}

/** From sps_entropy_coding_sync_enabled_flag to the extra bits of slice headers. */
function readHeaderExtras(reader: BitReader, sps: VvcSps): void {
  reader.skipBits(2); // sps_entropy_coding_sync_enabled_flag, sps_entry_point_offsets_present_flag
  sps.sps_log2_max_pic_order_cnt_lsb_minus4 = reader.readBits(4);
  if (reader.readFlag()) reader.readUe(); // sps_poc_msb_cycle_len_minus1
  for (let header = 0; header < 2; header++) {
    const extraBytes = reader.readBits(2); // sps_num_extra_ph_bytes, sps_num_extra_sh_bytes
    reader.skipBits(8 * extraBytes);
  }
}

/** dpb_parameters(), 7.3.4, with the flag in front. */
function skipPictureBuffer(reader: BitReader, maxSubLayer: number): void {
  const hasEachSubLayer = maxSubLayer > 0 && reader.readFlag();
  skipUes(reader, 3 * (hasEachSubLayer ? maxSubLayer + 1 : 1));
}

function skipVirtualBoundaries(reader: BitReader): void {
  if (!reader.readFlag() || !reader.readFlag()) return;
  for (let direction = 0; direction < 2; direction++) {
    const boundaries = reader.readUe();
    skipUes(reader, boundaries);
  }
}
