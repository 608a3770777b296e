import type { Logger } from "#logging";
import { type BitReader, createBitReader, removeEmulationPrevention } from "#player/base";
import { readUntilDamage } from "../shared/read-until-damage.ts";
import type { HevcVps } from "../shared/records.ts";
import { readTickRate } from "../shared/tick-rate.ts";
import { HevcPtlParser } from "./ptl.ts";

const TAG = "vps-parser";

/** Rec. ITU-T H.265, 7.3.2.1, up to the timing information. */
export const HevcVpsParser = {
  /** Takes the whole NAL unit. */
  parse(logger: Logger, nal: Uint8Array): HevcVps {
    const vps = { vps_id: 0, fps: 0, ptl: HevcPtlParser.getPTL(), data: nal.slice() };
    readUntilDamage(() => {
      const complaint = readVps(createBitReader(removeEmulationPrevention(nal)), vps);
      if (complaint) logger.i(TAG, complaint);
    });
    return vps;
  },
};

/** Answers what is wrong with the set, if it is worth a message. */
function readVps(reader: BitReader, vps: HevcVps): string | undefined {
  reader.skipBits(16); // NAL unit header
  vps.vps_id = reader.readBits(4);
  if (reader.readBits(2) !== 3) return "vps_reserved_three_2bits is not three";
  reader.skipBits(6); // vps_max_layers_minus1
  const subLayerCount = reader.readBits(3) + 1;
  reader.skipBits(1); // vps_temporal_id_nesting_flag
  if (reader.readBits(16) !== 0xffff) return "vps_reserved_ffff_16bits is not 0xffff";
  if (subLayerCount > 7) return `vps_max_sub_layers out of range: ${subLayerCount}`;
  if (!HevcPtlParser.parsePTL(reader, vps.ptl, subLayerCount)) return undefined;

  const hasOrderingOfEach = reader.readFlag();
  for (let i = hasOrderingOfEach ? 0 : subLayerCount - 1; i < subLayerCount; i++) {
    reader.readUe(); // vps_max_dec_pic_buffering_minus1
    reader.readUe(); // vps_max_num_reorder_pics
    reader.readUe(); // vps_max_latency_increase_plus1
  }
  const layerIds = reader.readBits(6) + 1;
  const layerSetCount = reader.readUe() + 1;
  const layerFlags = (layerSetCount - 1) * layerIds;
  if (layerSetCount < 1 || layerSetCount > 1024 || layerFlags > reader.bitsLeft()) {
    return "too many layer_id_included_flags";
  }
  reader.skipBits(layerFlags);
  if (reader.readFlag()) vps.fps = readTickRate(reader);
  return undefined;
}
