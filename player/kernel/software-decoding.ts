/**
 * Stands for the software decoders until the kernel can import them: their types, and none of the
 * classes. Where there are none, video that the browser can't decode falls back to another codec of
 * the source, or ends in an error.
 */

import type { Logger, LogLevel } from "#logging";
import type {
  AspectRatio,
  CanvasContextType,
  CodecType,
  ColorInfo,
  Decoder,
  EngineEmitter,
  KEvents,
  StepType,
  VideoDecBlockPolicy,
  VideoDropFramePolicy,
  VideoRendererType,
} from "#player/base";
import type { ParsingDataPayload, RawDataPayload } from "#player/pipeline";

/** The addresses of one decoder. S is the build for SIMD, T the one for threads. */
export interface DecLibUrls {
  /** Under it the library is kept in local storage. */
  key: string;
  lib: string;
  libS: string;
  libT: string;
  libST: string;
  js: string;
  jsT: string;
  jsST: string;
  /** The worker script of the builds for threads. */
  jsW: string;
}

/** What the decoders and renderers are told when they start. */
export interface DecConfig {
  logLevel?: LogLevel;
  videoDropFramePolicy: VideoDropFramePolicy;
  videoFrameBufferSize: number;
  videoDecBlockPolicy: VideoDecBlockPolicy;
  maxVideoDecThreads: number;
  mainThreadRendering: boolean;
  mainThreadDecoding: boolean;
  preferCanvasType?: CanvasContextType;
  preferCanvasColorSpace?: PredefinedColorSpace;
}

/** The canvas on which decoded pictures are drawn. */
export interface CanvasOutput {
  readonly rendererType: VideoRendererType;
  readonly canvas: HTMLCanvasElement;
  updateRendererType(type: VideoRendererType): void;
  reset(): void;
  destroy(): void;
}

export interface ScreenshotOptions {
  /** Comes back with the answer. */
  id?: string | number;
  colorSpace?: PredefinedColorSpace;
}

/** Decodes the video and draws it, while the media element plays the sound and keeps the time. */
export interface CanvasCore<MediaInfo = unknown> {
  /** The canvas shows the picture of the element's current time. */
  readonly isCanvasRenderer: boolean;
  /** It has no picture to show yet, or again. */
  readonly waiting: boolean;
  readonly decBufLow: boolean;
  /** Whether the element stays paused when pictures are ready; absent while nobody has decided. */
  pausedOnWaiting?: boolean;
  init(codecType: CodecType, bitDepth: number): void;
  start(): void;
  appendData(data: RawDataPayload): void;
  onParsingData(data: ParsingDataPayload): void;
  endOfData(): void;
  setMediaInfo(info: MediaInfo): void;
  heartbeat(): void;
  seek(sec: number, seekId: number): void;
  /** What is buffered is dropped. */
  seekWithLoad(): void;
  /** From that media time on, the pictures come from the given decoder. */
  decoderChange(decoder: Decoder, timeOffsetSec: number): void;
  step(type: StepType): void;
  screenshot(options: ScreenshotOptions): void;
  destroy(): void;
}

/** What a canvas core uses of the kernel that it draws for. */
export interface CanvasHost {
  readonly video: HTMLMediaElement;
  readonly logger: Logger;
  readonly evt: EngineEmitter<CanvasEvents>;
  readonly cOutput: CanvasOutput | undefined;
  getDecConfig(): DecConfig;
  updateVideoPlaybackQuality(total: number, dropped: number): void;
}

export interface SoftwareDecoding {
  CanvasOutput?: new (logger: Logger, config: DecConfig) => CanvasOutput;
  /** Compressed video. */
  VideoDecProxy?: new (
    host: CanvasHost,
  ) => CanvasCore;
  /** Raw pictures. */
  YuvRenderer?: new (
    host: CanvasHost,
  ) => CanvasCore;
  /** What the browser can draw with; found once for each page. */
  graphics?: { webGL: boolean; performance: boolean; vendor?: string; renderer?: string };
}

export const softwareDecoding: SoftwareDecoding = {};

/** What canvas cores tell the kernel. */
export interface CanvasEvents {
  [KEvents.DEC_VIDEO_READY]: undefined;
  [KEvents.DECODER_WAITING]: undefined;
  /** `time` in ms, negative when unknown. */
  [KEvents.STEP]: { type?: StepType; time: number };
  [KEvents.DECODER_SEEK]: { id: number; hitCache?: boolean; preventFollowUp?: boolean };
  [KEvents.DECODER_MEDIA_INFO]: DecodedPictureFormat;
  [KEvents.VIDEO_RENDERER_CHANGE]: RendererChange | undefined;
  [KEvents.RENDERER_INIT_COMPLETE]: { type: string };
  [KEvents.RENDERER_DRAW]: DrawnFrame;
  /** `hitCache` names the cache that served the library; `duration` in ms. */
  [KEvents.DEC_LIB_LOADED]: { lib?: unknown; hitCache: string; duration: number };
}

export interface DecodedPictureFormat {
  width: number;
  height: number;
  codedWidth: number;
  codedHeight: number;
  sar: AspectRatio;
  profile: string;
  level: string;
  chromaFormat: string;
  bitDepth: number;
  colorInfo?: ColorInfo;
}

export interface RendererChange {
  enabled: boolean;
  type: VideoRendererType;
  /** Only while the canvas shows the picture. */
  canvas?: HTMLCanvasElement;
}

export interface DrawnFrame {
  expectedDisplayTime: number;
  width: number;
  height: number;
  presentationTime?: number;
  presentedFrames?: number;
  processingDuration?: number;
  /** Seconds. */
  mediaTime?: number;
}
