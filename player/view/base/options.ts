import type { LogSink } from "#logging";
import type { LiveShiftType } from "#player/base";
import type { KernelOptions, KernelSource } from "#player/kernel";
import type { PluginOptions } from "../plugin/registry.ts";

/**
 * Attributes that the player only keeps, for plugins and for the next engine. They live in the
 * options that the player was made with.
 */
export interface StoredAttributes {
  videoId?: string;
  previewUrl?: string;
  maskUrl?: string;
  disableMask?: boolean;
  disableDownload?: boolean;
  /** Only false lets the engine choose the quality, from the next source on. */
  disableAdaptive?: boolean;
  productName?: string;
  prefetch?: boolean;
  showProgress?: boolean;
  showTime?: boolean;
  disableHotkey?: boolean;
  disableDanmaku?: boolean;
  danmakuRendering?: boolean;
  showInfoPanel?: boolean;
  showNext?: boolean;
  showPrev?: boolean;
  /** What the page says about itself in logs; may hold secrets. */
  bizData?: BizData;
  liveTime?: LiveTime;
  liveShiftType?: LiveShiftType;
}

export type BizData = Record<string, unknown>;

export interface LiveTime {
  start: number;
  end: number;
}

/** What a player is made with. */
export interface WebPlayerOptions extends StoredAttributes {
  src?: PlayerSource;
  config?: KernelOptions;
  /** By plugin label. */
  plugins?: PluginOptions;
  /** Takes the lines of the player's log. */
  logger?: LogSink;
  crossOrigin?: string | null;
  preload?: Preload;
  defaultPlaybackRate?: number;
  playbackRate?: number;
  autoplay?: boolean;
  loop?: boolean;
  controls?: Controls;
  volume?: number;
  muted?: boolean;
  defaultMuted?: boolean;
  disablePictureInPicture?: boolean;
  disableRemotePlayback?: boolean;
  playsinline?: boolean;
  poster?: string;
}

export type Preload = "" | "none" | "metadata" | "auto";

/** For the control bar, which shows itself unless this is false. */
export type Controls = boolean | "default";

/** What the kernel plays, or a live feed: a record with the addresses of one live stream. */
export type PlayerSource = KernelSource;
