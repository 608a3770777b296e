import type { Logger } from "#logging";
import type { TrackType } from "#player/base";
import type { MediaSegment, ParsingInitSegmentPayload } from "#player/pipeline";
import type { KernelBus } from "../../bus/kernel-events.ts";
import type { KernelConfig } from "../../config.ts";
import type { KernelStat } from "../../context/kernel-stat.ts";
import type { KernelTimer } from "../../time/kernel-timer.ts";

/** Buffered seconds. */
export interface TimeRange {
  start: number;
  end: number;
}

/** Feeds one media element through a media source. */
export declare class MseManager {
  constructor(
    config: KernelConfig,
    stat: KernelStat,
    logger: Logger,
    evt: KernelBus,
    timer: KernelTimer,
  );
  readonly stat: { mseBufferFull: number; mseRemove: number; mseUpdate: number };
  readonly readyState: ReadyState;
  readonly trackBufInfo: { [Type in TrackType]?: { st: number; ed: number }[] };

  attach(element: HTMLMediaElement): void;
  trackInfo(payload: ParsingInitSegmentPayload): void;
  mediaSegment(segments: MediaSegment[]): void;
  updateDuration(sec: number): void;
  setStartBufSec(sec: number): void;
  refresh(): void;
  /** Without arguments everything that is buffered or queued goes. */
  clean(start?: number, end?: number, type?: TrackType): void;
  setAppendEnabled(enabled: boolean): void;
  getAppendEnabled(): boolean;
  endOfData(): void;
  ended(): boolean;
  destroy(): void;

  bufferedByType(type: TrackType): TimeRange;
  bufferedEndByType(type: TrackType): number;
  bufferSliceNumByType(type: TrackType): number;
  pendingSecByType(type: TrackType): number;
  pendingNum(): number;
  /** Seconds that are queued and not appended yet. */
  getBufferQueueSec(type?: TrackType): number;
  hasCleanUpTask(type?: TrackType): boolean;
  hasSourceBuffer(): boolean;
  hasTrackInfo(): boolean;
  hasSourceBufferAppendStarted(): boolean;
}
