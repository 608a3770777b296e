import type { Logger } from "#logging";
import { type BitReader, createBitReader } from "#player/base";
import type { AacPrivData } from "../../records/samples.ts";
import {
  ChannelInfo,
  type FrameContext,
  readChannelInfo,
  skipChannelStream,
  skipLongTermPrediction,
  TAG,
} from "./channel-stream.ts";
import { AacHuffman } from "./huffman.ts";
import { AacObjectType } from "./object-types.ts";
import { readPrivateTrailer } from "./private-trailer.ts";

export enum AacElementId {
  ID_SCE = 0,
  ID_CPE = 1,
  ID_CCE = 2,
  ID_LFE = 3,
  ID_DSE = 4,
  ID_PCE = 5,
  ID_FIL = 6,
  ID_END = 7,
}

/**
 * Walks through a raw_data_block (ISO/IEC 14496-3, 4.4.2.1) for the private records in its fill
 * elements. Nothing says how long the other elements are, so they are decoded as far as their
 * length needs it. Throws on a syntax error.
 */
export const AacRawBlockParser = {
  decode(
    logger: Logger,
    frame: Uint8Array,
    samplingIndex: number,
    objectType: number,
    mode: boolean | "all",
  ): AacPrivData[] {
    const reader = createBitReader(frame);
    const context: FrameContext = {
      sampling_frequency_index: samplingIndex,
      aot: objectType,
      ics: new ChannelInfo(),
    };
    const found: AacPrivData[] = [];
    while (reader.bitsLeft() > 3) {
      const element: AacElementId = reader.readBits(3);
      if (element === AacElementId.ID_END) break;
      if (element === AacElementId.ID_FIL) {
        if (!skipFill(reader)) continue;
        const record = readPrivateTrailer(logger, frame, reader.byteIndex, mode);
        if (record) found.push(record);
      } else {
        skipElement(reader, context, element);
      }
    }
    return found;
  },
};

/** Answers whether the element had a payload. */
function skipFill(reader: BitReader): boolean {
  let count = reader.readBits(4);
  if (count === 15) count += reader.readBits(8) - 1;
  reader.skipBits(8 * count);
  return count > 0;
}

function skipElement(
  reader: BitReader,
  context: FrameContext,
  element: Exclude<AacElementId, AacElementId.ID_FIL | AacElementId.ID_END>,
): void {
  reader.skipBits(4); // element_instance_tag
  switch (element) {
    case AacElementId.ID_SCE:
    case AacElementId.ID_LFE:
      skipChannelStream(reader, context, false);
      break;
    case AacElementId.ID_CPE:
      skipChannelPair(reader, context);
      break;
    case AacElementId.ID_CCE:
      skipCouplingChannel(reader, context);
      break;
    case AacElementId.ID_DSE:
      skipDataStream(reader);
      break;
    case AacElementId.ID_PCE:
      skipProgramConfig(reader, context);
      break;
  }
}

function skipChannelPair(reader: BitReader, context: FrameContext): void {
  const hasCommonWindow = reader.readFlag();
  if (hasCommonWindow) {
    readChannelInfo(reader, context);
    const { ics, aot } = context;
    if (ics.predictor_present && aot !== AacObjectType.AOT_AAC_MAIN) {
      skipLongTermPrediction(reader, ics);
    }
    const midSide = reader.readBits(2);
    if (midSide === 3) throw new Error(`${TAG} "ms_present = 3 is reserved.`);
    if (midSide === 1) reader.skipBits(ics.window_group_length.length * ics.max_sfb);
  }
  skipChannelStream(reader, context, hasCommonWindow);
  skipChannelStream(reader, context, hasCommonWindow);
}

function skipCouplingChannel(reader: BitReader, context: FrameContext): void {
  const isIndependent = reader.readFlag();
  const targets = reader.readBits(3) + 1;
  let gainLists = 0;
  for (let i = 0; i < targets; i++) {
    gainLists++;
    const isPair = reader.readFlag();
    reader.skipBits(4); // cc_target_tag_select
    if (isPair && reader.readBits(2) === 3) gainLists++;
  }
  reader.skipBits(4); // domain, sign and scale
  const bands = skipChannelStream(reader, context, false).flat();
  const codedBands = bands.filter((bandType) => bandType !== 0).length;
  for (let list = 1; list < gainLists; list++) {
    const hasOneGain = isIndependent || reader.readFlag();
    for (let i = hasOneGain ? 1 : codedBands; i > 0; i--) AacHuffman.decodeScaleFactor(reader);
  }
}

function skipDataStream(reader: BitReader): void {
  const isAligned = reader.readFlag();
  let count = reader.readBits(8);
  if (count === 255) count += reader.readBits(8);
  if (isAligned) reader.byteAlign();
  if (reader.bitsLeft() < 8 * count) {
    throw new Error(
      `${TAG} skip_data_stream_element: Input buffer exhausted before END element found`,
    );
  }
  reader.skipBits(8 * count);
}

function skipProgramConfig(reader: BitReader, context: FrameContext): void {
  reader.skipBits(2); // object_type
  context.sampling_frequency_index = reader.readBits(4);
  const channels = reader.readBits(4) + reader.readBits(4) + reader.readBits(4);
  const lowFrequency = reader.readBits(2);
  const associatedData = reader.readBits(3);
  const coupling = reader.readBits(4);
  for (const mixdownBits of [4, 4, 3]) {
    if (reader.readFlag()) reader.skipBits(mixdownBits);
  }
  reader.skipBits(5 * (channels + coupling) + 4 * (lowFrequency + associatedData));
  reader.byteAlign();
  const commentBits = 8 * reader.readBits(8);
  if (reader.bitsLeft() < commentBits) {
    throw new Error("decode_pce: Input buffer exhausted before END element found");
  }
  reader.skipBits(commentBits);
}
