import { CodecType, TrackType } from "#player/base";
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

const MAX_CHUNKS = 201;
const MAX_STREAMS = 11;
const MAX_SEGMENTS = 200;

/** Weight of the newest chunk in the smoothed speed. */
const NEW_CHUNK_WEIGHT = 0.1;

/** Counts the bytes and the media time that arrive for one source. */
export class LoadRecord {
  /** Bytes of a progressive source; 0 while unknown. */
  contentLen = 0;
  /** Media time in ms: remuxed, filled in and dropped, of either track. */
  muxA = 0;
  muxV = 0;
  fillA = 0;
  fillV = 0;
  droppedA = 0;
  droppedV = 0;
  private received = 0;
  /** What a WebRTC connection said last. */
  private rtcReceived = 0;
  /** Newest first. */
  private readonly chunks: ChunkArrival[] = [];
  private readonly opened: StreamLoad[] = [];
  /** Bytes of streams that are no longer listed. */
  private readonly pastByCodec: Record<string, number> = {};
  private readonly pastByQuality: Record<string, number> = {};

  /** Bytes of everything received. */
  get traffic(): number {
    return this.received;
  }

  /** Oldest first. */
  get streams(): readonly StreamLoad[] {
    return this.opened;
  }

  get currentLoad(): StreamLoad | undefined {
    return this.opened.at(-1);
  }

  /** Bytes a second, over the last second. */
  get speed(): number {
    if (this.chunks.length === 0) return this.currentLoad?.speed ?? 0;
    const { size, timeCost } = this.downloadInfoByRange();
    return speedOf(size, timeCost);
  }

  /** Bytes a second: of the last whole response, or of the stream that arrives. */
  get smoothedDownloadSpeed(): number {
    // Clocks are coarse: chunks that come together seem to take no time, which is no speed.
    const timed = this.chunks.filter(({ timeCost }) => timeCost > 0);
    const [newest] = timed;
    if (!newest) return 0;
    if (!newest.progress) return (newest.byteLength / newest.timeCost) * 1000;
    const rates = timed.map(({ byteLength, timeCost }) => byteLength / timeCost);
    return (
      1000 *
      rates.reduceRight(
        (smoothed, rate) => NEW_CHUNK_WEIGHT * rate + (1 - NEW_CHUNK_WEIGHT) * smoothed,
      )
    );
  }

  get trafficGroupedByVCodecType(): Record<string, number> {
    return this.groupTraffic(this.pastByCodec, ({ vCodecType }) => vCodecType);
  }

  get trafficGroupedByLevel(): Record<string, number> {
    return this.groupTraffic(this.pastByQuality, ({ qualityType }) => qualityType || "unknown");
  }

  onStreamOpen(startPos: number, url: string, bitrate: number, qualityType: string): void {
    const index = (this.currentLoad?.index ?? -1) + 1;
    this.opened.push({
      index,
      startPos,
      url,
      bitrate,
      qualityType,
      traffic: 0,
      loadTimeCost: 0,
      keyFrame: 0,
      videoDataRate: 0,
      audioDataRate: 0,
      speed: 0,
      vCodecType: CodecType.unknown,
      segments: [],
    });
    const oldest = this.opened.length > MAX_STREAMS ? this.opened.shift() : undefined;
    if (!oldest) return;
    addTo(this.pastByCodec, oldest.vCodecType, oldest.traffic);
    addTo(this.pastByQuality, oldest.qualityType || "unknown", oldest.traffic);
  }

  onMediaInfo(info: MediaInfo): void {
    const stream = this.currentLoad;
    if (!stream) return;
    stream.vCodecType = info.videoCodecType ?? stream.vCodecType;
    stream.mediaInfo = { ...info };
  }

