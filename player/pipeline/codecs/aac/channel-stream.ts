import type { BitReader } from "#player/base";
import { longWindowBands, maxPredictedBands, shortWindowBands } from "./bands.ts";
import { AacHuffman, linesPerCodeword } from "./huffman.ts";
import { AacObjectType } from "./object-types.ts";

export const TAG = "aac-raw-block";

export enum WindowSequence {
  ONLY_LONG_SEQUENCE = 0,
  LONG_START_SEQUENCE = 1,
  EIGHT_SHORT_SEQUENCE = 2,
  LONG_STOP_SEQUENCE = 3,
}

/** Codebook numbers that stand for something else than coded lines. */
const ZERO_BAND = 0;
const RESERVED_BAND = 12;
const NOISE_BAND = 13;
const INTENSITY_BANDS = [14, 15];

const MAX_LTP_BANDS = 40;

/** Bits of an adjustment's location in the gain control data, by window. */
const locationBits: Record<WindowSequence, number[]> = {
  [WindowSequence.ONLY_LONG_SEQUENCE]: [5],
  [WindowSequence.LONG_START_SEQUENCE]: [4, 2],
  [WindowSequence.EIGHT_SHORT_SEQUENCE]: [2, 2, 2, 2, 2, 2, 2, 2],
  [WindowSequence.LONG_STOP_SEQUENCE]: [4, 5],
};

/** What the walk through a frame remembers. Fields have the names of ISO/IEC 14496-3. */
export interface FrameContext {
  sampling_frequency_index: number;
  aot: number;
  ics: ChannelInfo;
}

export class ChannelInfo {
  window_sequence: WindowSequence = WindowSequence.ONLY_LONG_SEQUENCE;
  num_windows = 1;
  max_sfb = 0;
  /** Windows in each group. */
  window_group_length = [1];
  /** The bands' first lines, and the end of the last. */
  swb_offset: readonly number[] = [0];
  predictor_present = false;
}

/** Reads ics_info into the context. */
export function readChannelInfo(reader: BitReader, context: FrameContext): void {
  const { sampling_frequency_index: rate, aot } = context;
  if (reader.readFlag()) throw new Error(`${TAG}, Reserved bit set.`);
  const ics = new ChannelInfo();
  context.ics = ics;
  ics.window_sequence = reader.readBits(2);
  reader.skipBits(1); // window_shape
  const isShort = ics.window_sequence === WindowSequence.EIGHT_SHORT_SEQUENCE;
  const bands = (isShort ? shortWindowBands : longWindowBands).at(rate);
  if (!bands) throw new Error(`invalid sampling index:${rate}`);
  ics.swb_offset = bands;
  if (isShort) {
    ics.max_sfb = reader.readBits(4);
    ics.num_windows = 8;
    for (let window = 1; window < 8; window++) {
      if (reader.readFlag()) ics.window_group_length[ics.window_group_length.length - 1]++;
      else ics.window_group_length.push(1);
    }
  } else {
    ics.max_sfb = reader.readBits(6);
    ics.predictor_present = reader.readFlag();
    if (ics.predictor_present) skipPrediction(reader, ics, aot, rate);
  }
  const count = bands.length - 1;
  if (ics.max_sfb > count) {
    throw new Error(
      `Number of scalefactor bands in group (${ics.max_sfb}) exceeds limit (${count}).`,
    );
  }
}

function skipPrediction(reader: BitReader, ics: ChannelInfo, aot: number, rate: number): void {
  if (aot === AacObjectType.AOT_AAC_LC) throw new Error("Prediction is not allowed in AAC-LC.");
  if (aot !== AacObjectType.AOT_AAC_MAIN) {
    skipLongTermPrediction(reader, ics);
    return;
  }
  if (reader.readFlag()) {
    const group = reader.readBits(5);
    if (group === 0 || group > 30) throw new Error("Invalid Predictor Reset Group.");
  }
  reader.skipBits(Math.min(ics.max_sfb, maxPredictedBands[rate]));
}

export function skipLongTermPrediction(reader: BitReader, { max_sfb }: ChannelInfo): void {
  if (reader.readFlag()) reader.skipBits(11 + 3 + Math.min(max_sfb, MAX_LTP_BANDS));
}

/**
 * Moves past an individual_channel_stream. Answers the codebook of each band, group by group.
 */
