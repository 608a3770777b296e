import type { Logger } from "#logging";

/** The stages from the start of a load to its first picture. */
export const FirstFrameStage = {
  START: "start",
  MANIFEST: "manifest",
  LEVEL: "level",
  STREAM_CONNECTED: "streamConnected",
  DATA: "data",
  DEMUX: "demux",
  SEGMENT: "segment",
  CANPLAY: "canplay",
  LOADEDMETADATA: "loadedmetadata",
  LOADEDDATA: "loadeddata",
  SEEKED: "seeked",
} as const;

export type FirstFrameStage = (typeof FirstFrameStage)[keyof typeof FirstFrameStage];

/** Times them. */
export declare class FirstFrameTracker {
  /** `isMediaSourceClosed` says that nothing will be shown: there the first segment ends the wait. */
  constructor(logger: Logger, isMediaSourceClosed: () => boolean);
  /** ms since 1970; 0 while the first picture hasn't come. */
  readonly complete: number;
  /** ms. */
  readonly duration: number;
  readonly details: Record<string, number>;
  start(): void;
  /** Answers whether the first picture is there. */
  process(stage: FirstFrameStage, time?: number): boolean;
  onDownloadError(): void;
  onRetry(): void;
}
