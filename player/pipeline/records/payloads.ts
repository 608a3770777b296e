/**
 * What the pipeline answers, event by event. The same records travel on the emitter of the thread
 * that runs the pipeline, from the mux worker to the page, and on the player kernel's emitter.
 *
 * A source gives, in this order: `DEMUXER_DETECTED`, `METADATA` and `VIDEO_CODEC_DETECTED` as they
 * become known, then for each batch of samples `PARSING_INIT_SEGMENT` (when the tracks are new or
 * changed), `PARSING_DATA` (segments for the media-source buffers) and `RAW_DATA` (access units for
 * software decoding); `PARSED_DATA` ends each fragment, `LOAD_END` the source.
 */

import type { WorkerLogRecord } from "#logging";
import type {
  AspectRatio,
  CodecType,
  ColorInfo,
  Decoder,
  DemuxerType,
  ErrorRecord,
  KEvents,
  RawDataType,
  TrackType,
} from "#player/base";
import type { SampleAacPriv, SamplePrivNal, SampleSei, VideoSample } from "./samples.ts";
import type { TransmuxData } from "./settings.ts";

/** The payload of every event that the pipeline raises. */
export interface PipelineEvents {
  [KEvents.METADATA]: MetadataPayload;
  [KEvents.PARSING_INIT_SEGMENT]: ParsingInitSegmentPayload;
  [KEvents.PARSING_DATA]: ParsingDataPayload;
  [KEvents.PARSED_DATA]: ParsedDataPayload;
  [KEvents.KEY_FRAME_INDEXS]: KeyFrameIndexsPayload;
  [KEvents.VIDEO_FRAME_INFO]: VideoFrameInfoPayload;
  [KEvents.LOAD_END]: LoadEndPayload;
  [KEvents.ERROR]: ErrorRecord;
  [KEvents.RAW_DATA]: RawDataPayload;
  [KEvents.MP4_NOT_FASTSTART]: Mp4NotFaststartPayload;
  [KEvents.VIDEO_CODEC_DETECTED]: VideoCodecDetectedPayload;
  [KEvents.DEMUXER_DETECTED]: DemuxerTypePayload;
  [KEvents.MEDIA_DEMUX]: DemuxerTypePayload;
  [KEvents.WORKER_LOG]: WorkerLogRecord;
}

/** Where loading can start again for a time. Lists are sorted by `time`. */
export interface KeyframeEntry {
  /** Seconds. */
  time: number;
  /** Byte offset in the source. */
  position: number;
  /** MP4: the samples to go on with, in the tables of the two tracks. */
  videoIdx?: number;
  audioIdx?: number;
}

/** A picture of the source, numbered in presentation order. Times are in seconds. */
export interface VideoFrameInfo {
  index: number;
  dts: number;
  pts: number;
  duration: number;
}

/** What the container says about itself, as far as it does. */
export interface MetadataPayload {
  /** Seconds. */
  duration?: number;
  /** A copy: the kernel sorts and extends the list. */
  keyframes?: KeyframeEntry[];
  /**
   * MP4: the `pts` of all pictures in presentation order, in seconds. Numbers alone: a record for
   * each picture of a long film would hold up the page that receives them.
   */
  videoFramesInfo?: Float64Array;
  /** MP4. */
  mp4MoovSize?: number;
  mp4MoovNoPs?: boolean;
  /** Where the last sample ends in the source, in bytes. Unknown while fragments may follow. */
  mediaEnd?: number;
  /** What a media element may play of the film, but not the pipeline. */
  leftOut?: string;
  /** Added by the kernel. */
  mp4FastStart?: boolean;
  fmp4?: boolean;
  major_brand?: string;
  minor_version?: number;
  /** One after the other. */
  compatible_brands?: string;
  /** FLV script data, and the user data of an MP4 by its four-character names. */
  [field: string]: unknown;
}

export interface KeyFrameIndexsPayload {
  keyframes: KeyframeEntry[];
  /** Adds to the table that the kernel holds, instead of replacing it. */
  append?: boolean;
}

export interface VideoFrameInfoPayload {
  videoFramesInfo: VideoFrameInfo[];
}

export interface Mp4NotFaststartPayload {
  /**
   * Where to load from: the index lies behind the media data that end there. In bytes since loading
   * went on.
   */
  pos: number;
}

export interface DemuxerTypePayload {
  type: DemuxerType;
}

export interface LoadEndPayload {
  /** Set by the kernel when another stream of the source goes on. */
  preventFollowUp?: boolean;
}

export interface VideoCodecDetectedPayload {
  /** Whether the video track takes part. */
  enabled: boolean;
  decoder: Decoder;
  codecType: CodecType;
  bitDepth?: number;
  /** Seconds. */
  timeOffset: number;
}

