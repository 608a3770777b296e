import { type ErrorRecord, isTransTimeout, RetryType } from "#player/base";
import type { KernelContext } from "../context/kernel-context.ts";
import { isLiveFlv } from "../context/live-flv.ts";
import type { RetryEvent } from "../context/retry-record.ts";
import { Fallback } from "./fallback.ts";
import { FallbackType } from "./fallback-type.ts";
import { isMediaNetworkError } from "./rules.ts";

/**
 * Connects a live FLV stream again that has broken off. It may go on where it was; if it doesn't before
 * all that is buffered has been played, it is loaded anew.
 */
export class FlvLiveReload extends Fallback {
  private count = 0;
  /** How often it was connected again since it last went on. */
  private tries = 0;
  private timeout: number | undefined;

  /** `reconnect` takes the stream up where it broke off, and calls back when it goes on. */
  constructor(
    context: KernelContext,
    private readonly reconnect: (onBack: () => void) => void = () => {},
  ) {
    super(context, "fallback-flv-live-reload");
  }

  override getAvailable(): boolean {
    const { maxRetry } = this.context.config;
    return this.count < maxRetry || (maxRetry > 0 && this.hasPlayed);
  }

  run(error: ErrorRecord): RetryEvent | undefined {
    const { bufferedSec, config, stat } = this.context;
    if (!this.retry || !isLiveFlv(stat) || !isMediaNetworkError(error)) return undefined;
    if (this.hasPlayed) this.count = 0;
    const { count } = this;
    if (this.timeout === undefined) this.tries = 0;
    const isRefused = (error.statusCode ?? 0) >= 400;
    const canGoOn = bufferedSec > 0 && !isRefused && this.tries < config.maxRetry;
    const wasSilent = isTransTimeout(error.reason);
    if (wasSilent) stat.silentAt = performance.now();
    // It may have nothing to send: the last picture stays until there is more.
    if (!canGoOn || !wasSilent) this.startTimer();
    if (canGoOn) {
      this.tries++;
      this.reconnect(() => this.stopTimer());
    }
    return {
      type: RetryType.LOADER,
      message: `live flv network error reason: ${error.reason}. retry: ${count}. reload`,
      fallback: FallbackType.FLV_LIVE_RELOAD,
    };
  }

  /** Playback has jumped ahead inside the buffer, which ends sooner now. */
  updateRetryDelayTimer(): void {
    if (this.timeout === undefined || !this.retry) return;
    this.stopTimer();
    this.startTimer();
  }

  override reset(): this {
    this.stopTimer();
    this.count = 0;
    return super.reset();
  }

  override stop(): this {
    this.stopTimer();
    return this;
  }

  override destroy(): void {
    this.stopTimer();
    super.destroy();
  }

  /** The last connection brought media: this is another break. */
  private get hasPlayed(): boolean {
    const { bufferedSec, video } = this.context;
    return bufferedSec > 0 || video.played.length > 0;
  }

  private startTimer(): void {
    if (this.timeout !== undefined) return;
    const { config, bufferedSec, timer } = this.context;
    const delay = Math.max(config.retryDelay, 1000 * bufferedSec);
    this.logger.i(this.tag, "flv live retry timer: ", delay);
    this.timeout = timer.addTimeout(() => {
      this.timeout = undefined;
      this.logger.i(this.tag, "live retry:", this.count);
      this.count++;
      this.retry?.();
    }, delay);
  }

  private stopTimer(): void {
    if (this.timeout === undefined) return;
    this.logger.i(this.tag, "clear retry delay timer.");
    this.context.timer.removeTimeout(this.timeout);
    this.timeout = undefined;
  }
}
