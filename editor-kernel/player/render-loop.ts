import { errorToString, logger } from "../util/log.ts";
import { ErrorInfo } from "../vocabulary/errors.ts";
import { Timer } from "./timer.ts";

const TAG = "[startLoop]";

/**
 * Draws on a fixed beat: one time again and again until its frame is exact, or the time of the running
 * clock. While the draft or the canvas changes, beats can be locked out.
 */
export abstract class RenderLoop {
  private timer: Timer | undefined;
  private lockCount = 0;
  /** A still frame waits for the lock to go. */
  private isHeldUp = false;
  /** Replaced by whatever makes the beats in flight outdated. */
  private era = {};

  /** Whether the frame shown is exact. */
  protected abstract renderFreezeFrame(time: number): Promise<boolean>;
  protected abstract renderContinuous(): Promise<void>;
  protected abstract onRenderError(error: unknown): void;

  /** Replaces the running loop. With a freeze time, in seconds, it ends by itself. */
  startLoop(intervalMilliseconds: number, freezeTime?: number): void {
    this.stopLoop();
    const isStill = freezeTime !== undefined && !Number.isNaN(freezeTime);
    const timer = new Timer(async () => {
      this.isHeldUp = this.lockCount > 0 && isStill;
      if (this.lockCount > 0) return;
      try {
        if (!isStill) {
          await this.renderContinuous();
        } else if (await this.renderFreezeFrame(freezeTime)) {
          timer.stop();
          logger.i("[startLoop][renderFreezeFrame]", "complete at:", freezeTime);
        }
      } catch (error) {
        const code = error instanceof ErrorInfo ? error.code : undefined;
        logger.e(TAG, "render error:", errorToString(error), " code:", code);
        this.onRenderError(error);
      }
    }, intervalMilliseconds);
    this.timer = timer;
    timer.start();
  }

  stopLoop(): void {
    this.outdateBeats();
    this.timer?.stop();
    this.timer = undefined;
    this.isHeldUp = false;
  }

  lockRender(): void {
    this.lockCount++;
    this.outdateBeats();
  }

  unlockRender(): void {
    this.lockCount = Math.max(0, this.lockCount - 1);
    // It needn't wait for its next beat too.
    if (this.lockCount === 0 && this.isHeldUp) this.timer?.start();
  }

  /**
   * A beat that waits for its pictures may end after the loop was locked, stopped or replaced, and must
   * not draw then. Taken when the beat begins, this tells whether it still counts.
   */
  protected beginBeat(): () => boolean {
    const { era } = this;
    return () => this.era === era;
  }

  protected outdateBeats(): void {
    this.era = {};
  }
}
