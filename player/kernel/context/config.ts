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
import { isHlsBox } from "../source/box.ts";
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

/**
 * The settings of one kernel. Times are milliseconds unless the name ends in `Sec`. Members that may
 * be absent have no default.
 */
export interface KernelConfig {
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
  startFromSec: number;
  /** The same in milliseconds, for callers that leave `startFromSec` negative. */
  startFrom?: number;
  startFromKeyframe: boolean;
  /** Seconds that must be buffered before playback starts, 0 to 5. */
  startPlayBufferSec: number;
  alwaysSeekKeyframe: boolean;
  /** A seek to the end, or past it, shows the last picture. */
  forceRenderOnSeekEnd?: boolean;
  /** On unless false, as `videoEnabled`. */
  audioEnabled?: boolean;
  videoEnabled?: boolean;

  // Live streams
  liveShiftType: LiveShiftType;
  /** Distance kept behind the live edge under live shift. */
  liveShiftDelaySec: number;
  /** Live delay of playlists, in target durations. */
  liveDelayFragNum: number;
  /** Minus the live delay of FLV and other streams without a playlist. */
  defaultSpts: number;
  /** Go on at the live edge after a pause. */
  catchUpPausedLive: boolean;
  autoPlaybackRate: boolean;
  /** Made from the live delay unless given. */
  autoPlaybackRateConf?: PlaybackRateConfig;
  /** Synchronise the clock for live FLV. */
  ntp: boolean;
  /** The end of a live FLV response is an error. */
  flvLoadEndError: boolean;
  /** 0 for never. */
  flvLivePreloadTimeout: number;

  // Loading and retries
  maxRetry: number;
  connectionTimeout: number;
  transmissionTimeout: number;
  retryDelay: number;
  /** Seconds of missing fragments that are skipped before it is an error. */
  maxFragFailSec: number;
  /** An interrupted download goes on from the byte reached. */
  breakpointContinuation: boolean;
  credentials: boolean;
  headers?: HttpHeader[];
  httpRangeType: HttpRangeType;
  /** Use the browser's own fetch even where the page has replaced it. */
  preferNativeLoader?: boolean;
  preprocessUrl?: PreprocessUrl;
  manifestLoadingMaxRetry: number;
  manifestConnectionTimeout: number;
  manifestTransmissionTimeout: number;
  manifestLoadingRetryDelay: number;
  levelLoadingMaxRetry: number;
  levelConnectionTimeout: number;
  levelTransmissionTimeout: number;
  levelLoadingRetryDelay: number;
  /** Live playlist reloads without a new fragment before it is an error. */
  levelNoUpdateRetry: number;
  keyLoadingMaxRetry: number;
  keyConnectionTimeout: number;
  keyTransmissionTimeout: number;
  keyLoadingRetryDelay: number;
  decLibLoadingMaxRetry: number;
  decLibConnectionTimeout: number;
  decLibLoadingRetryDelay: number;
  sdpConnectionTimeout: number;
  peerConnectionTimeout: number;
  peerConnectionMaxRetry: number;
  peerConnectionRetryDelay: number;
  /** Enlarge the page's resource-timing buffer for playlists, and clear it when it is full. */
  resourceBuffer: boolean;
  resourceBufferSize: number;

  // Buffering, bitrate and playback
  /** Automatic choice of the level is allowed. */
  adaptive: boolean;
  abrSpeedTest: boolean;
  adaptiveConfig?: { [Type in AbrAlgorithmType]?: Partial<AbrConfig> };
  /** Fixed limits of downloading ahead, in seconds; they adapt by themselves unless both are positive. */
  lazyLoadMaxDuration: number;
  lazyLoadRecoverDuration: number;
  appendErrorMaxRetry: number;
  /** Correct the times of a playlist by those inside its fragments. */
  adjustFragTime: boolean;

  // Media pipeline
  webWorker: boolean;
  streamingMux: boolean;
  enableSoftwareAES: boolean;
  ensureVideo: boolean;
  enableAacPriv: boolean;
  mseDecErrSkip: number;
  maxAudioFramesDrift: number;
  forceKeyFrameOnDiscontinuity: boolean;
  preferDecoder?: Decoder;
  /** On unless false. */
  enableRemuxBufferSecLimit?: boolean;
  maxRemuxBufferSec: number;
  /** False keeps the recovery rule of the same name from turning it on. */
  detectNaluStartCode?: boolean;

  // Software decoding and rendering
  wasmDecoderEnabled: boolean;
  videoDecUrls?: { [Kind in WasmDecoder]?: DecLibUrls };
  videoDropFramePolicy: VideoDropFramePolicy;
  videoDecBlockPolicy: VideoDecBlockPolicy;
  /** Bytes of compressed pictures that may wait for the decoder. */
  videoFrameBufferSize: number;
  maxVideoDecThreads: number;
  mainThreadRendering: boolean;
  mainThreadDecoding: boolean;
  preferCanvasType?: CanvasContextType;
  preferCanvasColorSpace?: PredefinedColorSpace;
  /** How long the result of the HEVC play test counts. */
  playbackAbilityCacheTimeout: number;

