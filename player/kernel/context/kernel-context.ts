import type { Logger } from "#logging";
import type { CodecType, CoreType, DemuxerType, ErrorRecord, TrackType } from "#player/base";
import type { CanvasOutput, DecConfig, DecodeServices } from "#player/decode";
import type { KeyTimeEntry, RemuxConfig } from "#player/pipeline";
import type { KernelBus } from "../bus/kernel-events.ts";
import type { MseManager } from "../core/mse/mse-manager.ts";
import type { FallbackRegistry } from "../fallback/fallback-registry.ts";
import type { Fragment } from "../source/fragment.ts";
import type { PlaybackHevcTest } from "../source/hevc-test.ts";
import type { PlaylistLevel } from "../source/level.ts";
import type { LevelContext } from "../source/level-context.ts";
import type { KernelSource } from "../source/media-desc.ts";
import type { FirstFrameTracker } from "../stats/first-frame.ts";
import type { FpsMeter } from "../stats/fps-meter.ts";
import type { LoadRecord } from "../stats/load-record.ts";
import type { KernelTimer } from "../time/kernel-timer.ts";
import type { LiveTime } from "../time/live-time.ts";
import type { TimeRange } from "./buffered.ts";
import type { KernelConfig } from "./config.ts";
import type { KernelStat } from "./kernel-stat.ts";
import type { YuvParams } from "./yuv-params.ts";

/**
 * What every part of one kernel is given: the shared services, the state of the load, and what can be
 * told from both. The kernel makes it first and destroys it last; nobody else destroys what it holds.
 */
export interface KernelContext extends DecodeServices {
  readonly id: number;
  readonly video: HTMLMediaElement;
  readonly config: KernelConfig;
  readonly logger: Logger;
  readonly evt: KernelBus;
  readonly timer: KernelTimer;
  readonly liveTime: LiveTime;
  readonly hevcTest: PlaybackHevcTest;
  readonly fallback: FallbackRegistry;
  readonly streamTime: StreamClock;
  readonly firstFrame: FirstFrameTracker;
  readonly fps: FpsMeter;
  /** Where pictures are drawn that the element can't decode. */
  readonly cOutput: CanvasOutput;
  readonly stat: KernelStat;
  /** Another one for every new source. */
  readonly loadRec: LoadRecord;
  /** Another one for every media description. */
  readonly lctx: LevelContext;
  /** While the core that owns it is attached to the element. */
  mse: MseManager | undefined;
  /** The first error since the last load. */
  error: ErrorRecord | undefined;

  // The source
  /** What the caller gave last, and when, in ms since 1970. */
  readonly originSrc: KernelSource | undefined;
  readonly srcUpdateTime: number;
  /** The address or object that is being played; empty when there is none. */
  readonly src: KernelSource;
  readonly yuvParams: YuvParams | undefined;
  readonly hasNextMediaDesc: boolean;
  /** Goes on to the next way of playing the source, if there is one. */
  nextMediaDesc(): boolean;
  /** Looks at the source again, now for this codec or this core. */
  reProcessSrc(codecType: CodecType | undefined, native: boolean | undefined): void;
  /** Setting it tells the container, and whether the source can be live. */
  demuxerType: DemuxerType | undefined;

  // Abilities of the source
  /** Live, and not watched behind the edge. */
  readonly live: boolean;
  readonly isLiveShift: boolean;
  readonly isLiveShiftVesk2: boolean;
  /** Every download but that of a live stream without a playlist. */
  readonly isDownloadInterruptible: boolean;
  readonly isAbrAvailable: boolean;
  readonly isAbrAvailableDuringPlaying: boolean;
  readonly isSwitchLevelByReload: boolean;
  /** The source also comes as H.264. */
  readonly canCodecFallback: boolean;
  isMediaSeekable(): boolean;
  /** -1 stands for automatic choice of the level. */
  verifyLevel(index: number, core: CoreType, track: TrackType): boolean;

  // Time and buffers, in seconds
  readonly currentTime: number;
  readonly playbackRate: number;
  /** -1 when nothing is buffered. */
  readonly bufferedSt: number;
  readonly bufferedEnd: number;
  /** Ahead of the current time. */
  readonly bufferedSec: number;
  readonly mediaBufferedSec: TimeRange;
  readonly bufferSliceNum: number;
  isTimeinBuffered(sec: number): boolean;
  currentBuffer(sec: number): TimeRange | undefined;
  /** The first range that starts later. */
  nextBuffer(sec: number): TimeRange | undefined;
  /** Frame counts of whatever shows the picture; nothing for sound. */
  readonly videoPlaybackQuality: VideoPlaybackQuality | undefined;
  updateVideoPlaybackQuality(total: number, dropped: number): void;

  // Live streams
  /** ms. */
  getLiveDelay(): number;
  /** Where playback belongs, in media seconds; 0 while unknown. */
  readonly liveLocalTime: number;
  updateLiveShiftStatuByTime(sec?: number): void;
  initLiveShiftVesk2StartSec(): void;
  /** Without a level or track, for the current level. */
  getVesk2LiveShiftUrl(playlist: string, level?: PlaylistLevel): string;
  /** ms. */
  getVesk2LiveShiftReloadInterval(level?: PlaylistLevel): number;
  /** ms since 1970. */
  getLiveShiftVesk2OffsetUTC(offsetMs: number): number;
  /** Seconds since the programme began. */
  getLiveShiftVesk2Duration(): number;

  // The pipeline
  /** Remux while a response arrives: possible, and in use. */
  streamingMuxEnabled: boolean;
  streamingMux: boolean;
  resetStreamingEnabled(): void;
  resetGopRemux(): void;
  updateFlvLiveAbrStat(): void;
  getRemuxConfig(): RemuxConfig;
  getDecConfig(): DecConfig;
}

/** Leads from the time stamps of the source to the element's timeline and back, in seconds. */
export interface StreamClock {
  /** What the element's time lags behind the stream's; absent while unknown. */
  localTimeOffset: number | undefined;
  getLocalTime(streamSec: number): number | undefined;
  getStreamTime(localSec: number): number | undefined;
  /** The key frame before that time, or one `step` places after it. */
  getKeyFrameTime(localSec: number, step?: number): KeyTime | undefined;
  reset(): void;
}

export interface KeyTime extends KeyTimeEntry {
  frag?: Fragment;
}
