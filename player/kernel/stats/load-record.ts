import type { CodecType, TrackType } from "#player/base";
import type { ParsingDataPayload, RawDataPayload } from "#player/pipeline";
import type { MediaInfo } from "../bus/media-info.ts";

/** The arrival of received bytes. */
export interface ChunkArrival {
  /** The response is handed on while it arrives. */
  progress?: boolean;
  byteLength: number;
  /** ms since the chunk before, or since the request. */
  timeCost: number;
  /** The page's clock. */
  ts: number;
}

/** One stream that a core opened: the address of a level from a start position on. */
export interface StreamLoad {
  index: number;
  /** Seconds. */
  startPos: number;
  url: string;
  bitrate: number;
  qualityType: string;
  /** Bytes. */
  traffic: number;
  /** ms. */
  loadTimeCost: number;
  keyFrame: number;
  /** kbit/s. */
  videoDataRate: number;
  audioDataRate: number;
  /** Bytes a second. */
  speed: number;
  vCodecType: CodecType;
  segments: { type: TrackType; duration: number; byteLength: number }[];
  mediaInfo?: MediaInfo;
}

/** Counts the bytes and the media time that arrive for one source. */
export declare class LoadRecord {
  /** Bytes of a progressive source; 0 while unknown. */
  contentLen: number;
  /** Bytes of everything received. */
  readonly traffic: number;
  /** Bytes a second. */
  readonly speed: number;
  readonly smoothedDownloadSpeed: number;
  readonly trafficGroupedByVCodecType: Record<string, number>;
  readonly trafficGroupedByLevel: Record<string, number>;
  readonly currentLoad: StreamLoad | undefined;
  readonly streams: readonly StreamLoad[];
  /** Media time in ms: remuxed, filled in and dropped, of either track. */
  readonly muxA: number;
  readonly muxV: number;
  readonly fillA: number;
  readonly fillV: number;
  readonly droppedA: number;
  readonly droppedV: number;

  onStreamOpen(startPos: number, url: string, bitrate: number, qualityType: string): void;
  onMediaInfo(info: MediaInfo): void;
  onDataReceive(chunk: ChunkArrival): void;
  onParsing(payload: Pick<ParsingDataPayload, "segments">): void;
  onRaw(payload: RawDataPayload): void;
  setRTCStats(stats: {
    totalReceive: number;
    audioDataRate: number;
    videoDataRate: number;
    speed: number;
    key: number;
  }): void;
  downloadInfoByRange(rangeMs?: number): { size: number; timeCost: number };
}
