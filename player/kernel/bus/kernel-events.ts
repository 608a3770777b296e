import type {
  Decoder,
  EngineEmitter,
  KEvents,
  LoadType,
  StreamType,
  TrackType,
} from "#player/base";
import type { DecodeEvents } from "#player/decode";
import type {
  ParsedDataPayload,
  ParsingDataPayload,
  PipelineEvents,
  SampleAacPriv,
  SamplePrivNal,
  SampleSei,
} from "#player/pipeline";
import type { RetryEvent } from "../context/retry-record.ts";
import type { DownloadReport } from "../net/download-report.ts";
import type { HeaderMap, LoaderStats } from "../net/request.ts";
import type { Fragment } from "../source/fragment.ts";
import type { LevelInfo, LevelTimeInfo, PlaylistLevel } from "../source/level.ts";
import type { ChunkArrival } from "../stats/load-record.ts";
import type { MediaInfo, MediaInfoReport } from "./media-info.ts";
import type { ReportTypes } from "./report-types.ts";

/**
 * Everything that travels on the bus of one kernel. Its parts hear an event in the order of
 * `hearingOrder`, and may change a payload for those after them.
 */
export interface KernelEvents extends PipelineEvents, DecodeEvents {
  // From the pipeline, with what the feeder adds
  [KEvents.PARSING_DATA]: ParsingDataPayload & FromFragment;
  [KEvents.PARSED_DATA]: ParsedDataPayload & FromFragment & ParsedTrack;
  [KEvents.RAW_DATA]: PipelineEvents[typeof KEvents.RAW_DATA] & FromFragment;
  [KEvents.SCRIPT_PARSED]: undefined;
  [KEvents.DISCONTINUITY]: unknown;
  /** Side data, raised when playback reaches the picture or sound that it came with. */
  [KEvents.PRIV_NAL]: Timed<SamplePrivNal>;
  [KEvents.SEI]: Timed<SampleSei>;
  [KEvents.AAC_PRIV]: Timed<SampleAacPriv>;
  [KEvents.KEY_FRAME]: { pts: number; cts: number } | undefined;

  // Loading
  [KEvents.LOAD]: { type: LoadType };
  [KEvents.STOP_LOAD]: undefined;
  /** A stream is opened; `sync` is the media time in seconds at which it starts. */
  [KEvents.NEW_SOURCE]: { sync: number };
  [KEvents.MEDIA_CONNECTED]: { headers?: HeaderMap };
  [KEvents.LOADER_CHUNK_ARRIVAL]: ChunkArrival;
  [KEvents.DOWNLOAD]: DownloadReport;
  [KEvents.RETRY]: RetryEvent;
  [KEvents.USE_BACKUP]: undefined;
  [KEvents.PRELOAD_STAT_UPDATED]: { stat: PreloadStat; buf?: number };
  [KEvents.ABR_INFO]: AbrInfo;

  // Manifests, levels and tracks
  [KEvents.HLS_MANIFEST_PARSED]: HlsManifestParsedData;
  [KEvents.HLS_KEY_LOADED]: { frag: Fragment };
  /** The level context holds the levels. */
  [KEvents.MANIFEST_LOADED]: undefined;
  [KEvents.MANIFEST_PARSED]: ManifestParsedData;
  [KEvents.LEVEL_LOADED]: LevelLoadedData;
  [KEvents.AUDIO_TRACK_LOADED]: LevelLoadedData;
  [KEvents.SUBTITLE_TRACK_LOADED]: LevelLoadedData;
  [KEvents.LEVEL_UPDATED]: LevelTimeInfo | undefined;
  [KEvents.AUDIO_TRACK_UPDATED]: LevelTimeInfo;
  [KEvents.SUBTITLE_TRACK_UPDATED]: undefined;
  [KEvents.LEVEL_SWITCHING]: LevelSwitchData;
  [KEvents.LEVEL_SWITCHED]: LevelSwitchData;
  [KEvents.LEVEL_SWITCH_PLAYING]: LevelSwitchData;
  [KEvents.LEVEL_SWITCH_FAILED]: { reason: string };
  [KEvents.AUDIO_TRACK_SWITCHING]: LevelSwitchData;
  [KEvents.AUDIO_TRACK_SWITCHED]: LevelSwitchData;
  [KEvents.AUDIO_TRACK_SWITCH_FAILED]: undefined;
  [KEvents.SUBTITLE_TRACK_SWITCHED]: { level: number; prevLevel: number };
  [KEvents.SUBTITLE_LOADED]: SubtitleLoadedData;
  /** The main stream has parsed a fragment; the next one starts at `startSec`. */
  [KEvents.ABR_NEXT]: { startSec: number };

  // What loading asks of the core
  [KEvents.BUFFER_CLEANING]: { startSec: number };
  /** Without a time, back to where playback was. */
  [KEvents.VIDEO_SEEK]: { sec?: number };

