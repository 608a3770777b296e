import type { LogSink } from "#logging";
import type { LiveShiftType } from "#player/base";
import type { KernelOptions, KernelSource } from "#player/kernel";

/** Attributes that a page may give with the options. Most are those of a media element. */
export interface PlayerSettings {
  crossOrigin: string | null;
  preload: Preload;
  defaultPlaybackRate: number;
  playbackRate: number;
  /** The element never plays by itself: the engine starts it. */
  autoplay: boolean;
  loop: boolean;
  /** For the control bar; the element never shows controls of its own. */
  controls: Controls;
  /** What lies outside 0 to 1 is brought within. */
  volume: number;
  muted: boolean;
  defaultMuted: boolean;
  disablePictureInPicture: boolean;
  disableRemotePlayback: boolean;
  /** Only false lets the engine choose the quality, from the next source on. */
  disableAdaptive: boolean | undefined;
  /** Phones would else play in fullscreen. */
  playsinline: boolean;
  liveShiftType: LiveShiftType;
  poster: string;
  /** Loads anew when it is written, also when the source is the same. */
  src: PlayerSource;
  config: KernelOptions | undefined;

  // For plugins and pages.
  videoId: string | undefined;
  disableDownload: boolean | undefined;
  disableHotkey: boolean | undefined;
  disableMask: boolean | undefined;
  showProgress: boolean | undefined;
  showTime: boolean | undefined;
  prefetch: boolean | undefined;
  showInfoPanel: boolean | undefined;
  productName: string | undefined;
  previewUrl: string | undefined;
  maskUrl: string | undefined;
  disableDanmaku: boolean | undefined;
  danmakuRendering: boolean | undefined;
  showNext: boolean | undefined;
  showPrev: boolean | undefined;
  /** What the page says about itself in logs; may hold secrets. */
  bizData: BizData | undefined;
  liveTime: LiveTime | undefined;
}

/**
 * By label: false keeps a plugin out of the player, an object is handed to it, anything else installs
 * it without options.
 */
export type PluginOptions = Readonly<Record<string, unknown>>;

/** What a player is made with. It keeps the record, and with it the attributes that are only kept. */
export interface WebPlayerOptions extends Partial<PlayerSettings> {
  /** By plugin label. */
  plugins?: PluginOptions;
  /** Takes the lines of the player's log. */
  logger?: LogSink;
}

export type BizData = Record<string, unknown>;

export interface LiveTime {
  start: number;
  end: number;
}

export type Preload = "" | "none" | "metadata" | "auto";

/** For the control bar, which shows itself unless this is false. */
export type Controls = boolean | "default";

/** What the kernel plays, or a live feed: a record with the addresses of one live stream. */
export type PlayerSource = KernelSource;