  onDataReceive(chunk: ChunkArrival): void {
    this.received += chunk.byteLength;
    this.chunks.unshift(chunk);
    this.chunks.length = Math.min(this.chunks.length, MAX_CHUNKS);
    const stream = this.currentLoad;
    if (!stream) return;
    stream.traffic += chunk.byteLength;
    stream.loadTimeCost += chunk.timeCost;
    stream.speed = speedOf(stream.traffic, stream.loadTimeCost);
  }

  onParsing({ segments }: Pick<ParsingDataPayload, "segments">): void {
    for (const { type, payload, startDTS, endDTS, fillDuration, droppedDuration } of segments) {
      const duration = 1000 * (endDTS - startDTS);
      this.addPiece(type, duration, payload.byteLength);
      const track = type === TrackType.VIDEO ? "V" : "A";
      this[`mux${track}`] += Math.round(duration) || 0;
      this[`fill${track}`] += Math.round(1000 * fillDuration) || 0;
      this[`dropped${track}`] += Math.round(1000 * droppedDuration) || 0;
    }
  }

  /** Video on its way to software decoding. */
  onRaw({ samples }: RawDataPayload): void {
    const [first] = samples;
    const last = samples.at(-1);
    if (!first || !last) return;
    const bytes = samples.reduce((sum, { yuv, units }) => {
      const parts = yuv ? [yuv.y.bytes, yuv.u.bytes, yuv.v.bytes] : units.map(({ data }) => data);
      return parts.reduce((size, { byteLength }) => size + byteLength, sum);
    }, 0);
    // The last sample lasts as long as the others: its own duration counts in ticks of its track.
    const span = last.dts - first.dts;
    const duration = samples.length > 1 ? (span * samples.length) / (samples.length - 1) : 0;
    this.addPiece(TrackType.VIDEO, 1000 * duration, bytes);
  }

  /** WebRTC counts for itself, from 0 for each connection. */
  setRTCStats(stats: {
    totalReceive: number;
    audioDataRate: number;
    videoDataRate: number;
    speed: number;
    key: number;
  }): void {
    const stream = this.currentLoad;
    if (!stream) return;
    const { totalReceive, audioDataRate, videoDataRate, speed, key } = stats;
    const isSame = totalReceive >= this.rtcReceived;
    const added = totalReceive - (isSame ? this.rtcReceived : 0);
    this.rtcReceived = totalReceive;
    this.received += added;
    Object.assign(stream, { audioDataRate, videoDataRate, speed, keyFrame: key });
    stream.traffic += added;
  }

  /** Of the chunks that arrived within the last `rangeMs`. */
  downloadInfoByRange(rangeMs = 1000): { size: number; timeCost: number } {
    const since = performance.now() - rangeMs;
    const sums = { size: 0, timeCost: 0 };
    for (const { ts, byteLength, timeCost } of this.chunks) {
      if (ts < since) break;
      sums.size += byteLength;
      sums.timeCost += timeCost;
    }
    return sums;
  }

  private addPiece(type: TrackType, duration: number, byteLength: number): void {
    const stream = this.currentLoad;
    if (!stream) return;
    stream.segments.push({ type, duration, byteLength });
    if (stream.segments.length > MAX_SEGMENTS) stream.segments.shift();
    const pieces = stream.segments.filter((piece) => piece.type === type);
    const bytes = pieces.reduce((sum, piece) => sum + piece.byteLength, 0);
    const time = pieces.reduce((sum, piece) => sum + piece.duration, 0);
    if (time > 0) stream[`${type}DataRate`] = Math.round((8 * bytes) / time);
  }

  private groupTraffic(
    past: Record<string, number>,
    nameOf: (stream: StreamLoad) => string,
  ): Record<string, number> {
    const groups = { ...past, total: this.received };
    for (const stream of this.opened) addTo(groups, nameOf(stream), stream.traffic);
    return groups;
  }
}

function speedOf(bytes: number, ms: number): number {
  return ms > 0 ? Math.round((bytes / ms) * 1000) : 0;
}

function addTo(groups: Record<string, number>, name: string, bytes: number): void {
  groups[name] = (groups[name] ?? 0) + bytes;
}
