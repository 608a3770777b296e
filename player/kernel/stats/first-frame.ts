import type { Logger } from "#logging";

const TAG = "first-frame";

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

/** In this order, with the names that reports use. Any of its stages completes an entry. */
const steps: readonly { name: string; stages: FirstFrameStage[] }[] = [
  { name: "first-loader-open", stages: ["start"] },
  { name: "manifest-duration", stages: ["manifest"] },
  { name: "level-duration", stages: ["level"] },
  { name: "stream-connected-duration", stages: ["streamConnected"] },
  { name: "first-package-duration", stages: ["data"] },
  { name: "first-remux-duration", stages: ["demux"] },
  { name: "first-segment-duration", stages: ["segment"] },
  { name: "first-meta-duration", stages: ["loadedmetadata"] },
  { name: "first-frame-duration", stages: ["loadeddata", "canplay", "seeked"] },
];

/** Times the stages. */
export class FirstFrameTracker {
  /** ms since 1970; 0 while the first picture hasn't come. */
  complete = 0;
  /** ms from the start to the first picture. */
  duration = 0;
  /** ms that each step took; the first is the time of the start itself, in ms since 1970. */
  details: Record<string, number> = {};
  private startTime = 0;
  private lastTime = 0;
  private remaining = steps;

  /** `isMediaSourceClosed` says that nothing will be shown: there the first segment ends the wait. */
  constructor(
    private readonly logger: Logger,
    private readonly isMediaSourceClosed: () => boolean,
  ) {}

  start(): void {
    this.logger.i(TAG, "start");
    this.complete = 0;
    this.duration = 0;
    this.details = {};
    this.startTime = performance.now();
    this.lastTime = 0;
    this.remaining = steps;
    this.process(FirstFrameStage.START, this.startTime);
  }

  /** Answers whether this stage was the last one. Stages that were skipped get no time. */
  process(stage: FirstFrameStage, at = 0): boolean {
    this.logger.i(TAG, "process type: ", stage, at, " complete: ", this.complete);
    const index = this.remaining.findIndex(({ stages }) => stages.includes(stage));
    const step = this.remaining[index];
    if (this.complete > 0 || !step) return false;
    const time = at || performance.now();
    this.remaining = this.remaining.slice(index + 1);
    const isEnd = stage === FirstFrameStage.SEGMENT && this.isMediaSourceClosed();
    if (this.remaining.length === 0 || isEnd) {
      this.duration = time - this.startTime;
      this.complete = Date.now();
      this.logger.i(TAG, "complete", this.duration, this.complete);
    }
    this.details[step.name] = this.lastTime ? Math.round(time - this.lastTime) : Date.now();
    this.lastTime = time;
    return this.complete > 0;
  }

  onDownloadError(): void {
    this.count("download_retry");
  }

  onRetry(): void {
    this.count("retry");
  }

  private count(name: string): void {
    this.details[name] = (this.details[name] ?? 0) + 1;
  }
}
