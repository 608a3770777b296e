import type { DemuxerClass } from "../base/contracts.ts";
import type { DemuxerType } from "../vocab/enums.ts";

export interface DemuxerKind {
  type: DemuxerType;
  demuxer: DemuxerClass;
}

/** The kinds of sources, in the order in which their first bytes are tried: FLV, MP4, IVF, TS, raw. */
export const demuxerKinds: DemuxerKind[] = [];