  // The media element and its buffers
  [KEvents.MEDIA_INFO]: MediaInfo;
  /** `block` when playback stands still though nobody paused it or sought. */
  [KEvents.WAITING]: { block: boolean; bufferedSec: number };
  /** `internal` for a seek of the kernel's own. */
  [KEvents.SEEKING]: { internal?: boolean } | undefined;
  /** The target isn't buffered. */
  [KEvents.SEEK_WITH_LOAD]: undefined;
  [KEvents.SEEKED]: undefined;
  [KEvents.LOADEDMETADATA]: undefined;
  [KEvents.LOADEDDATA]: undefined;
  [KEvents.CANPLAY]: undefined;
  [KEvents.PLAYING]: undefined;
  [KEvents.PAUSE]: undefined;
  [KEvents.PLAY]: undefined;
  [KEvents.ENDED]: undefined;
  [KEvents.TIMEUPDATE]: undefined;
  [KEvents.PROGRESS]: undefined;
  [KEvents.RATE_CHANGE]: undefined;
  [KEvents.DURATION_CHANGE]: undefined;
  [KEvents.EMPTIED]: undefined;
  [KEvents.RESIZE]: undefined;
  [KEvents.SUSPEND]: undefined;
  /** Every second while playing. */
  [KEvents.HEARTBEAT]: undefined;
  [KEvents.MSE_UPDATE]: undefined;
  [KEvents.MSE_BUFFER_FULL]: undefined;
  [KEvents.MSE_SOURCE_CLOSE]: undefined;

  [KEvents.DECODER_SEEK_ABORT]: undefined;

  // For the caller
  [KEvents.REPORT]: Report;
  [KEvents.H265_DETECTED]: H265Detected;
  [KEvents.AB_LOOP_ENDED]: undefined;
}

export type KernelBus = EngineEmitter<KernelEvents>;

interface FromFragment {
  /** The playlist fragment that the result came from. */
  frag?: Fragment;
}

/** Seconds. */
export interface TrackTimeRange {
  startPTS: number;
  endPTS: number;
  startDTS: number;
  endDTS: number;
}

interface ParsedTrack {
  /** The stream whose feeder pushed the fragment. */
  trackType?: StreamType;
  info?: { [Type in TrackType]?: TrackTimeRange };
}

/** With the time on the element's timeline, in ms. */
export type Timed<SideData> = SideData & { time: number };

/** Of a live stream that loads ahead of the first `play`. */
export type PreloadStat = "none" | "running" | "hit" | "canceled";

export interface AbrInfo {
  /** kbit/s, as `bitrate` of the current level. */
  speed: number;
  /** ms since 1970. */
  time: number;
  bitrate: number;
  activated: boolean;
}

export interface HlsManifestParsedData {
  levels: PlaylistLevel[];
  /** Absent when the manifest was the playlist of the only level. */
  audioTracks?: PlaylistLevel[];
  subtitleTracks?: PlaylistLevel[];
  def: number;
}

export interface LevelLoadedData {
  details: PlaylistLevel;
  /** Index of the level or track. */
  level: number;
  /** Absent for a playlist that came inside a manifest. */
  stats?: LoaderStats;
}

/** Cores emit the first two members; the kernel fills in the rest for its callers. */
export interface ManifestParsedData {
  levels: LevelInfo[];
  currentLevel: number;
  /** The level is chosen automatically. */
  auto?: boolean;
  /** It may be. */
  abrEnabled?: boolean;
  audioTrack?: number;
  audioTracks?: AudioTrackInfo[];
  subtitleTrack?: number;
  subtitleTracks?: SubtitleTrackInfo[];
  isLive?: boolean;
  stereoType?: number;
  /** The caller knows the manifest already. */
  preventFollowUp?: boolean;
}

export interface AudioTrackInfo {
  lang?: string;
  qualityLabel: string;
  qualityType: string;
  bitrate: number;
  groupId: string;
}

export interface SubtitleTrackInfo {
  lang?: string;
  name?: string;
  groupId: string;
}

/** One change of the level or of the audio track; its events share the `id`. */
export interface LevelSwitchData {
  id: number;
  /** Media time in seconds at which the new level starts. */
  time: number;
  /** -1 for automatic choice. */
  level: number;
  /** What is buffered stays. */
  smooth: boolean;
  auto: boolean;
  prevLevel: number;
  bitrate?: number;
  /** A level that was switched to is loaded again. */
  fallback?: boolean;
}

export interface SubtitleLoadedData {
  /** WebVTT. */
  data: Uint8Array<ArrayBuffer>;
  /** Discontinuities before the fragment, and its start in seconds. */
  cc: number;
  start: number;
}

export type Report =
  | { type: typeof ReportTypes.MEDIA_INFO; value: MediaInfoReport }
  | { type: Exclude<ReportTypes, typeof ReportTypes.MEDIA_INFO>; value: unknown };

export interface H265Detected {
  canvas: HTMLCanvasElement;
  message: string;
  enabled: boolean;
  decoder: Decoder;
}