export function skipChannelStream(
  reader: BitReader,
  context: FrameContext,
  hasCommonWindow: boolean,
): number[][] {
  reader.skipBits(8); // global_gain
  if (!hasCommonWindow) readChannelInfo(reader, context);
  const { ics, aot } = context;
  const isShort = ics.window_sequence === WindowSequence.EIGHT_SHORT_SEQUENCE;
  const bandTypes = ics.window_group_length.map(() => readSections(reader, ics, isShort));
  skipScaleFactors(reader, bandTypes);
  if (reader.readFlag()) {
    if (isShort) {
      throw new Error(`${TAG} error Pulse tool not allowed in eight short sequence.`);
    }
    skipPulses(reader, ics);
  }
  if (reader.readFlag()) skipNoiseShaping(reader, ics, isShort, aot);
  if (reader.readFlag()) skipGainControl(reader, ics);
  skipSpectrum(reader, ics, bandTypes);
  return bandTypes;
}

function readSections(reader: BitReader, { max_sfb }: ChannelInfo, isShort: boolean): number[] {
  const lengthBits = isShort ? 3 : 5;
  const more = (1 << lengthBits) - 1;
  const bandTypes: number[] = [];
  while (bandTypes.length < max_sfb) {
    const bandType = reader.readBits(4);
    if (bandType === RESERVED_BAND) throw new Error(`${TAG} invalid band type`);
    let end = bandTypes.length;
    let increment = more;
    while (increment === more) {
      if (reader.bitsLeft() < lengthBits) {
        throw new Error(
          `${TAG} decode_band_types: Input buffer exhausted before END element found`,
        );
      }
      increment = reader.readBits(lengthBits);
      end += increment;
    }
    if (end > max_sfb) {
      throw new Error(`${TAG} Number of bands(${end}) exceeds limit(${max_sfb}).`);
    }
    while (bandTypes.length < end) bandTypes.push(bandType);
  }
  return bandTypes;
}

function skipScaleFactors(reader: BitReader, bandTypes: number[][]): void {
  let hasNoise = false;
  for (const bandType of bandTypes.flat()) {
    if (bandType === ZERO_BAND) continue;
    if (bandType === NOISE_BAND && !hasNoise) {
      hasNoise = true;
      reader.skipBits(9);
    } else {
      AacHuffman.decodeScaleFactor(reader);
    }
  }
}

function skipPulses(reader: BitReader, { swb_offset }: ChannelInfo): void {
  const corrupt = `${TAG} Pulse data corrupt or invalid`;
  const count = reader.readBits(2) + 1;
  const band = reader.readBits(6);
  if (band >= swb_offset.length - 1) throw new Error(corrupt);
  let position = swb_offset[band];
  for (let i = 0; i < count; i++) {
    position += reader.readBits(5);
    if (position >= swb_offset[swb_offset.length - 1]) throw new Error(corrupt);
    reader.skipBits(4); // amplitude
  }
}

/** Temporal noise shaping. */
function skipNoiseShaping(
  reader: BitReader,
  { num_windows }: ChannelInfo,
  isShort: boolean,
  aot: number,
): void {
  const maxLongOrder = aot === AacObjectType.AOT_AAC_MAIN ? 20 : 12;
  const maxOrder = isShort ? 7 : maxLongOrder;
  for (let window = 0; window < num_windows; window++) {
    const filters = reader.readBits(isShort ? 1 : 2);
    if (filters === 0) continue;
    const resolution = reader.readBits(1);
    for (let filter = 0; filter < filters; filter++) {
      reader.skipBits(isShort ? 4 : 6); // length
      const order = reader.readBits(isShort ? 3 : 5);
      if (order > maxOrder) throw new Error(`${TAG} tns order: ${order} > ${maxOrder}`);
      if (order === 0) continue;
      reader.skipBits(1); // direction
      const compression = reader.readBits(1);
      reader.skipBits(order * (resolution + 3 - compression));
    }
  }
}

function skipGainControl(reader: BitReader, { window_sequence }: ChannelInfo): void {
  const bands = reader.readBits(2);
  for (let band = 0; band < bands; band++) {
    for (const bits of locationBits[window_sequence]) {
      const adjustments = reader.readBits(3);
      reader.skipBits(adjustments * (4 + bits));
    }
  }
}

const scratch = new Int32Array(4);

function skipSpectrum(reader: BitReader, ics: ChannelInfo, bandTypes: number[][]): void {
  const { window_group_length, swb_offset } = ics;
  bandTypes.forEach((bands, group) => {
    bands.forEach((bandType, band) => {
      if (bandType === ZERO_BAND || bandType === NOISE_BAND) return;
      if (INTENSITY_BANDS.includes(bandType)) return;
      const lines = (swb_offset[band + 1] - swb_offset[band]) * window_group_length[group];
      for (let line = 0; line < lines; line += linesPerCodeword(bandType)) {
        AacHuffman.decodeSpectralData(reader, bandType, scratch);
      }
    });
  });
}
