/** What the software decoders need of the player kernel that they work for. */

import type { Logger } from "#logging";
import type { Destroyable, EngineEmitter, WasmDecoder } from "#player/base";
import type { CanvasOutput } from "./canvas/canvas-output.ts";
import type { DecConfig, DecLibUrls, DecodeEvents } from "./contracts.ts";

/** What a canvas core uses of the kernel that it draws for. */
export interface DecodeContext extends DecodeServices {
  /** The kernel's number, for the log lines of workers. */
  readonly id: number;
  readonly video: HTMLMediaElement;
  /** Of the element, in seconds. */
  readonly currentTime: number;
  readonly logger: Logger;
  readonly evt: EngineEmitter<DecodeEvents>;
  readonly timer: DecodeTimer;
  readonly config: DecodeSettings;
  readonly stat: DecodeStat;
  readonly cOutput: CanvasOutput | undefined;
  getDecConfig(): DecConfig;
  updateVideoPlaybackQuality(decoded: number, dropped: number): void;
}

/** What the kernel has to do for the decoders' libraries alone. */
export interface DecodeServices {
  readonly isSimdSupported: boolean;
  readonly isThreadsSupported: boolean;
  createFileLoader(): FileLoader;
  /** `reload` is called when a library that came from a cache, or uses threads, can't start. */
  registerLibraryReload(reload: () => void): Destroyable;
}

/** Timers that go on at full pace while the page is hidden. */
interface DecodeTimer {
  addInterval(callback: () => void, ms: number): number;
  removeInterval(id: number | undefined): void;
}

/** What the kernel is told to do. */
export interface DecodeSettings {
  logger?: unknown;
  maxVideoDecThreads: number;
  mainThreadDecoding: boolean;
  /** Addresses in place of the built-in ones. */
  videoDecUrls?: { [Kind in WasmDecoder]?: DecLibUrls };
  decLibConnectionTimeout: number;
  decLibLoadingMaxRetry: number;
  decLibLoadingRetryDelay: number;
}

/** What is known about the load; the kernel's reports read it. */
interface DecodeStat {
  readonly mainThreadRendering?: boolean;
  readonly preferNativeLoader?: boolean;
  wasmThreadsEnabled?: boolean;
  wasmLibHitCache?: string;
  wasmSimd?: boolean;
  /** How many. */
  wasmThreads?: number;
  wasmDecoder?: WasmDecoder;
  frameBufLen: number;
}

/** Fetches one file, with time-outs and retries. Nothing is called after `destroy`. */
export interface FileLoader extends Destroyable {
  load(request: FileRequest, callbacks: FileCallbacks, config: FileLoading): void;
}

export interface FileRequest {
  url: string;
  responseType: "arraybuffer" | "text";
  progress: false;
  preferNative?: boolean;
}

interface FileCallbacks {
  onEnd(request: unknown, data: ArrayBuffer | string | undefined): void;
  /** Retries follow unless the failure is fatal. */
  onError(request: unknown, failure: { fatal: boolean; code: number; errMessage: string }): void;
}

/** In ms; 0 for none. */
interface FileLoading {
  connectionTimeout: number;
  transmissionTimeout: number;
  maxRetry: number;
  retryDelay: number;
}
