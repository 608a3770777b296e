import type { Logger, LogSink } from "#logging";
import type { TypedEmitter } from "#player/base";
import type { KernelOptions, LevelTimeInfo, VeskPlayerKernel } from "#player/kernel";
import type { FullscreenType, SubContainerType } from "./enums.ts";
import type { PlayerError, PlayerEventPayloads } from "./events.ts";
import type { Controls, PlayerSource, Preload, StoredAttributes } from "./options.ts";
import type { Plugin } from "./plugin/player-plugin.ts";

/** A player that behaves like a media element inside a container of the page. */
export interface WebPlayer extends StoredAttributes, TypedEmitter<PlayerEventPayloads> {
  readonly version: string;
  readonly packVersion: string;

  // Of the media element
  crossOrigin: string | null;
  readonly networkState: number;
  preload: Preload;
  readonly buffered: TimeRanges | undefined;
  readonly played: TimeRanges | undefined;
  readonly seekable: TimeRanges | undefined;
  readonly readyState: number;
  readonly seeking: boolean;
  currentTime: number;
  readonly duration: number;
  readonly paused: boolean;
  readonly ended: boolean;
  defaultPlaybackRate: number;
  playbackRate: number;
  autoplay: boolean;
  loop: boolean;
  controls: Controls;
  volume: number;
  muted: boolean;
  defaultMuted: boolean;
  readonly videoWidth: number;
  readonly videoHeight: number;
  poster: string;
  disablePictureInPicture: boolean;
  disableRemotePlayback: boolean;
  playsinline: boolean;

  // Of the engine
  src: PlayerSource;
  config: KernelOptions | undefined;
  currentLevel: number;
  nextLevel: number;
  audioTrack: number;
  currentVideoFrame: number;
  readonly totalVideoFrames: number;
  readonly currentLevelTimeInfo: LevelTimeInfo | undefined;
  readonly audienceStat: Record<string, unknown> | undefined;
  readonly videoFrameCallbackActivated: boolean;
  readonly kernel: VeskPlayerKernel | undefined;
  readonly kernelType: "unknown" | "pirel" | "vesk-player-kernel";

  // Of the player itself
  readonly error: PlayerError | undefined;
  readonly isLiveShift: boolean;
  objectFit: string;
  outputLogger: LogSink | undefined;
  readonly instanceId: number;
  readonly logger: Logger;
  readonly video: HTMLVideoElement | undefined;
  /** While the engine decodes in software. */
  readonly canvas: HTMLCanvasElement | undefined;
  readonly mainContainer: HTMLElement | undefined;
  readonly videoLayer: HTMLElement | undefined;
  readonly videoInteractiveLayer: HTMLElement | undefined;

  load(): void;
  /** Resolves even when the browser refuses. */
  play(): Promise<void>;
  pause(): void;
  refresh(): void;
  jumpToLive(): void;
  /** Both in ms. */
  getStreamTime(mediaMs: number): number;
  /** Nothing when no picture comes in time. */
  screenshot(): Promise<ImageData | undefined>;
  requestVideoFrameCallback(callback: VideoFrameRequestCallback): number;
  cancelVideoFrameCallback(id: number): void;
  setPreprocessSrcFunc(process: (src: PlayerSource) => PlayerSource): void;
  setPreprocessURL(process: KernelOptions["preprocessUrl"]): void;

  readonly requestFullscreen: (type?: FullscreenType) => void;
  readonly exitFullscreen: (type?: FullscreenType) => void;
  isFullscreen(type?: FullscreenType): boolean;
  isFullscreenAvailable(type?: FullscreenType): boolean;
  requestPictureInPicture(): Promise<PictureInPictureWindow>;
  isPictureInPictureAvailable(): boolean;

  createSubContainer(type?: SubContainerType): HTMLDivElement;
  removeSubContainer(element: HTMLElement): void;
  getPluginInstance(label: string): Plugin | undefined;
  getAllPlugins(): Plugin[];
  destroy(): void;
}
