import type { Logger } from "#logging";
import type { BizData } from "../base/options.ts";
import type { HostPlayerSource } from "./sources.ts";

/** A host app's own player, which draws into an element of ours. Lumora's window brings none. */
export interface HostPlayer {
  src: HostPlayerSource;
  readonly readyState: number;
  readonly seeking: boolean;
  readonly duration: number;
  readonly paused: boolean;
  readonly ended: boolean;
  readonly loop: boolean;
  /** What it does as soon as it can: "play", for one. */
  readonly actionOnReady: string;
  currentTime: number;
  muted: boolean;
  defaultMuted: boolean;
  defaultPlaybackRate: number;
  playbackRate: number;
  autoplay: boolean;
  objectFit: string;
  play(): Promise<void>;
  pause(): void;
  destroy(): void;
  screenshot(): Promise<ImageData | undefined>;
  isFullscreen(): boolean;
  fullScreen(orientation: "portrait"): void;
  exitFullScreen(): void;
  updateUserConfig(config: { biz: unknown }): void;
  on<Event extends keyof HostPlayerEvents>(
    event: Event,
    listener: (payload: HostPlayerEvents[Event]) => void,
  ): void;
}

export interface HostPlayerOptions {
  defaultMuted: boolean;
  muted: boolean;
  defaultPlaybackRate: number;
  playbackRate: number;
  autoplay: boolean;
  loop: boolean;
  objectFit: string;
  biz: BizData | undefined;
}

export type HostPlayerClass = new (
  element: HTMLElement,
  logger: Logger,
  options: HostPlayerOptions,
) => HostPlayer;

/** The class that the host app handed over, for all players made afterwards. */
export const hostPlayerClass: { current?: HostPlayerClass } = {};

export interface HostPlayerEvents extends Record<HostMediaEvent | "loadedmetadata", unknown> {
  resize: { data: { width: number; height: number } };
  error: { data: { type: string; originalError?: { code?: number; message?: string } } };
}

/** Those that mean the same as the media element's. */
export const hostMediaEvents = [
  "play",
  "playing",
  "pause",
  "timeupdate",
  "ended",
  "waiting",
  "seeked",
  "seeking",
] as const;

type HostMediaEvent = (typeof hostMediaEvents)[number];

/** After such an error the host's player is of no more use. */
export const fatalHostErrors = ["initFailed", "canNotInsert", "internal", "domLost"];
