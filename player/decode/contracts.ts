/**
 * What passes between the software decoders, their renderer and the player kernel, and the contracts
 * of the parts that can stand in for each other: decoder adapters and frame sinks.
 */

import type { LogLevel } from "#logging";
import type {
  AspectRatio,
  CanvasContextType,
  ColorInfo,
  Destroyable,
  ErrorDetails,
  ErrorRecord,
  KEvents,
  StepType,
  VideoDecBlockPolicy,
  VideoDropFramePolicy,
  VideoRendererType,
  WasmDecoder,
} from "#player/base";
import type { VideoUnit, YuvFrame } from "#player/pipeline";
import type { PictMode } from "./canvas/pict-mode.ts";

/** What decoder and renderer are told when they start. */
export interface DecConfig {
  logLevel?: LogLevel;
  videoDropFramePolicy: VideoDropFramePolicy;
  /** Bytes of decoded pictures that the renderer may keep. */
  videoFrameBufferSize: number;
  videoDecBlockPolicy: VideoDecBlockPolicy;
  maxVideoDecThreads: number;
  mainThreadRendering: boolean;
  mainThreadDecoding: boolean;
  preferCanvasType?: CanvasContextType;
  preferCanvasColorSpace?: PredefinedColorSpace;
}

// Decoder libraries

/** The addresses of one decoder. S is the build for SIMD, T the one for threads. */
export interface DecLibUrls {
  /** Under it the library is kept in local storage. */
  key: string;
  lib: string;
  libS?: string;
  libT?: string;
  libST?: string;
  /** Also runs the build for SIMD. */
  js: string;
  jsT?: string;
  jsST?: string;
  /** The worker script of the builds for threads. */
  jsW?: string;
  /** SHA-256 of the files, in hexadecimal, where they aren't those that the application knows. */
  digests?: string[];
}

/** One file of a decoder library; without data while it is still on its way. */
export interface DecLibPart<Data extends string | Uint8Array> {
  url: string;
  data?: Data;
}

/** One loaded decoder library. */
export interface DecLib {
  /** The glue script. */
  js: DecLibPart<string>;
  wasm: DecLibPart<Uint8Array<ArrayBuffer>>;
  /** What the threads of the library start from; only a build for threads has it. */
  jsw?: DecLibPart<string>;
  /** Those of the configured addresses: files that may run besides the ones that the application knows. */
  digests?: string[];
}

/** What served a library: the page's memory, local storage, or neither. */
export type LibraryCache = "mem" | "ls" | "none";

// Decoder adapters

/** One decoder library behind the operations that the scheduler calls. */
export interface DecoderAdapter {
  /** Starts the library and makes the decoder. Rejects when it can't. */
  init(lib: DecLib, simd: boolean, threads: number): Promise<void>;
  /** Pushes one access unit; `pts` in ms. */
  pushNalus(units: VideoUnit[], pts: number, endOfStream?: boolean): void;
  /** Asks for the next picture, which comes as `DECODER_FRAME` before this returns. */
  nextFrame(): void;
  /** Nothing comes out before more is pushed. */
  isWaitingData(): boolean;
  /** Input that has not come out as a picture yet. */
  getPendingNALNumber(): number;
  /** The access unit that was pushed last is complete. */
  endOfFrame(): void;
  /** No more is pushed: the pictures inside may come out. */
  flush(): void;
  /** Forgets the times before a discontinuity, and keeps the decoder. */
  reset(): void;
  /** Replaces the decoder by a new one. */
  rebuild(): void;
  free(): void;
}

/** A picture as an adapter hands it out: its planes are valid only while the event is handled. */
export interface DecoderFrameEvent {
  frame: YuvFrame;
  /** When its decoding began, on the thread's performance clock. */
  startTime: number;
}

export interface DecodedPictureEvent {
  frame: YuvFrame;
  /** Raised by every reset, so that what was under way by then can be told. */
  decId: number;
  /** Totals of the decoder. */
  decoded: number;
  droped: number;
}

/** What is known of the video besides its pictures. */
export interface DecMediaInfo {
  rotation?: number;
  fps?: number;
  colorInfo?: ColorInfo;
  sar?: AspectRatio;
}

// Frame sinks

/** Draws pictures on a canvas. */
export interface FrameSink extends Destroyable {
  readonly type: CanvasContextType;
  /** A picture given now would be drawn. */
  readonly ready: boolean;
  readonly drawData: DrawData;
  /** Answers a promise when it has to prepare first: of whether it has drawn the picture after all. */
  drawFrame(
    picture: YuvFrame,
    colorInfo?: ColorInfo,
    rotation?: number,
  ): Promise<boolean> | undefined;
  setPictMode(mode: PictMode): void;
  /** Answers whether that changes anything. */
  updatePreferCanvasColorSpace(colorSpace?: PredefinedColorSpace): boolean;
  clear(): void;
}

