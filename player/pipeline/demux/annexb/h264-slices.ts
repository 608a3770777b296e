import type { Logger } from "#logging";
import { type BitReader, createBitReader, removeEmulationPrevention } from "#player/base";
import { MAX_DPB_SIZE } from "../../codecs/shared/config-parts.ts";
import type { H264ParamSets, H264Pps, H264Sps } from "../../codecs/shared/records.ts";
import { H264NalType } from "../../codecs/shared/unit-types.ts";
import { resetsMemory } from "./h264-marking.ts";
import type { H264SliceHeader } from "./h264-slice-header.ts";
import { PictureStructure, PictureType } from "./picture-types.ts";
import { findPocMsb, type Slice, unlessDamaged } from "./slice.ts";

/** More than the longest header: 64 weights for prediction take most of it. */
const MAX_HEADER_SIZE = 2048;
/** num_ref_frames_in_pic_order_cnt_cycle. */
const MAX_CYCLE_LENGTH = 255;

/** By slice_type modulo 5. */
const pictureTypes = [
  PictureType.AV_PICTURE_TYPE_P,
  PictureType.AV_PICTURE_TYPE_B,
  PictureType.AV_PICTURE_TYPE_I,
  PictureType.AV_PICTURE_TYPE_SP,
  PictureType.AV_PICTURE_TYPE_SI,
];

const { AV_PICTURE_STRUCTURE_FRAME, AV_PICTURE_STRUCTURE_TOP_FIELD } = PictureStructure;
const { AV_PICTURE_STRUCTURE_BOTTOM_FIELD } = PictureStructure;

/** What a picture leaves for the order counts of the next. */
interface PreviousPicture {
  frame_num: number;
  frame_num_offset: number;
  poc_msb: number;
  poc_lsb: number;
}

/** The slices of the picture that is coming in. */
interface PictureSlices {
  header: H264SliceHeader;
  slice: Slice;
  /** The `first_mb_in_slice` of each. */
  starts: Set<number>;
  /** Both fields of the frame came. */
  isPaired: boolean;
}

const noPicture: PreviousPicture = { frame_num: 0, frame_num_offset: 0, poc_msb: 0, poc_lsb: 0 };

/** Reads the slice headers of one stream, in its order, as far as that takes to order pictures. */
export class H264SliceReader {
  private previous = noPicture;
  /** Of the picture that started the group. */
  private firstPoc = 0;
  /** Since the group started. */
  private pictureCount = 0;
  private last: PictureSlices | undefined;

  constructor(
    private readonly logger: Logger,
    private readonly sets: H264ParamSets,
  ) {}

  /** Fails when the slice names parameter sets that never came. */
  read(unit: Uint8Array): Slice | undefined {
    return unlessDamaged(this.logger, () => this.readSlice(unit));
  }

  private readSlice(unit: Uint8Array): Slice | undefined {
    const start = removeEmulationPrevention(unit.subarray(0, MAX_HEADER_SIZE));
    const reader = createBitReader(start);
    reader.skipBits(8); // NAL unit header
    const first_mb_in_slice = reader.readUe();
    const pict_type = pictureTypes[reader.readUe() % 5];
    const pps = this.sets.ppsList[reader.readUe()];
    const sps = pps && this.sets.spsList[pps.sps_id];
    if (!pps || !sps) throw new Error("raw nal slice error. sps/pps undefined");
    this.sets.pps = pps;
    this.sets.sps = sps;
    const isIdr = (unit[0] & 0x1f) === H264NalType.H264_NAL_IDR_SLICE;
    const isReference = (unit[0] & 0x60) > 0;
    const header: H264SliceHeader = {
      isIdr,
      isReference,
      first_mb_in_slice,
      pict_type,
      ...readOrder(reader, sps, pps, isIdr),
    };

    const { last } = this;
    if (last && belongsTo(last, header)) {
      last.starts.add(first_mb_in_slice);
      return { ...last.slice, startsPicture: false };
    }
    const isSecondField = last !== undefined && completes(last, header, this.previous.frame_num);
    const order = countPicture(header, sps, isIdr ? noPicture : this.previous);
    const isReset =
      isReference && !isIdr ? resetsMemory(this.logger, reader, header, sps, pps) : false;
    if (isReset === undefined) return undefined;
    this.previous = isReset ? afterReset(header, order) : order.next;
    const starts = new Set([first_mb_in_slice]);
    if (isSecondField && !isReset) {
      const slice = { ...last.slice, startsPicture: false };
      this.last = { header, slice, starts, isPaired: true };
      return slice;
    }

    const poc = isReset ? 0 : order.poc;
    // A stream may begin at a picture that is none of these.
    const startsGroup = isIdr || isReset || !last;
    if (startsGroup) {
      this.firstPoc = poc;
      this.pictureCount = 0;
    }
    const isIntraOnly = sps.ref_frame_count <= 1 && pps.ref_count[0] <= 1;
    // Where a stream is cut, its first picture must do as a key picture.
    const canBeKey = isIntraOnly || !last;
    const slice: Slice = {
      startsPicture: true,
      startsGroup,
      key: isIdr || (canBeKey && pict_type === PictureType.AV_PICTURE_TYPE_I),
      poc,
      // Type 2 is for pictures that are shown as they are decoded, and skips some counts.
      orderCount: sps.pic_order_cnt_type === 2 ? this.pictureCount : poc - this.firstPoc,
      maxReordering: Math.min(sps.ref_frame_count, MAX_DPB_SIZE),
    };
    this.pictureCount++;
    this.last = { header, slice, starts, isPaired: false };
    return slice;
  }
}

