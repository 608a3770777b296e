import {
  type AspectRatio,
  type BitReader,
  type ColorInfo,
  ColorRange,
  readSampleAspectRatio,
} from "#player/base";

/** The beginning that the VUI parameters of H.264 (E.1.1) and H.265 (E.2.1) share. */
export function readVuiPictureInfo(
  reader: BitReader,
  sps: { sar: AspectRatio; color_info: ColorInfo },
): void {
  if (reader.readFlag()) sps.sar = readSampleAspectRatio(reader) ?? sps.sar;
  if (reader.readFlag()) reader.skipBits(1); // overscan_appropriate_flag
  if (reader.readFlag()) {
    reader.skipBits(3); // video_format
    sps.color_info.colorRange = readColorRange(reader);
    if (reader.readFlag()) readColorDescription(reader, sps.color_info);
  }
  if (reader.readFlag()) {
    reader.readUe(); // chroma_sample_loc_type_top_field
    reader.readUe(); // chroma_sample_loc_type_bottom_field
  }
}

/** A bit that is set for full range. */
export function readColorRange(reader: BitReader): number {
  return reader.readFlag() ? ColorRange.AVCOL_RANGE_JPEG : ColorRange.AVCOL_RANGE_MPEG;
}

export function readColorDescription(reader: BitReader, colorInfo: ColorInfo): void {
  colorInfo.colourPrimaries = reader.readBits(8);
  colorInfo.transferCharacteristics = reader.readBits(8);
  colorInfo.matrixCoefficients = reader.readBits(8);
}
