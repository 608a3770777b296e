/** How the page talks to the decoder worker and to the rendering worker. */

import type { ClockSync, CodecType, StepType, VideoRendererType, WasmDecoder } from "#player/base";
import type { RawDataPayload, WorkerReply, YuvFrame } from "#player/pipeline";
import type { PictMode } from "./canvas/pict-mode.ts";
import type {
  DecConfig,
  DecLib,
  DecMediaInfo,
  DroppedFrames,
  ScreenshotOptions,
} from "./contracts.ts";

export const VideoWorkerCommand = {
  INIT_265: "init265",
  APPEND_DATA: "appendData",
  MEDIA_INFO: "mediaInfo",
  UPDATE_STATE: "updateState",
  RESET: "reset",
  DESTROY: "destroy",
  STEP: "step",
  SEEK: "seek",
  END_OF_DATA: "endOfData",
  DEC_DROP_FRAME: "dropFrame",
  INIT_RENDERER: "initRenderer",
  SCREENSHOT: "screenshot",
} as const;

type Command = typeof VideoWorkerCommand;

/** The thread that obeys the messages, as far as it is needed for that. */
export interface WorkerScope {
  postMessage(reply: WorkerReply, options?: { transfer: ArrayBuffer[] }): void;
}

/** What moves with a picture to another thread. */
export function planeBuffers({ y, u, v }: YuvFrame): ArrayBuffer[] {
  const buffers = [y, u, v].map(({ bytes }) => bytes.buffer);
  return buffers.filter((buffer) => buffer instanceof ArrayBuffer);
}

/** What starts a decoder, in a worker or on the page's thread. */
export interface DecoderStart {
  id: number;
  lib: DecLib;
  config: DecConfig;
  simd: boolean;
  threads: number;
  sync: ClockSync;
  codecType: CodecType;
  decoderType: WasmDecoder;
}

/** What the decoder is told of playback, again and again. */
export interface DecoderState {
  /** ms; -1 while unknown. */
  streamTime: number;
  output: VideoRendererType;
  /** The renderer wants pictures. */
  active: boolean;
  /** Pictures that it holds, and those that it may. */
  frameBufLen: number;
  maxFrameBufLen: number;
  playbackRate: number;
}

/** The same for the renderer. */
export interface RendererState {
  /** ms; -1 while unknown. */
  streamTime: number;
  /** Of the canvas on the page, in device pixels. */
  width: number;
  height: number;
  /** The element has ended. */
  stoped: boolean;
  output: VideoRendererType;
  maxFrameBufLen: number;
  pictMode: PictMode;
}

/** What a worker's logger needs to know. */
interface WorkerLogging {
  contextId: number;
  hasExternalLogger: boolean;
}

/** Taken by both workers. `time` in ms. */
type SharedMessage =
  | { cmd: Command["MEDIA_INFO"]; mediaInfo: DecMediaInfo }
  | { cmd: Command["RESET"]; decId: number; seeking: boolean }
  | { cmd: Command["SEEK"]; time: number; id: number }
  /** The last one: the page ends the worker right after it. */
  | { cmd: Command["DESTROY"] };

export type DecoderMessage =
  | ({ cmd: Command["INIT_265"] } & DecoderStart & WorkerLogging)
  | ({ cmd: Command["UPDATE_STATE"] } & DecoderState)
  | { cmd: Command["APPEND_DATA"]; data: RawDataPayload }
  | { cmd: Command["END_OF_DATA"] }
  | SharedMessage;

export type RendererMessage =
  | ({
      cmd: Command["INIT_RENDERER"];
      id: number;
      config: DecConfig;
      canvas: OffscreenCanvas;
      sync: ClockSync;
      /** Of the page's settings, which a worker doesn't have. */
      decoderUrl?: string;
    } & WorkerLogging)
  | ({ cmd: Command["UPDATE_STATE"] } & RendererState)
  | { cmd: Command["APPEND_DATA"]; frame: YuvFrame }
  | { cmd: Command["END_OF_DATA"]; isEnd: boolean }
  | { cmd: Command["STEP"]; type: StepType }
  | { cmd: Command["DEC_DROP_FRAME"]; data: DroppedFrames }
  | { cmd: Command["SCREENSHOT"]; options: ScreenshotOptions }
  | SharedMessage;
