import { type BitReader, createBitReader, removeEmulationPrevention } from "#player/base";
import { chromaUnit } from "../shared/chroma-format.ts";
import { readUntilDamage } from "../shared/read-until-damage.ts";
import { H264Sps } from "../shared/records.ts";
import { readVuiPictureInfo } from "../shared/vui.ts";

const profileNames: Readonly<Record<number, string>> = {
  66: "Baseline",
  77: "Main",
  88: "Extended",
  100: "High",
  110: "High10",
  122: "High422",
  244: "High444",
};

const chromaFormatNames = ["Unknown", "4:2:0", "4:2:2", "4:4:4"];

/** The profiles whose sets describe chroma format, bit depths and scaling. */
const highProfiles: ReadonlySet<number> = new Set([
  100, 110, 122, 244, 44, 83, 86, 118, 128, 138, 144,
]);

/** Rec. ITU-T H.264, 7.3.2.1.1. */
export const H264SpsParser = {
  /** Takes the whole NAL unit. */
  parse(nal: Uint8Array): H264Sps {
    const sps = new H264Sps(nal.slice());
    const profile = Array.from(nal.subarray(1, 4), (byte) => byte.toString(16).padStart(2, "0"));
    sps.codec = `avc1.${profile.join("")}`;
    readUntilDamage(() => readSps(createBitReader(removeEmulationPrevention(nal)), sps));
    return sps;
  },
};

function readSps(reader: BitReader, sps: H264Sps): void {
  reader.skipBits(8); // NAL unit header
  const profileIdc = reader.readBits(8);
  reader.skipBits(8); // constraint_set flags
  sps.profile_string = profileNames[profileIdc] ?? "Unknown";
  sps.level_string = (reader.readBits(8) / 10).toFixed(1);
  sps.sps_id = reader.readUe();
  if (highProfiles.has(profileIdc)) readHighProfileFields(reader, sps);
  sps.log2_max_frame_num = reader.readUe() + 4;
  readPictureOrder(reader, sps);
  sps.ref_frame_count = reader.readUe();
  reader.skipBits(1); // gaps_in_frame_num_value_allowed_flag
  readPictureSize(reader, sps);
  if (reader.readFlag()) readVui(reader, sps);
}

function readHighProfileFields(reader: BitReader, sps: H264Sps): void {
  sps.chroma_format_idc = reader.readUe();
  sps.chroma_format_string = chromaFormatNames[sps.chroma_format_idc] ?? "Unknown";
  if (sps.chroma_format_idc === 3) reader.skipBits(1); // separate_colour_plane_flag
  sps.bit_depth_luma = reader.readUe() + 8;
  sps.bit_depth_chroma = reader.readUe() + 8;
  reader.skipBits(1); // qpprime_y_zero_transform_bypass_flag
  if (reader.readFlag()) skipScalingLists(reader, sps.chroma_format_idc === 3 ? 12 : 8);
}

function skipScalingLists(reader: BitReader, count: number): void {
  for (let list = 0; list < count; list++) {
    if (!reader.readFlag()) continue;
    const coefficients = list < 6 ? 16 : 64;
    let last = 8;
    for (let i = 0; i < coefficients; i++) {
      const next = (last + reader.readSe() + 256) % 256;
      if (next === 0) break; // The rest repeats the last value.
      last = next;
    }
  }
}

function readPictureOrder(reader: BitReader, sps: H264Sps): void {
  sps.pic_order_cnt_type = reader.readUe();
  if (sps.pic_order_cnt_type === 0) {
    sps.log2_max_poc_lsb = reader.readUe() + 4;
  } else if (sps.pic_order_cnt_type === 1) {
    sps.delta_pic_order_always_zero_flag = reader.readBits(1);
    sps.offset_for_non_ref_pic = reader.readSe();
    sps.offset_for_top_to_bottom_field = reader.readSe();
    sps.num_ref_frames_in_pic_order_cnt_cycle = reader.readUe();
    for (let i = 0; i < sps.num_ref_frames_in_pic_order_cnt_cycle; i++) {
      if (reader.bitsLeft() <= 0) break;
      sps.offset_for_ref_frame.push(reader.readSe());
    }
  }
}

function readPictureSize(reader: BitReader, sps: H264Sps): void {
  const widthInMacroblocks = reader.readUe() + 1;
  const heightInMapUnits = reader.readUe() + 1;
  sps.frame_mbs_only_flag = reader.readBits(1);
  if (!sps.frame_mbs_only_flag) reader.skipBits(1); // mb_adaptive_frame_field_flag
  reader.skipBits(1); // direct_8x8_inference_flag
  const fieldFactor = 2 - sps.frame_mbs_only_flag;
  sps.codec_size = { width: 16 * widthInMacroblocks, height: 16 * heightInMapUnits * fieldFactor };
  if (!reader.readFlag()) return;
  const [left, right, top, bottom] = Array.from({ length: 4 }, () => reader.readUe());
  const unit = chromaUnit(sps.chroma_format_idc);
  sps.codec_size.width -= (left + right) * unit.x;
  sps.codec_size.height -= (top + bottom) * unit.y * fieldFactor;
}

/** Up to the timing information. */
function readVui(reader: BitReader, sps: H264Sps): void {
  readVuiPictureInfo(reader, sps);
  if (!reader.readFlag()) return;
  const unitsInTick = reader.readBits(32);
  const timeScale = reader.readBits(32);
  // A tick is the time of a field.
  sps.frame_rate = {
    fixed: reader.readFlag(),
    fps: unitsInTick > 0 ? timeScale / (2 * unitsInTick) : 0,
    fps_den: 2 * unitsInTick,
    fps_num: timeScale,
  };
}