/** Results carry the `TransmuxData` of the load they belong to. */
interface Result {
  extra?: TransmuxData;
  /** Set by the kernel's feeder on results of a load that is over. */
  expired?: boolean;
}

/** A demuxer has consumed a whole fragment. Sent for every one, or playlist loading stalls. */
export interface ParsedDataPayload extends Result {
  /** No key picture has come since the last reset: all pictures so far can't be decoded. */
  lacksKey?: true;
}

export interface VideoTrackMetadata {
  /** The picture as it is shown, with square pixels. */
  width: number;
  height: number;
  codedWidth: number;
  codedHeight: number;
  sar: AspectRatio;
  rotation: number;
  fps: number;
  profile: string;
  level: string;
  chromaFormat: string;
  bitDepth?: number;
  colorInfo?: ColorInfo;
  /** kbit/s. */
  videoBitrate?: number;
  videoMaxBitrate?: number;
  enhancedFlv?: boolean;
  fmp4?: boolean;
  /** Black pictures that the pipeline made. */
  isFillVideo?: boolean;
}

export interface AudioTrackMetadata {
  channel: number;
  audioSampleRate: number;
  /** kbit/s. */
  audioBitrate?: number;
  audioMaxBitrate?: number;
}

/** One track of an initialisation. */
export interface RemuxedTrackInfo<Metadata = VideoTrackMetadata | AudioTrackMetadata> {
  /** "video/mp4", "audio/mp4", or "audio/mpeg" for bare MPEG audio. */
  container: string;
  codec: string;
  codecType: CodecType;
  metadata: Metadata;
  /** false for a video track that is described but not put out. */
  active?: false;
}

/**
 * Describes the tracks that are new or changed. A track that comes later than the other has an event
 * of its own, and what was said about the other still holds. The bytes of ftyp and moov travel in
 * front of each track's next segment.
 */
export interface ParsingInitSegmentPayload {
  tracks: {
    audio?: RemuxedTrackInfo<AudioTrackMetadata>;
    /** What goes to the media-source buffer, possibly fill video. */
    video?: RemuxedTrackInfo<VideoTrackMetadata>;
    /** What goes to software decoding. */
    rawVideo?: RemuxedTrackInfo<VideoTrackMetadata>;
  };
}

/** A picture at which playback can start, or at which a new time base starts. In seconds. */
export interface KeyTimeEntry {
  key: boolean;
  pts: number;
  cts: number;
  originPTS: number;
  /** An HEVC picture whose followers may refer to pictures before it. */
  cra?: true;
  /** The first one that can be shown comes so long after the first one of its stream. */
  late?: number;
}

interface SegmentBase {
  /** Bytes for the media-source buffer; their buffer belongs to the segment alone. */
  payload: Uint8Array<ArrayBuffer>;
  /** Seconds on the output timeline, as all times here. */
  startPTS: number;
  endPTS: number;
  startDTS: number;
  endDTS: number;
  /** Of the first sample, on the source's timeline. */
  originFirstDTS: number;
  originFirstPTS: number;
  /** When the first sample was read, on the performance clock of the pipeline's thread. */
  firstParseTime?: number;
  fillDuration: number;
  droppedDuration: number;
  sampleCount: number;
}

export interface VideoSegment extends SegmentBase {
  type: typeof TrackType.VIDEO;
  /** How far the first sample was moved to join the segment before. */
  adjustedStart: number;
  droppedFrames: number;
  keyTime: KeyTimeEntry[];
  sei: SampleSei[];
  privNal: SamplePrivNal[];
}

export interface AudioSegment extends SegmentBase {
  type: typeof TrackType.AUDIO;
  aacPriv?: SampleAacPriv[];
  /** Bare MPEG audio carries no times: the buffer's timestamp offset must become `startPTS`. */
  updateTimestampOffset?: true;
}

/** Fragmented MP4 of one track: its init segment when that is new, then moof and mdat. */
export type MediaSegment = VideoSegment | AudioSegment;

export interface ParsingDataPayload extends Result {
  /** Audio before video. */
  segments: MediaSegment[];
}

/** Access units for software decoding, their times in seconds. */
export interface RawVideoFramePayload extends Result {
  type: typeof RawDataType.videoFrame;
  samples: VideoSample[];
  keyTime: KeyTimeEntry[];
  sei: SampleSei[];
  privNal: SamplePrivNal[];
  mediaInfo: { colorInfo?: ColorInfo; rotation: number; fps: number; sar: AspectRatio };
}

/** One sample whose units are the parameter sets; sent before the first picture that needs them. */
export interface RawDecoderConfigPayload extends Result {
  type: typeof RawDataType.decoderConfig;
  samples: VideoSample[];
}

export type RawDataPayload = RawVideoFramePayload | RawDecoderConfigPayload;
