import { DemuxerType } from "#player/base";
import type { DemuxerClass } from "../contracts.ts";
import { RawDemuxer } from "./annexb/raw-demuxer.ts";
import { FlvDemuxer } from "./flv/flv-demuxer.ts";
import { IvfDemuxer } from "./ivf/ivf-demuxer.ts";
import { Mp4Demuxer } from "./mp4/mp4-demuxer.ts";
import { TsDemuxer } from "./ts/ts-demuxer.ts";

export interface DemuxerKind {
  type: DemuxerType;
  demuxer: DemuxerClass;
}

/** The kinds of sources, in the order in which their first bytes are tried: FLV, MP4, IVF, TS, raw. */
export const demuxerKinds: DemuxerKind[] = [
  { type: DemuxerType.FLV, demuxer: FlvDemuxer },
  { type: DemuxerType.MP4, demuxer: Mp4Demuxer },
  { type: DemuxerType.IVF, demuxer: IvfDemuxer },
  { type: DemuxerType.TS, demuxer: TsDemuxer },
  { type: DemuxerType.RAW, demuxer: RawDemuxer },
];
