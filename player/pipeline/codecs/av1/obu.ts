import { createBitReader } from "#player/base";
import type { Av1FrameInfo, Av1Obu, Av1ObuContext, Av1SequenceHeader } from "../shared/records.ts";
import { Av1FrameType, Av1ObuType } from "../shared/unit-types.ts";
import { Av1SequenceHeaderParser } from "./sequence-header.ts";

/** The open bitstream units of the AV1 specification, 5.3. */
export const Av1ObuParser = {
  createCtx(): Av1ObuContext {
    return {};
  },

  /** The units of a sample or of a configuration record; their bytes are views. */
  parseOBU(bytes: Uint8Array, context: Av1ObuContext): Av1Obu[] {
    const units: Av1Obu[] = [];
    for (let at = 0; at < bytes.length; ) {
      const unit = readUnit(bytes.subarray(at), context);
      units.push(unit);
      at += unit.data.length;
    }
    return units;
  },
};

/** The unit at the start of the bytes, which are not empty. */
function readUnit(bytes: Uint8Array, context: Av1ObuContext): Av1Obu {
  const reader = createBitReader(bytes);
  const unit: Av1Obu = {
    obu_forbidden_bit: reader.readBits(1),
    obu_type: reader.readBits(4),
    obu_extension_flag: reader.readBits(1),
    obu_has_size_field: reader.readBits(1),
    data: bytes,
  };
  reader.readBits(1); // obu_reserved_1bit
  if (unit.obu_extension_flag) {
    unit.temporal_id = reader.readBits(3);
    unit.spatial_id = reader.readBits(2);
    reader.readBits(3); // extension_header_reserved_3bits
  }
  if (unit.obu_has_size_field) {
    const size = reader.readLeb128();
    unit.data = bytes.subarray(0, reader.byteIndex + size);
  }
  unit.content = readContent(unit, unit.data.subarray(reader.byteIndex), context);
  return unit;
}

function readContent(
  { obu_type: type }: Av1Obu,
  payload: Uint8Array,
  context: Av1ObuContext,
): Av1SequenceHeader | Av1FrameInfo | undefined {
  if (type === Av1ObuType.AV1_OBU_SEQUENCE_HEADER) {
    context.sh = Av1SequenceHeaderParser.parse(payload);
    return context.sh;
  }
  if (type === Av1ObuType.AV1_OBU_FRAME_HEADER || type === Av1ObuType.AV1_OBU_FRAME) {
    context.frame = { keyframe: isKeyFrame(payload, context.sh) };
    return context.frame;
  }
  return undefined;
}

/** Reads the start of uncompressed_header(), 5.9.2. */
function isKeyFrame(payload: Uint8Array, sequenceHeader?: Av1SequenceHeader): boolean {
  if (!sequenceHeader) return false;
  if (sequenceHeader.reduced_still_picture_header) return true;
  const reader = createBitReader(payload);
  const showsExistingFrame = reader.readFlag();
  return !showsExistingFrame && reader.readBits(2) === Av1FrameType.KEY_FRAME;
}
