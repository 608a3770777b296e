import type { Logger } from "#logging";
import { concatBytes } from "#player/base";
import { CONFIG_LOG_TAG } from "../shared/config-parts.ts";
import type { Av1ObuContext, Av1SequenceHeader } from "../shared/records.ts";
import { Av1ObuType } from "../shared/unit-types.ts";
import { Av1ObuParser } from "./obu.ts";

/** Bytes in front of the units. */
const FIXED_SIZE = 4;
const DPB_SIZE = 8;

/** An AV1CodecConfigurationRecord: AV1 Codec ISO Media File Format Binding, 2.3.3. */
export function parseAV1C(logger: Logger, record: Uint8Array, context: Av1ObuContext) {
  logger.i(CONFIG_LOG_TAG, "parse av1c");
  const [first] = Av1ObuParser.parseOBU(record.subarray(FIXED_SIZE), context);
  return {
    marker: record[0] >> 7,
    version: record[0] & 0x7f,
    seq_profile: record[1] >> 5,
    seq_level_idx_0: record[1] & 0x1f,
    seq_tier_0: record[2] >> 7,
    high_bitdepth: (record[2] >> 6) & 1,
    twelve_bit: (record[2] >> 5) & 1,
    monochrome: (record[2] >> 4) & 1,
    chroma_subsampling_x: (record[2] >> 3) & 1,
    chroma_subsampling_y: (record[2] >> 2) & 1,
    chroma_sample_position: record[2] & 3,
    initial_presentation_delay_present: (record[3] >> 4) & 1,
    /** The sequence header, when the record's units begin with one. */
    sh: first?.content && "seq_profile" in first.content ? first.content : undefined,
  };
}

export function generateAV1C(logger: Logger, header: Av1SequenceHeader): Uint8Array {
  logger.i(CONFIG_LOG_TAG, "generate av1c");
  const fixed = Uint8Array.of(
    0x81, // Marker and version
    (header.seq_profile << 5) | header.seq_level_idx_0,
    (header.seq_tier_0 << 7) |
      (header.high_bitdepth << 6) |
      (header.twelve_bit << 5) |
      (header.monochrome << 4) |
      (header.chroma_subsampling_x << 3) |
      (header.chroma_subsampling_y << 2) |
      header.chroma_sample_position,
    0, // No initial presentation delay
  );
  const unitHeader = Uint8Array.of(Av1ObuType.AV1_OBU_SEQUENCE_HEADER << 3);
  return concatBytes([fixed, unitHeader, header.data]);
}

export function getDPBLenAV1(): number {
  return DPB_SIZE;
}
