/**
 * The kinds that the player engine tells apart. Their values travel in messages, settings,
 * statistics and reports.
 */

/** The codec of a track. The qrx codecs and bvc2 are the maker's own. */
export const CodecType = {
  unknown: "unknown",
  h264: "h264",
  hevc: "hevc",
  av1: "av1",
  qrx3: "qrx3",
  qrx4: "qrx4",
  qrx5: "qrx5",
  qrx6: "qrx6",
  aac: "aac",
  mp3: "mp3",
  opus: "opus",
  /** Raw YUV pictures. */
  yuv: "yuv",
  rawvideo: "rawvideo",
  vvc: "vvc",
  bvc2: "bvc2",
  qrx30: "qrx30",
} as const;

export type CodecType = (typeof CodecType)[keyof typeof CodecType];

/** The container of a source. */
export const MediaBox = {
  flv: "flv",
  hls: "hls",
  hls_ts: "hls_ts",
  hls_fmp4: "hls_fmp4",
  webrtc: "webrtc",
  mp4: "mp4",
  raw: "raw",
  mp3: "mp3",
  wav: "wav",
  aac: "aac",
  matroska: "matroska",
  ts: "ts",
  ivf: "ivf",
  yuv: "yuv",
  unknown: "unknown",
} as const;

export type MediaBox = (typeof MediaBox)[keyof typeof MediaBox];

/** The demuxer that handles a stream. */
export const DemuxerType = {
  UNKNOWN: "unknown",
  FLV: "flv",
  /** What the MP4 demuxer calls itself for fragmented files. */
  FMP4: "fmp4",
  TS: "ts",
  MP4: "mp4",
  /** Annex-B elementary streams. */
  RAW: "raw",
  IVF: "ivf",
  /** Raw YUV pictures, which need no demuxer. */
  YUV: "yuv",
} as const;

export type DemuxerType = (typeof DemuxerType)[keyof typeof DemuxerType];

/** Where a track is decoded. */
export const Decoder = {
  /** By the browser, through media-source buffers. */
  buildin: "buildin",
  /** By a WebAssembly decoder. */
  wasm: "wasm",
  /** Nowhere: the pictures are raw. */
  none: "none",
  unsupported: "unsupported",
} as const;

export type Decoder = (typeof Decoder)[keyof typeof Decoder];

export const WasmDecoder = {
  qrx3: "qrx3",
  qrx4: "qrx4",
  qrx5: "qrx5",
  qrx6: "qrx6",
  /** The open HEVC library. */
  h265: "h265",
  /** The maker's HEVC decoder. */
  tz265: "tz265",
  qrx30: "qrx30",
} as const;

export type WasmDecoder = (typeof WasmDecoder)[keyof typeof WasmDecoder];

/** The element that shows the pictures. */
export const VideoRendererType = { video: "video", canvas: "canvas" } as const;

export type VideoRendererType = (typeof VideoRendererType)[keyof typeof VideoRendererType];

export const CanvasContextType = { canvas2d: "canvas2d", webgl: "webgl" } as const;

export type CanvasContextType = (typeof CanvasContextType)[keyof typeof CanvasContextType];

/** The resolution class of capability tables. */
export const VideoDefinition = { UNKNOWN: "unknown", FHD: "fhd", UHD_4K: "4k" } as const;

export type VideoDefinition = (typeof VideoDefinition)[keyof typeof VideoDefinition];

/** How the source was given. */
export const SrcType = {
  /** FLV with several renditions. */
  VESK_FLV_ABR: "veskFlvAbr",
  /** FLV split into parts. */
  VESK_FLV_MP: "veskFlvMultipart",
  /** The maker's JSON manifest. */
  VESK: "vesk",
  FILE: "file",
  OTHERS: "others",
} as const;

export type SrcType = (typeof SrcType)[keyof typeof SrcType];

/** The protocol of live time shift. */
export const LiveShiftType = {
  NONE: "none",
  /** Incremental ranged playlist reloads. */
  VESK: "vesk",
  /** Requests by start time or sequence id. */
  VESK2: "vesk2",
} as const;

export type LiveShiftType = (typeof LiveShiftType)[keyof typeof LiveShiftType];

/** The kind of a `RETRY` event. */
export const RetryType = {
  RTC: "rtc_retry",
  BACKUP: "backup",
  FALLBACK: "fallback",
  LOADER: "loader",
} as const;

export type RetryType = (typeof RetryType)[keyof typeof RetryType];

export const VideoDropFramePolicy = { AUTO: "auto", MIN: "min" } as const;

export type VideoDropFramePolicy = (typeof VideoDropFramePolicy)[keyof typeof VideoDropFramePolicy];

export const VideoDecBlockPolicy = { NONE: "none", WAITING: "waiting" } as const;

export type VideoDecBlockPolicy = (typeof VideoDecBlockPolicy)[keyof typeof VideoDecBlockPolicy];

/** The direction of a frame step. */
export const StepType = { NEXT: "next", PREV: "prev" } as const;

export type StepType = (typeof StepType)[keyof typeof StepType];

/** How a byte range is asked for: by a Range header, or by the query keys `start` and `end`. */
export const HttpRangeType = {
  STANDARD: "standard",
  QUERY_START_END: "queryStartEnd",
} as const;

export type HttpRangeType = (typeof HttpRangeType)[keyof typeof HttpRangeType];

export const StreamType = { MAIN: "main", AUDIO: "audio", SUBTITLE: "subtitle" } as const;

export type StreamType = (typeof StreamType)[keyof typeof StreamType];

export const TrackType = { VIDEO: "video", AUDIO: "audio" } as const;

export type TrackType = (typeof TrackType)[keyof typeof TrackType];

export const PlaylistType = {
  MANIFEST: "manifest",
  LEVEL: "level",
  AUDIO_TRACK: "audioTrack",
  SUBTITLE_TRACK: "subtitleTrack",
} as const;

export type PlaylistType = (typeof PlaylistType)[keyof typeof PlaylistType];

/** The playback core. */
export const CoreType = { unknown: "unknown", native: "native", mse: "mse", rtc: "rtc" } as const;

export type CoreType = (typeof CoreType)[keyof typeof CoreType];

/** Whether the page replaced the browser's request function. */
export const MonkeyPatched = { UNKNOWN: "", PROBABLY: "probably" } as const;

export type MonkeyPatched = (typeof MonkeyPatched)[keyof typeof MonkeyPatched];

/** The kind of a raw payload: access units, or what configures the decoder for them. */
export const RawDataType = { videoFrame: "videoFrame", decoderConfig: "decoderConfig" } as const;

export type RawDataType = (typeof RawDataType)[keyof typeof RawDataType];

export enum StereoType {
  Normal = 0,
  V360 = 1,
  V180 = 2,
}

/** Why a load starts. */
export enum LoadType {
  normal = 0,
  internal = 1,
  retry = 2,
  play = 3,
}

/** Track ids in the written MP4. */
export enum TrackId {
  video = 1,
  audio = 2,
}

/** Where an AAC configuration came from: an ADTS header or an AudioSpecificConfig. */
export enum AudioConfigSource {
  ADTS = 0,
  ASC = 1,
}
