/** How VVC profiles, levels and chroma formats are called, by their numbers in the bitstream. */

const profileNames: Readonly<Record<number, string>> = {
  0: "NONE",
  1: "MAIN_10",
  2: "MAIN_12",
  8: "INTRA",
  10: "MAIN_12_INTRA",
  17: "MULTILAYER_MAIN_10",
  33: "MAIN_10_444",
  34: "MAIN_12_444",
  35: "MAIN_16_444",
  42: "MAIN_12_444_INTRA",
  43: "MAIN_16_444_INTRA",
  49: "MULTILAYER_MAIN_10_444",
  64: "STILL_PICTURE",
  65: "MAIN_10_STILL_PICTURE",
  66: "MAIN_12_STILL_PICTURE",
  81: "MULTILAYER_MAIN_10_STILL_PICTURE",
  97: "MAIN_10_444_STILL_PICTURE",
  98: "MAIN_12_444_STILL_PICTURE",
  99: "MAIN_16_444_STILL_PICTURE",
  113: "MULTILAYER_MAIN_10_444_STILL_PICTURE",
};

const levelNames: Readonly<Record<number, string>> = {
  16: "1.0",
  32: "2.0",
  35: "2.1",
  48: "3.0",
  51: "3.1",
  64: "4.0",
  67: "4.1",
  80: "5.0",
  83: "5.1",
  86: "5.2",
  96: "6.0",
  99: "6.1",
  102: "6.2",
  105: "6.3",
};

const chromaFormatNames = ["Monochrome", "4:2:0", "4:2:2", "4:4:4"];

/** Of general_profile_idc. */
export function vvcProfileName(profileIdc: number): string {
  return profileNames[profileIdc] ?? "Unknown";
}

/** Of general_level_idc. */
export function vvcLevelName(levelIdc: number): string {
  return levelNames[levelIdc] ?? "Unknown";
}

export function vvcChromaFormatName(chromaFormatIdc: number): string {
  return chromaFormatNames[chromaFormatIdc] ?? "Unknown";
}
