import type { Destroyable, StreamType } from "#player/base";
import type { RemuxConfig } from "#player/pipeline";
import type { LoaderContext, LoaderStats } from "../net/request.ts";

/** Received bytes on their way to the pipeline. */
export interface ReceivedPart {
  context: LoaderContext;
  /** Belongs to the feeder from now on: the buffer goes to the worker. */
  data?: Uint8Array<ArrayBuffer>;
  stats: LoaderStats;
  /** Continues the timeline of the part before. */
  remuxContiguous?: boolean;
  discontinuity?: boolean;
  /** An initialisation segment, which serves many fragments. */
  initData?: Uint8Array;
  /** Seconds; replaces the time that the fragment states. */
  liveShiftOffset?: number;
  /** The response is handed on while it arrives. */
  progress?: boolean;
}

/** Where a stream leaves its bytes: the door to the pipeline, or the source of raw pictures. */
export interface Feeder extends Destroyable {
  readonly id: StreamType;
  /** Seconds. */
  totalDuration: number;
  /** Comes before the first part. */
  init(): void;
  onFragProgress(part: ReceivedPart): void;
  /** The last part of a fragment, possibly without bytes. */
  onFragLoaded(part: ReceivedPart): void;
  /** Results of earlier bytes are expired from now on. `jump` says that the next time is not exact. */
  reset(jump: boolean): void;
  /** Nothing follows. */
  end(): void;
  updateConfig(config: RemuxConfig): void;
  /** File extension of the source, with its dot. */
  updateSuffix(suffix: string): void;
}
