import {
  type BitReader,
  ColorPrimaries,
  ColorRange,
  ColorSpace,
  ColorTransferCharacteristic,
  createBitReader,
} from "#player/base";
import { readUntilDamage } from "../shared/read-until-damage.ts";
import { Av1SequenceHeader } from "../shared/records.ts";
import { readColorDescription, readColorRange } from "../shared/vui.ts";

const profileNames = ["Main", "High", "Professional"];

/** Levels above have a tier bit. */
const LAST_LEVEL_WITHOUT_TIER = 7;
const LAST_DEFINED_LEVEL = 23;

/** SELECT_SCREEN_CONTENT_TOOLS of the standard: each frame says for itself. */
const SELECT_SCREEN_CONTENT_TOOLS = 2;

/** sequence_header_obu() of the AV1 specification, 5.5.1. */
export const Av1SequenceHeaderParser = {
  /** Takes the payload, without OBU header and size. */
  parse(payload: Uint8Array): Av1SequenceHeader {
    const header = new Av1SequenceHeader(payload.slice());
    readUntilDamage(() => readSequenceHeader(createBitReader(payload), header));
    describe(header);
    return header;
  },
};

function readSequenceHeader(reader: BitReader, header: Av1SequenceHeader): void {
  header.seq_profile = reader.readBits(3);
  reader.skipBits(1); // still_picture
  header.reduced_still_picture_header = reader.readBits(1);
  if (header.reduced_still_picture_header) header.seq_level_idx_0 = reader.readBits(5);
  else readOperatingPoints(reader, header);

  const widthBits = reader.readBits(4) + 1;
  const heightBits = reader.readBits(4) + 1;
  header.width = reader.readBits(widthBits) + 1;
  header.height = reader.readBits(heightBits) + 1;
  if (!header.reduced_still_picture_header && reader.readFlag()) reader.skipBits(7); // Frame ids
  reader.skipBits(3); // Superblock size, filter_intra, intra_edge_filter
  if (!header.reduced_still_picture_header) skipInterTools(reader);
  reader.skipBits(3); // Super-resolution, CDEF, loop restoration
  readColorConfig(reader, header);
}

function readOperatingPoints(reader: BitReader, header: Av1SequenceHeader): void {
  let bufferDelayBits = 0; // 0 without a decoder model
  if (reader.readFlag()) {
    reader.skipBits(64); // num_units_in_display_tick, time_scale
    if (reader.readFlag()) reader.readUvlc(); // num_ticks_per_picture_minus_1
    if (reader.readFlag()) {
      bufferDelayBits = reader.readBits(5) + 1;
      reader.skipBits(32 + 10); // num_units_in_decoding_tick, lengths of removal and display times
    }
  }
  const hasDisplayDelays = reader.readFlag();
  const pointCount = reader.readBits(5) + 1;
  for (let point = 0; point < pointCount; point++) {
    reader.skipBits(12); // operating_point_idc
    const level = reader.readBits(5);
    const tier = level > LAST_LEVEL_WITHOUT_TIER ? reader.readBits(1) : 0;
    if (bufferDelayBits > 0 && reader.readFlag()) reader.skipBits(2 * bufferDelayBits + 1);
    if (hasDisplayDelays && reader.readFlag()) reader.skipBits(4);
    if (point === 0) {
      header.seq_level_idx_0 = level;
      header.seq_tier_0 = tier;
    }
  }
}

function skipInterTools(reader: BitReader): void {
  reader.skipBits(4); // Interintra and masked compound, warped motion, dual filter
  const hasOrderHint = reader.readFlag();
  if (hasOrderHint) reader.skipBits(2); // enable_jnt_comp, enable_ref_frame_mvs
  const screenContentTools = reader.readFlag() ? SELECT_SCREEN_CONTENT_TOOLS : reader.readBits(1);
  // seq_choose_integer_mv, else seq_force_integer_mv
  if (screenContentTools > 0 && !reader.readFlag()) reader.skipBits(1);
  if (hasOrderHint) reader.skipBits(3); // order_hint_bits_minus_1
}

/** color_config(), 5.5.2. */
function readColorConfig(reader: BitReader, header: Av1SequenceHeader): void {
  const { seq_profile: profile, color_info: color } = header;
  header.high_bitdepth = reader.readBits(1);
  if (profile === 2 && header.high_bitdepth) header.twelve_bit = reader.readBits(1);
  if (header.twelve_bit) header.bit_depth_luma = 12;
  else header.bit_depth_luma = header.high_bitdepth ? 10 : 8;
  if (profile !== 1) header.monochrome = reader.readBits(1);
  if (reader.readFlag()) readColorDescription(reader, color);
  if (header.monochrome) {
    color.colorRange = readColorRange(reader);
    return;
  }
  const isSrgb =
    color.colourPrimaries === ColorPrimaries.AVCOL_PRI_BT709 &&
    color.transferCharacteristics === ColorTransferCharacteristic.AVCOL_TRC_IEC61966_2_1 &&
    color.matrixCoefficients === ColorSpace.AVCOL_SPC_RGB;
  if (isSrgb) {
    color.colorRange = ColorRange.AVCOL_RANGE_JPEG;
    header.chroma_subsampling_x = 0;
    header.chroma_subsampling_y = 0;
    return;
  }
  color.colorRange = readColorRange(reader);
  if (profile === 1) {
    header.chroma_subsampling_x = 0;
    header.chroma_subsampling_y = 0;
  } else if (profile === 2) {
    header.chroma_subsampling_x = header.twelve_bit ? reader.readBits(1) : 1;
    const mayHalveHeight = header.twelve_bit && header.chroma_subsampling_x;
    header.chroma_subsampling_y = mayHalveHeight ? reader.readBits(1) : 0;
  }
  if (header.chroma_subsampling_x && header.chroma_subsampling_y) {
    header.chroma_sample_position = reader.readBits(2);
  }
}

function chromaFormatOf(header: Av1SequenceHeader): string {
  if (!header.chroma_subsampling_x) return "4:4:4";
  return header.chroma_subsampling_y ? "4:2:0" : "4:2:2";
}

function describe(header: Av1SequenceHeader): void {
  const { seq_level_idx_0: level, bit_depth_luma: bitDepth } = header;
  header.profile_string = profileNames[header.seq_profile] ?? "Unknown";
  header.level_string =
    level > LAST_DEFINED_LEVEL ? "Reserved" : `${2 + Math.floor(level / 4)}.${level % 4}`;
  header.chroma_format_string = chromaFormatOf(header);
  const twoDigits = (value: number) => String(value).padStart(2, "0");
  const tier = header.seq_tier_0 ? "H" : "M";
  header.codec = `av01.${header.seq_profile}.${twoDigits(level)}${tier}.${twoDigits(bitDepth)}`;
}
