import type { BitReader } from "#player/base";
import type { VvcSps } from "../shared/records.ts";
import { vvcLevelName, vvcProfileName } from "./names.ts";

/** profile_tier_level() of Rec. ITU-T H.266, 7.3.3.1, with its profile part. */
export function readProfileTierLevel(reader: BitReader, sps: VvcSps): void {
  sps.profile_idc = reader.readBits(7);
  const tier = reader.readFlag() ? "H" : "L";
  sps.level_idc = reader.readBits(8);
  sps.profile_string = vvcProfileName(sps.profile_idc);
  sps.level_string = vvcLevelName(sps.level_idc);
  sps.codec = `vvc1.${sps.profile_idc}.${tier}${sps.level_idc}`;
  reader.skipBits(2); // ptl_frame_only_constraint_flag, ptl_multilayer_enabled_flag
  skipGeneralConstraints(reader);

  let subLayerLevels = 0;
  for (let i = 0; i < sps.max_sublayers_minus1; i++) subLayerLevels += reader.readBits(1);
  reader.byteAlign();
  reader.skipBits(8 * subLayerLevels);
  const subProfiles = reader.readBits(8);
  reader.skipBits(32 * subProfiles);
}

/** general_constraints_info(), 7.3.3.2. */
function skipGeneralConstraints(reader: BitReader): void {
  if (reader.readFlag()) {
    reader.skipBits(71); // Flags and numbers of the standard's first edition
    const additionalBits = reader.readBits(8);
    reader.skipBits(additionalBits);
  }
  reader.byteAlign();
}
