import type { PictureStructure, PictureType } from "./picture-types.ts";

/** The part of slice_header() that is there in all slices: Rec. ITU-T H.264, 7.3.3. */
export interface H264SliceHeader {
  isIdr: boolean;
  isReference: boolean;
  first_mb_in_slice: number;
  pict_type: PictureType;
  frame_num: number;
  picture_structure: PictureStructure;
  poc_lsb: number;
  delta_poc_bottom: number;
  delta_poc: [number, number];
}
