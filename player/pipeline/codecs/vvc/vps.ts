import type { VvcVps } from "../shared/records.ts";

/** Rec. ITU-T H.266, 7.3.2.3: only the id matters here. Takes the whole NAL unit. */
export function parseVvcVps(nal: Uint8Array): VvcVps {
  return { vps_id: nal[2] >> 4, data: nal.slice() };
}
