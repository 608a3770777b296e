/** What the pictures and slices of H.264 and HEVC are, by the numbers of their standards. */

/** H.264 slice types are those modulo 5 of a table of their own. */
export enum PictureType {
  AV_PICTURE_TYPE_NONE = 0,
  AV_PICTURE_TYPE_I = 1,
  AV_PICTURE_TYPE_P = 2,
  AV_PICTURE_TYPE_B = 3,
  AV_PICTURE_TYPE_S = 4,
  AV_PICTURE_TYPE_SI = 5,
  AV_PICTURE_TYPE_SP = 6,
  AV_PICTURE_TYPE_BI = 7,
}

export enum PictureStructure {
  AV_PICTURE_STRUCTURE_UNKNOWN = 0,
  AV_PICTURE_STRUCTURE_TOP_FIELD = 1,
  AV_PICTURE_STRUCTURE_BOTTOM_FIELD = 2,
  AV_PICTURE_STRUCTURE_FRAME = 3,
}

/** memory_management_control_operation of H.264, Table 7-9. */
export enum MmcoOpcode {
  MMCO_END = 0,
  MMCO_SHORT2UNUSED = 1,
  MMCO_LONG2UNUSED = 2,
  MMCO_SHORT2LONG = 3,
  MMCO_SET_MAX_LONG = 4,
  MMCO_RESET = 5,
  MMCO_LONG = 6,
}

/** slice_type of H.265, Table 7-7. */
export enum HevcSliceType {
  HEVC_SLICE_B = 0,
  HEVC_SLICE_P = 1,
  HEVC_SLICE_I = 2,
}
