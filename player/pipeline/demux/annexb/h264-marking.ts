import type { Logger } from "#logging";
import type { BitReader } from "#player/base";
import type { H264Pps, H264Sps } from "../../codecs/shared/records.ts";
import type { H264SliceHeader } from "./h264-slice-header.ts";
import { MmcoOpcode, PictureStructure, PictureType } from "./picture-types.ts";
import { TAG } from "./slice.ts";

const MAX_OPERATIONS = 66;
const MAX_LOG2_DENOMINATOR = 7;
/** modification_of_pic_nums_idc. */
const END_OF_MODIFICATIONS = 3;

const { AV_PICTURE_TYPE_B, AV_PICTURE_TYPE_P } = PictureType;

/**
 * Reads on from the picture order to the marking of reference pictures (Rec. ITU-T H.264, 7.3.3),
 * which may make later pictures count from 0. Answers nothing for a slice that can't be right.
 */
export function resetsMemory(
  logger: Logger,
  reader: BitReader,
  { pict_type, picture_structure }: H264SliceHeader,
  sps: H264Sps,
  pps: H264Pps,
): boolean | undefined {
  const type: PictureType = pict_type & 3; // SP reads like P, SI like I.
  if (pps.redundant_pic_cnt_present) reader.readUe();
  if (type === AV_PICTURE_TYPE_B) reader.skipBits(1); // direct_spatial_mv_pred_flag

  if (type === AV_PICTURE_TYPE_P || type === AV_PICTURE_TYPE_B) {
    const isFrame = picture_structure === PictureStructure.AV_PICTURE_STRUCTURE_FRAME;
    const counts = readReferenceCounts(logger, reader, type, pps, isFrame ? 15 : 31);
    if (!counts) return undefined;
    for (const count of counts) {
      if (!skipListModification(logger, reader, count)) return undefined;
    }
    const isWeighted =
      type === AV_PICTURE_TYPE_P ? pps.weighted_pred === 1 : pps.weighted_bipred_idc === 1;
    if (isWeighted) skipWeights(logger, reader, counts, sps.chroma_format_idc !== 0);
  }
  return readMarking(logger, reader);
}

/** One count for each list of references. */
function readReferenceCounts(
  logger: Logger,
  reader: BitReader,
  type: PictureType,
  pps: H264Pps,
  max: number,
): number[] | undefined {
  const isB = type === AV_PICTURE_TYPE_B;
  let [first, second] = pps.ref_count;
  if (reader.readFlag()) {
    first = reader.readUe() + 1;
    second = isB ? reader.readUe() + 1 : 1;
  }
  if (first - 1 > max || (isB && second - 1 > max)) {
    const text = "reference overflow %u > %u or %u > %u\n";
    logger.i(TAG, text, first - 1, max, second - 1, max);
    return undefined;
  }
  if (second - 1 > max) logger.i(TAG, "reference overflow %u > %u \n", second - 1, max);
  return isB ? [first, second] : [first];
}

/** ref_pic_list_modification(), 7.3.3.1, for one list. */
function skipListModification(logger: Logger, reader: BitReader, count: number): boolean {
  if (!reader.readFlag()) return true;
  for (let entry = 0; ; entry++) {
    const operation = reader.readUe();
    if (operation === END_OF_MODIFICATIONS) return true;
    if (entry >= count) {
      logger.i(TAG, "reference count %d overflow\n", count);
      return false;
    }
    if (operation > END_OF_MODIFICATIONS) {
      logger.i(TAG, "illegal reordering_of_pic_nums_idc %d\n", operation);
      return false;
    }
    reader.readUe();
  }
}

/** pred_weight_table(), 7.3.3.2. */
function skipWeights(
  logger: Logger,
  reader: BitReader,
  counts: number[],
  hasChroma: boolean,
): void {
  for (const plane of hasChroma ? ["luma", "chroma"] : ["luma"]) {
    if (reader.readUe() > MAX_LOG2_DENOMINATOR) {
      logger.i(TAG, `${plane}_log2_weight_denom %d is out of range\n`);
    }
  }
  for (const count of counts) {
    for (let entry = 0; entry < count; entry++) {
      if (reader.readFlag()) skipSes(reader, 2);
      if (hasChroma && reader.readFlag()) skipSes(reader, 4);
    }
  }
}

function skipSes(reader: BitReader, count: number): void {
  for (let i = 0; i < count; i++) reader.readSe();
}

/** dec_ref_pic_marking(), 7.3.3.3, of a picture that is no IDR picture. */
function readMarking(logger: Logger, reader: BitReader): boolean | undefined {
  if (!reader.readFlag()) return false;
  for (let i = 0; i < MAX_OPERATIONS; i++) {
    const operation = reader.readUe();
    if (operation > MmcoOpcode.MMCO_LONG) {
      logger.i(TAG, `illegal memory management control operation ${operation}`);
      return undefined;
    }
    if (operation === MmcoOpcode.MMCO_END) return false;
    if (operation === MmcoOpcode.MMCO_RESET) return true;
    reader.readUe();
    if (operation === MmcoOpcode.MMCO_SHORT2LONG) reader.readUe();
  }
  return false;
}