function readOrder(reader: BitReader, sps: H264Sps, pps: H264Pps, isIdr: boolean) {
  const frame_num = reader.readBits(sps.log2_max_frame_num);
  let picture_structure = AV_PICTURE_STRUCTURE_FRAME;
  if (!sps.frame_mbs_only_flag && reader.readFlag()) {
    picture_structure = reader.readFlag()
      ? AV_PICTURE_STRUCTURE_BOTTOM_FIELD
      : AV_PICTURE_STRUCTURE_TOP_FIELD;
  }
  if (isIdr) reader.readUe(); // idr_pic_id
  const hasBottomDelta =
    pps.pic_order_present === 1 && picture_structure === AV_PICTURE_STRUCTURE_FRAME;
  let poc_lsb = 0;
  let delta_poc_bottom = 0;
  const delta_poc: [number, number] = [0, 0];
  if (sps.pic_order_cnt_type === 0) {
    poc_lsb = reader.readBits(sps.log2_max_poc_lsb);
    if (hasBottomDelta) delta_poc_bottom = reader.readSe();
  } else if (sps.pic_order_cnt_type === 1 && !sps.delta_pic_order_always_zero_flag) {
    delta_poc[0] = reader.readSe();
    if (hasBottomDelta) delta_poc[1] = reader.readSe();
  }
  return { frame_num, picture_structure, poc_lsb, delta_poc_bottom, delta_poc };
}

/** The slices of a picture may come in any order, but none begins where another does. */
function belongsTo({ header, starts }: PictureSlices, next: H264SliceHeader): boolean {
  return (
    !starts.has(next.first_mb_in_slice) &&
    next.isIdr === header.isIdr &&
    next.frame_num === header.frame_num &&
    next.poc_lsb === header.poc_lsb &&
    next.picture_structure === header.picture_structure
  );
}

/** Whether the second field of a frame comes. `frame_num` is the first one's, or 0 after a reset. */
function completes(
  { header, isPaired }: PictureSlices,
  next: H264SliceHeader,
  frame_num: number,
): boolean {
  const structures = new Set([header.picture_structure, next.picture_structure]);
  const areBothFields = structures.size === 2 && !structures.has(AV_PICTURE_STRUCTURE_FRAME);
  return areBothFields && !isPaired && !next.isIdr && next.frame_num === frame_num;
}

/** Picture order counts: 8.2.1. */
function countPicture(header: H264SliceHeader, sps: H264Sps, previous: PreviousPicture) {
  const { frame_num, poc_lsb, isReference, picture_structure } = header;
  const isFrame = picture_structure === AV_PICTURE_STRUCTURE_FRAME;
  const hasRunOver = frame_num < previous.frame_num;
  const frame_num_offset =
    previous.frame_num_offset + (hasRunOver ? 2 ** sps.log2_max_frame_num : 0);
  const next = { ...previous, frame_num, frame_num_offset };
  let top: number;
  let bottom: number;
  if (sps.pic_order_cnt_type === 0) {
    const poc_msb = findPocMsb(poc_lsb, 2 ** sps.log2_max_poc_lsb, {
      msb: previous.poc_msb,
      lsb: previous.poc_lsb,
    });
    if (isReference) Object.assign(next, { poc_msb, poc_lsb });
    top = poc_msb + poc_lsb;
    bottom = isFrame ? top + header.delta_poc_bottom : top;
  } else if (sps.pic_order_cnt_type === 1) {
    top = expectedCount(sps, frame_num_offset + frame_num, isReference) + header.delta_poc[0];
    bottom = top + sps.offset_for_top_to_bottom_field + (isFrame ? header.delta_poc[1] : 0);
  } else {
    top = 2 * (frame_num_offset + frame_num) - (isReference ? 0 : 1);
    bottom = top;
  }
  let poc = Math.min(top, bottom);
  if (picture_structure === AV_PICTURE_STRUCTURE_TOP_FIELD) poc = top;
  if (picture_structure === AV_PICTURE_STRUCTURE_BOTTOM_FIELD) poc = bottom;
  return { top, poc, next };
}

/** 8.2.1: a picture that resets the memory counts as 0 once it is decoded. */
function afterReset(
  { picture_structure }: H264SliceHeader,
  { top, poc }: { top: number; poc: number },
): PreviousPicture {
  const isBottom = picture_structure === AV_PICTURE_STRUCTURE_BOTTOM_FIELD;
  return { ...noPicture, poc_lsb: isBottom ? 0 : top - poc };
}

/** expectedPicOrderCnt: 8.2.1.2. */
function expectedCount(sps: H264Sps, frameNumber: number, isReference: boolean): number {
  const offsets = sps.offset_for_ref_frame.slice(0, MAX_CYCLE_LENGTH);
  const offset = isReference ? 0 : sps.offset_for_non_ref_pic;
  const frames = offsets.length === 0 ? 0 : frameNumber - (isReference ? 0 : 1);
  if (frames <= 0) return offset;
  const cycles = Math.floor((frames - 1) / offsets.length);
  const begun = offsets.slice(0, ((frames - 1) % offsets.length) + 1);
  return cycles * sum(offsets) + sum(begun) + offset;
}

function sum(values: number[]): number {
  return values.reduce((total, value) => total + value, 0);
}