/** The last picture of a sink, and how it was drawn. */
export interface DrawData {
  buffer?: YuvFrame;
  colorInfo?: ColorInfo;
  /** Degrees. */
  rotation: number;
  matrix?: ColorMatrix;
}

/**
 * Leads from YUV to RGB, both from 0 to 1: what is added to Y, Cb and Cr, then the factors of the
 * three sums for red, for green and for blue.
 */
export type ColorMatrix = readonly number[];

// Screenshots

export interface ScreenshotOptions {
  /** Comes back with the answer. */
  id?: string | number;
  colorSpace?: PredefinedColorSpace;
}

/** `pts` in ms. */
export type ScreenshotResult = { pts: number; id?: string | number } & (
  | { image: ImageData }
  | { errorCode: ErrorDetails; errorMessage: string }
);

// Events

/** What decoder and renderer raise by themselves, wherever they run. */
export interface DecoderEvents {
  [KEvents.DEC_INIT_COMPLETE]: { simd: boolean; threads: number; decoderType: WasmDecoder };
  [KEvents.DECODER_FRAME]: DecoderFrameEvent;
  [KEvents.DECODER_IMG]: DecodedPictureEvent;
  [KEvents.DECODER_SEEK]: DecoderSeek;
  /** What the renderer holds is no longer what comes next. */
  [KEvents.RENDERER_BUF_EXPIRED]: undefined;
  /** The last access unit went in, or more have come after it. */
  [KEvents.DECODER_DATA_END]: { decId: number; isEnd: boolean };
  [KEvents.DECODER_BUF_LOW]: undefined;
  [KEvents.DECODER_DROP_FRAME]: DroppedFrames;
  [KEvents.DECODER_MEDIA_INFO]: DecodedPictureFormat;
  [KEvents.ERROR]: ErrorRecord;
}

export interface RendererEvents {
  [KEvents.RENDERER_INIT_COMPLETE]: { type: CanvasContextType };
  /** There are enough pictures to go on. */
  [KEvents.DEC_VIDEO_READY]: undefined;
  /** There are none in time. */
  [KEvents.DECODER_WAITING]: undefined;
  /** `time` in ms. */
  [KEvents.RENDERER_SEEK]: { hitCache: boolean; time: number; id: number };
  [KEvents.RENDERER_BUF_UPDATE]: RendererBuffer;
  [KEvents.RENDERER_DRAW]: RendererDrawInfo;
  /** The sink is still preparing itself. */
  [KEvents.RENDERER_WAITING]: undefined;
  [KEvents.RENDERER_WAITING_END]: undefined;
  /** `time` in ms, negative when unknown. */
  [KEvents.STEP]: { type?: StepType; time: number };
  [KEvents.SCREENSHOT]: ScreenshotResult;
  [KEvents.ERROR]: ErrorRecord;
}

/** Everything that canvas cores and their workers say on the kernel's bus, or hear there. */
export interface DecodeEvents extends DecoderEvents, RendererEvents {
  /** `duration` in ms. */
  [KEvents.DEC_LIB_LOADED]: { lib: DecLib; hitCache: LibraryCache; duration: number };
  [KEvents.VIDEO_RENDERER_CHANGE]: RendererChange | undefined;
  [KEvents.VISIBILITY_CHANGE]: { hidden: boolean };
}

export interface DecoderSeek {
  id: number;
  /** The decoder gets there with the data that it holds. */
  hitCache: boolean;
  /** A later seek has taken its place. */
  preventFollowUp?: boolean;
}

export interface DroppedFrames {
  /** In ms. */
  frames: { pts: number }[];
  decId: number;
}

export interface DecodedPictureFormat {
  width: number;
  height: number;
  codedWidth: number;
  codedHeight: number;
  sar?: AspectRatio;
  profile: string;
  level: string;
  chromaFormat: string;
  bitDepth: number;
  colorInfo?: ColorInfo;
}

export interface RendererBuffer {
  /** The decoder shall go on. */
  needMore: boolean;
  /** Pictures after the current one. */
  yuvBufLen: number;
  desc: "append" | "seek" | "seek reset" | "update" | "reset";
}

/** The web's metadata of a video frame, and the pictures that are left. */
export interface RendererDrawInfo {
  /** On the page's performance clock, in ms; both are the moment of drawing. */
  expectedDisplayTime: number;
  presentationTime: number;
  presentedFrames: number;
  /** Seconds from its way into the decoder. */
  processingDuration?: number;
  /** Seconds. */
  mediaTime: number;
  width: number;
  height: number;
  yuvBufLen: number;
}

export interface RendererChange {
  enabled: boolean;
  type: VideoRendererType;
  /** Only while the canvas shows the picture. */
  canvas?: HTMLCanvasElement;
}
