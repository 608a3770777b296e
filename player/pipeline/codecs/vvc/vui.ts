import { type BitReader, type ColorInfo, readSampleAspectRatio } from "#player/base";
import { readColorDescription, readColorRange } from "../shared/vui.ts";

/** vui_parameters() of Rec. ITU-T H.274, 7.2, up to the colour description. */
export function readVvcVui(reader: BitReader, colorInfo: ColorInfo): void {
  reader.skipBits(4); // Progressive and interlaced source, non-packed, non-projected
  if (reader.readFlag()) {
    reader.skipBits(1); // vui_aspect_ratio_constant_flag
    readSampleAspectRatio(reader);
  }
  if (reader.readFlag()) reader.skipBits(1); // vui_overscan_appropriate_flag
  if (reader.readFlag()) {
    readColorDescription(reader, colorInfo);
    colorInfo.colorRange = readColorRange(reader);
  }
}
