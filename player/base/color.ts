/** A colour description in the code points of ISO/IEC 23091-2 (ITU-T H.273). */
export interface ColorInfo {
  colorRange: number;
  colourPrimaries: number;
  transferCharacteristics: number;
  matrixCoefficients: number;
}

export const ColorRange = {
  AVCOL_RANGE_UNSPECIFIED: 0,
  /** Limited range. */
  AVCOL_RANGE_MPEG: 1,
  /** Full range. */
  AVCOL_RANGE_JPEG: 2,
} as const;

export const ColorPrimaries = {
  AVCOL_PRI_RESERVED0: 0,
  AVCOL_PRI_BT709: 1,
  AVCOL_PRI_UNSPECIFIED: 2,
  AVCOL_PRI_RESERVED: 3,
  AVCOL_PRI_BT470M: 4,
  AVCOL_PRI_BT470BG: 5,
  AVCOL_PRI_SMPTE170M: 6,
  AVCOL_PRI_SMPTE240M: 7,
  AVCOL_PRI_FILM: 8,
  AVCOL_PRI_BT2020: 9,
  AVCOL_PRI_SMPTE428: 10,
  AVCOL_PRI_SMPTEST428_1: 10,
  AVCOL_PRI_SMPTE431: 11,
  AVCOL_PRI_SMPTE432: 12,
  AVCOL_PRI_EBU3213: 22,
  AVCOL_PRI_JEDEC_P22: 22,
  AVCOL_PRI_NB: 23,
} as const;

export const ColorTransferCharacteristic = {
  AVCOL_TRC_RESERVED0: 0,
  AVCOL_TRC_BT709: 1,
  AVCOL_TRC_UNSPECIFIED: 2,
  AVCOL_TRC_RESERVED: 3,
  AVCOL_TRC_GAMMA22: 4,
  AVCOL_TRC_GAMMA28: 5,
  AVCOL_TRC_SMPTE170M: 6,
  AVCOL_TRC_SMPTE240M: 7,
  AVCOL_TRC_LINEAR: 8,
  AVCOL_TRC_LOG: 9,
  AVCOL_TRC_LOG_SQRT: 10,
  AVCOL_TRC_IEC61966_2_4: 11,
  AVCOL_TRC_BT1361_ECG: 12,
  AVCOL_TRC_IEC61966_2_1: 13,
  AVCOL_TRC_BT2020_10: 14,
  AVCOL_TRC_BT2020_12: 15,
  AVCOL_TRC_SMPTE2084: 16,
  AVCOL_TRC_SMPTEST2084: 16,
  AVCOL_TRC_SMPTE428: 17,
  AVCOL_TRC_SMPTEST428_1: 17,
  AVCOL_TRC_ARIB_STD_B67: 18,
  AVCOL_TRC_NB: 19,
} as const;

/** Matrix coefficients. */
export const ColorSpace = {
  AVCOL_SPC_RGB: 0,
  AVCOL_SPC_BT709: 1,
  AVCOL_SPC_UNSPECIFIED: 2,
  AVCOL_SPC_RESERVED: 3,
  AVCOL_SPC_FCC: 4,
  AVCOL_SPC_BT470BG: 5,
  AVCOL_SPC_SMPTE170M: 6,
  AVCOL_SPC_SMPTE240M: 7,
  AVCOL_SPC_YCGCO: 8,
  AVCOL_SPC_YCOCG: 8,
  AVCOL_SPC_BT2020_NCL: 9,
  AVCOL_SPC_BT2020_CL: 10,
  AVCOL_SPC_SMPTE2085: 11,
  AVCOL_SPC_CHROMA_DERIVED_NCL: 12,
  AVCOL_SPC_CHROMA_DERIVED_CL: 13,
  AVCOL_SPC_ICTCP: 14,
  AVCOL_SPC_NB: 15,
} as const;

// The words of the text form, by code point.
const rangeWords = ["unknown", "tv", "pc"];
const primariesWords = [
  "reserved",
  "bt709",
  "unknown",
  "reserved",
  "bt470m",
  "bt470bg",
  "smpte170m",
  "smpte240m",
  "film",
  "bt2020",
  "smpte428",
  "smpte431",
  "smpte432",
];
const transferWords = [
  "reserved",
  "bt709",
  "unknown",
  "reserved",
  "bt470m",
  "bt470bg",
  "smpte170m",
  "smpte240m",
  "linear",
  "log100",
  "log316",
  "iec61966-2-4",
  "bt1361e",
  "iec61966-2-1",
  "bt2020-10",
  "bt2020-12",
  "smpte2084",
  "smpte428",
  "arib-std-b67",
];
const matrixWords = [
  "gbr",
  "bt709",
  "unknown",
  "reserved",
  "fcc",
  "bt470bg",
  "smpte170m",
  "smpte240m",
  "ycgco",
  "bt2020nc",
  "bt2020c",
  "smpte2085",
  "chroma-derived-nc",
  "chroma-derived-c",
  "ictcp",
];

const UNKNOWN_WORD = "unknown";

function primariesWord(code: number): string {
  return code === ColorPrimaries.AVCOL_PRI_EBU3213
    ? "ebu3213"
    : (primariesWords[code] ?? UNKNOWN_WORD);
}

/** The text form for reports, such as "(tv bt709)"; empty while the description is incomplete. */
export function describeColorInfo(colorInfo?: Partial<ColorInfo> | null): string {
  if (!colorInfo) return "";
  const { colorRange, colourPrimaries, transferCharacteristics, matrixCoefficients } = colorInfo;
  if (
    typeof colorRange !== "number" ||
    typeof colourPrimaries !== "number" ||
    typeof transferCharacteristics !== "number" ||
    typeof matrixCoefficients !== "number"
  ) {
    return "";
  }
  const range = rangeWords[colorRange] ?? UNKNOWN_WORD;
  const matrix = matrixWords[matrixCoefficients] ?? UNKNOWN_WORD;
  const primaries = primariesWord(colourPrimaries);
  const transfer = transferWords[transferCharacteristics] ?? UNKNOWN_WORD;
  return matrix === primaries && matrix === transfer
    ? `(${range} ${matrix})`
    : `(${range} ${matrix}/${primaries}/${transfer})`;
}

export function sameColorInfo(a?: ColorInfo | null, b?: ColorInfo | null): boolean {
  if (!a || !b) return !a && !b;
  return (
    a.colorRange === b.colorRange &&
    a.colourPrimaries === b.colourPrimaries &&
    a.transferCharacteristics === b.transferCharacteristics &&
    a.matrixCoefficients === b.matrixCoefficients
  );
}

/** What a parser starts from: nothing specified. */
export function unspecifiedColorInfo(): ColorInfo {
  return {
    colorRange: ColorRange.AVCOL_RANGE_UNSPECIFIED,
    colourPrimaries: ColorPrimaries.AVCOL_PRI_UNSPECIFIED,
    transferCharacteristics: ColorTransferCharacteristic.AVCOL_TRC_UNSPECIFIED,
    matrixCoefficients: ColorSpace.AVCOL_SPC_UNSPECIFIED,
  };
}
