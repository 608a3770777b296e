import type { LogLevel, LogSink } from "#logging";
import {
  type CanvasContextType,
  type Decoder,
  HttpRangeType,
  LiveShiftType,
  type MediaBox,
  UserAgentInfo,
  VideoDecBlockPolicy,
  VideoDropFramePolicy,
  type WasmDecoder,
} from "#player/base";
import type { DecLibUrls } from "#player/decode";
import type { AbrAlgorithmType, AbrConfig } from "../abr/abr-config.ts";
import type { HttpHeader } from "../net/request.ts";
import type { KernelSource } from "../source/media-desc.ts";

/** Plays a live stream faster while too much of it is buffered. */
export interface PlaybackRateConfig {
  /** Seconds before the first change. */
  startDelay: number;
  interval: number;
  /** Highest rate first; the bounds are buffered seconds. */
  rule: PlaybackRateRule[];
}

export interface PlaybackRateRule {
  rate: number;
  lower: number;
  upper: number;
}

/** Lets the caller sign or reroute addresses just before they are requested. */
export interface PreprocessUrl {
  /** For manifests and playlists. */
  manifest?(url: string): string;
  /** For media data. */
  stream?(url: string): string;
}

export const MEBIBYTE = 1024 * 1024;

/**
 * The settings of one kernel. Times are milliseconds unless the name ends in `Sec`. Members that may
 * be absent have no default.
 */
export class KernelConfig {
  // Source and start
  src?: KernelSource;
  /** Overrides the container of every media description. */
  box?: MediaBox;
  /** What every new source starts with; its description may know better. */
  isLive?: boolean;
  /** The media element plays the address itself, where it can. */
  nativeFirst?: boolean;
  /** For relative addresses inside the source. */
  baseURL?: string;
  /** Negative for the source's own start. */
  startFromSec = -1;
  /** The same in milliseconds, for callers that leave `startFromSec` negative. */
  startFrom?: number;
  startFromKeyframe = true;
  /** Seconds that must be buffered before playback starts, 0 to 5. */
  startPlayBufferSec = 0;
  alwaysSeekKeyframe = false;
  /** A seek to the end, or past it, shows the last picture. */
  forceRenderOnSeekEnd?: boolean;
  /** On unless false, as `videoEnabled`. */
  audioEnabled?: boolean;
  videoEnabled?: boolean;

  // Live streams
  liveShiftType: LiveShiftType = LiveShiftType.NONE;
  /** Distance kept behind the live edge under live shift. */
  liveShiftDelaySec = 60;
  /** Live delay of playlists, in target durations. */
  liveDelayFragNum = 3;
  /** Minus the live delay of FLV and other streams without a playlist. */
  defaultSpts = -5000;
  /** Go on at the live edge after a pause. */
  catchUpPausedLive = true;
  autoPlaybackRate = true;
  /** Made from the live delay unless given. */
  autoPlaybackRateConf?: PlaybackRateConfig;
  /** Synchronise the clock for live FLV. */
  ntp = true;
  /** The end of a live FLV response is an error. */
  flvLoadEndError = true;
  /** 0 for never. */
  flvLivePreloadTimeout = 18_000;

  // Loading and retries
  maxRetry = 3;
  connectionTimeout = 10_000;
  transmissionTimeout = 30_000;
  retryDelay = 100;
  /** Seconds of missing fragments that are skipped before it is an error. */
  maxFragFailSec = 11;
  /** An interrupted download goes on from the byte reached. */
  breakpointContinuation = true;
  credentials = false;
  headers?: HttpHeader[];
  httpRangeType: HttpRangeType = HttpRangeType.STANDARD;
  /** Use the browser's own fetch even where the page has replaced it. */
  preferNativeLoader?: boolean;
  preprocessUrl?: PreprocessUrl;
  manifestLoadingMaxRetry = 3;
  manifestConnectionTimeout = 10_000;
  manifestTransmissionTimeout = 10_000;
  manifestLoadingRetryDelay = 1;
  levelLoadingMaxRetry = 3;
  levelConnectionTimeout = 10_000;
  levelTransmissionTimeout = 10_000;
  levelLoadingRetryDelay = 100;
  /** Live playlist reloads without a new fragment before it is an error. */
  levelNoUpdateRetry = 10;
  keyLoadingMaxRetry = 3;
  keyConnectionTimeout = 10_000;
  keyTransmissionTimeout = 5000;
  keyLoadingRetryDelay = 300;
  decLibLoadingMaxRetry = 2;
  decLibConnectionTimeout = 5000;
  decLibLoadingRetryDelay = 300;
  sdpConnectionTimeout = 10_000;
  peerConnectionTimeout = 10_000;
  peerConnectionMaxRetry = 5;
  peerConnectionRetryDelay = 3000;
  /** Enlarge the page's resource-timing buffer for playlists, and clear it when it is full. */
  resourceBuffer = true;
  resourceBufferSize = 500;

  // Buffering, bitrate and playback
  /** Automatic choice of the level is allowed. */
  adaptive = true;
  abrSpeedTest = true;
  adaptiveConfig?: { [Type in AbrAlgorithmType]?: Partial<AbrConfig> };
  /** Fixed limits of downloading ahead, in seconds; they adapt by themselves unless both are positive. */
  lazyLoadMaxDuration = -1;
  lazyLoadRecoverDuration = -1;
  appendErrorMaxRetry = 3;
  /** Correct the times of a playlist by those inside its fragments. */
  adjustFragTime = true;

  // Media pipeline
  webWorker = true;
  streamingMux = true;
  enableSoftwareAES = true;
  ensureVideo = false;
  enableAacPriv = false;
  mseDecErrSkip = 2;
  maxAudioFramesDrift = 5;
  forceKeyFrameOnDiscontinuity = false;
  preferDecoder?: Decoder;
  /** On unless false. */
  enableRemuxBufferSecLimit?: boolean;
  maxRemuxBufferSec = 30;
  /** False keeps the recovery rule of the same name from turning it on. */
  detectNaluStartCode?: boolean;

  // Software decoding and rendering
  wasmDecoderEnabled = !UserAgentInfo.mobile;
  videoDecUrls?: { [Kind in WasmDecoder]?: DecLibUrls };
  videoDropFramePolicy: VideoDropFramePolicy = VideoDropFramePolicy.AUTO;
  videoDecBlockPolicy: VideoDecBlockPolicy = VideoDecBlockPolicy.WAITING;
  /** Bytes of compressed pictures that may wait for the decoder. */
  videoFrameBufferSize = 512 * MEBIBYTE;
  maxVideoDecThreads = 8;
  mainThreadRendering = false;
  mainThreadDecoding = false;
  preferCanvasType?: CanvasContextType;
  preferCanvasColorSpace?: PredefinedColorSpace;
  /** How long the result of the HEVC play test counts. */
  playbackAbilityCacheTimeout = 24 * 60 * 60 * 1000;

  // Logging
  logLevel?: LogLevel;
  logger?: LogSink;
}

/** What callers give: only what they want to change. */
export type KernelOptions = Partial<KernelConfig>;