  // Logging
  logLevel?: LogLevel;
  logger?: LogSink;
}

/** What callers give: only what they want to change. */
export type KernelOptions = Partial<KernelConfig>;

const MEBIBYTE = 1024 * 1024;

const defaultConfig: KernelConfig = {
  startFromSec: -1,
  startFromKeyframe: true,
  startPlayBufferSec: 0,
  alwaysSeekKeyframe: false,

  liveShiftType: LiveShiftType.NONE,
  liveShiftDelaySec: 60,
  liveDelayFragNum: 3,
  defaultSpts: -5000,
  catchUpPausedLive: true,
  autoPlaybackRate: true,
  ntp: true,
  flvLoadEndError: true,
  flvLivePreloadTimeout: 18_000,

  maxRetry: 3,
  connectionTimeout: 10_000,
  transmissionTimeout: 30_000,
  retryDelay: 100,
  maxFragFailSec: 11,
  breakpointContinuation: true,
  credentials: false,
  httpRangeType: HttpRangeType.STANDARD,
  manifestLoadingMaxRetry: 3,
  manifestConnectionTimeout: 10_000,
  manifestTransmissionTimeout: 10_000,
  manifestLoadingRetryDelay: 1,
  levelLoadingMaxRetry: 3,
  levelConnectionTimeout: 10_000,
  levelTransmissionTimeout: 10_000,
  levelLoadingRetryDelay: 100,
  levelNoUpdateRetry: 10,
  keyLoadingMaxRetry: 3,
  keyConnectionTimeout: 10_000,
  keyTransmissionTimeout: 5000,
  keyLoadingRetryDelay: 300,
  decLibLoadingMaxRetry: 2,
  decLibConnectionTimeout: 5000,
  decLibLoadingRetryDelay: 300,
  sdpConnectionTimeout: 10_000,
  peerConnectionTimeout: 10_000,
  peerConnectionMaxRetry: 5,
  peerConnectionRetryDelay: 3000,
  resourceBuffer: true,
  resourceBufferSize: 500,

  adaptive: true,
  abrSpeedTest: true,
  lazyLoadMaxDuration: -1,
  lazyLoadRecoverDuration: -1,
  appendErrorMaxRetry: 3,
  adjustFragTime: true,

  webWorker: true,
  streamingMux: true,
  enableSoftwareAES: true,
  ensureVideo: false,
  enableAacPriv: false,
  mseDecErrSkip: 2,
  maxAudioFramesDrift: 5,
  forceKeyFrameOnDiscontinuity: false,
  maxRemuxBufferSec: 30,

  wasmDecoderEnabled: !UserAgentInfo.mobile,
  videoDropFramePolicy: VideoDropFramePolicy.AUTO,
  videoDecBlockPolicy: VideoDecBlockPolicy.WAITING,
  videoFrameBufferSize: 512 * MEBIBYTE,
  maxVideoDecThreads: 8,
  mainThreadRendering: false,
  mainThreadDecoding: false,
  playbackAbilityCacheTimeout: 24 * 60 * 60 * 1000,
};

/** For callers that say that the source is a playlist. */
const playlistDefaults: KernelOptions = { maxRetry: 1 };

/** Makes the settings of a kernel from those of its caller, which stay as they are. */
export function processConfig(options: KernelOptions): KernelConfig {
  const { src, preprocessUrl, logger, ...plain } = options;
  // Whatever can't travel to a worker is left out here already.
  const given: KernelOptions = JSON.parse(JSON.stringify(plain));
  const config: KernelConfig = {
    ...defaultConfig,
    ...(given.isLive === true && { videoFrameBufferSize: 100 * MEBIBYTE }),
    ...(isHlsBox(given.box) && playlistDefaults),
    ...given,
    ...(src !== undefined && { src }),
    ...(preprocessUrl !== undefined && { preprocessUrl }),
    ...(logger !== undefined && { logger }),
  };
  if (typeof Worker === "undefined") config.webWorker = false;
  config.startPlayBufferSec = Math.min(5, Math.max(0, config.startPlayBufferSec));
  config.autoPlaybackRateConf &&= withValidRules(config.autoPlaybackRateConf);
  return config;
}

function withValidRules(rates: PlaybackRateConfig): PlaybackRateConfig {
  const rule = rates.rule
    ?.filter(({ rate, lower, upper }) => upper > lower && rate > 0)
    .sort((a, b) => b.rate - a.rate);
  // One rule alone would have nothing to change to.
  return rule && rule.length >= 2 ? { ...rates, rule } : rates;
}
