import { ErrorDetails, ErrorTypes, raiseError, StepType } from "#player/base";
import type { MetadataPayload, VideoFrameInfo } from "#player/pipeline";
import { FrameIndex } from "./frame-index.ts";
import type { MseCore } from "./mse-core.ts";

/** Safely inside the picture that begins there. */
const INSIDE_SEC = 0.001;

type Core = Pick<MseCore<"currentTime" | "stat" | "video">, "canvas" | "context" | "emit">;

/** Goes to single pictures, by number where the source lists them. */
export class FrameSteps {
  private index: FrameIndex | undefined;

  constructor(private readonly core: Core) {}

  onMetadata({ videoFramesInfo }: MetadataPayload): void {
    // The description of a film in fragments lists none.
    if (videoFramesInfo?.length && !this.core.context.stat.isLive)
      this.index = new FrameIndex(videoFramesInfo);
  }

  onFrames(frames: readonly VideoFrameInfo[]): void {
    if (this.core.context.stat.isLive) return;
    this.index ??= new FrameIndex([]);
    this.index.update(frames);
  }

  clear(): void {
    this.index = undefined;
  }

  get total(): number {
    return this.index?.totalVideoFrames ?? -1;
  }

  get current(): number {
    return this.index?.timeToIndex(this.core.context.currentTime) ?? -1;
  }

  /** `byRate` is the time of the next picture by the frame rate, or -1. */
  next(byRate: number): void {
    const { canvas, context } = this.core;
    if (this.index && this.current >= this.total - 1) return;
    if (canvas?.isCanvasRenderer) canvas.step(StepType.NEXT);
    else this.goTo(this.index?.getNextFramePTSByTime(context.currentTime), byRate);
  }

  prev(byRate: number): void {
    const { canvas, context } = this.core;
    if (this.current === 0) return;
    if (canvas?.isCanvasRenderer) canvas.step(StepType.PREV);
    else this.goTo(this.index?.getPrevFramePTSByTime(context.currentTime), byRate);
  }

  goToIndex(index: number): void {
    const time = this.index?.isIndexInRange(index) ? this.index.indexToTime(index) : undefined;
    if (time !== undefined && time >= 0) {
      this.core.context.video.currentTime = time + INSIDE_SEC;
      return;
    }
    const reason = time === undefined ? "unsupported" : `${index} out of range: [0, ${this.total}]`;
    const error = { fatal: false };
    raiseError(
      this.core,
      ErrorTypes.MEDIA_ERROR,
      ErrorDetails.CANNOT_SEEK_BY_FRAME_INDEX,
      reason,
      error,
    );
  }

  private goTo(listed = -1, byRate: number): void {
    const { video } = this.core.context;
    if (listed >= 0) video.currentTime = listed + INSIDE_SEC;
    else if (byRate >= 0) video.currentTime = byRate;
  }
}
