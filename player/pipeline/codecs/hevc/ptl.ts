import type { BitReader } from "#player/base";
import { HevcPtl, HevcPtlCommon } from "../shared/records.ts";

const profileNames: Readonly<Record<number, string>> = {
  1: "Main",
  2: "Main 10",
  3: "Main Still Picture",
  4: "Rext",
};

const levelNames: Readonly<Record<number, string>> = {
  30: "1",
  60: "2",
  63: "2.1",
  90: "3",
  93: "3.1",
  120: "4",
  123: "4.1",
  150: "5",
  153: "5.1",
  156: "5.2",
  180: "6",
  183: "6.1",
  186: "6.2",
  255: "8.5",
};

/** Bits of a profile: space, tier, number, compatibility flags and constraint bytes. */
const PROFILE_BITS = 88;

/** profile_tier_level() of Rec. ITU-T H.265, 7.3.3. */
export const HevcPtlParser = {
  getPTL: () => new HevcPtl(),

  getPTLCommon: () => new HevcPtlCommon(),

  /** Answers whether the data reached to the end of the structure. */
  parsePTL(reader: BitReader, ptl: HevcPtl, subLayerCount: number): boolean {
    if (!readProfile(reader, ptl.general_ptl)) return false;
    if (reader.bitsLeft() < (subLayerCount > 1 ? 8 + 16 : 8)) return false;
    readLevel(reader, ptl.general_ptl);
    const more = subLayerCount - 1;
    for (let i = 0; i < more; i++) {
      ptl.sub_layer_profile_present_flag.push(reader.readBits(1));
      ptl.sub_layer_level_present_flag.push(reader.readBits(1));
    }
    if (more > 0) reader.skipBits(2 * (8 - more)); // reserved_zero_2bits
    for (let i = 0; i < more; i++) {
      const subLayer = HevcPtlParser.getPTLCommon();
      ptl.sub_layer_ptl.push(subLayer);
      if (ptl.sub_layer_profile_present_flag[i] && !readProfile(reader, subLayer)) return false;
      if (ptl.sub_layer_level_present_flag[i]) {
        if (reader.bitsLeft() < 8) return false;
        readLevel(reader, subLayer);
      }
    }
    return true;
  },
};

function readProfile(reader: BitReader, part: HevcPtlCommon): boolean {
  if (reader.bitsLeft() < PROFILE_BITS) return false;
  part.profile_space = reader.readBits(2);
  part.tier_flag = reader.readBits(1);
  part.profile_idc = reader.readBits(5);
  const flags = Array.from({ length: 32 }, () => reader.readBits(1));
  part.profile_compatibility_flag = flags;
  part.profile_compatibility = Number.parseInt(flags.join(""), 2);
  if (part.profile_idc === 0) part.profile_idc = Math.max(flags.indexOf(1, 1), 0);
  part.constraint_indicator = Array.from({ length: 6 }, () => reader.readBits(8));
  part.profile_string = profileNames[part.profile_idc] ?? "Unknown";
  return true;
}

function readLevel(reader: BitReader, part: HevcPtlCommon): void {
  part.level_idc = reader.readBits(8);
  part.level_string = levelNames[part.level_idc] ?? "Unknown";
}
