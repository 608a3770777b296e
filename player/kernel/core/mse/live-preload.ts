import { KEvents } from "#player/base";
import type { PreloadStat } from "../../bus/kernel-events.ts";
import { isLiveFlv } from "../../context/live-flv.ts";
import type { MseCore } from "./mse-core.ts";

const TAG = "kernel-base-mse";

type Core = Pick<
  MseCore<"bufferedSec" | "config" | "logger" | "stat" | "timer" | "video">,
  "context" | "emit"
>;

/** A live stream may load before anybody plays it, but not for long. */
export class LivePreload {
  private timeout: number | undefined;

  constructor(private readonly core: Core) {}

  begin(): void {
    this.stop();
    if (!this.core.context.video.autoplay) this.update("running");
  }

  /** Media have come. Gives up when nobody has played them in time. */
  limit(giveUp: () => void): void {
    const { config, logger, stat, timer, video } = this.core.context;
    if (!isLiveFlv(stat) || stat.preloadStat !== "running" || video.autoplay) return;
    this.stop();
    const { flvLivePreloadTimeout } = config;
    if (flvLivePreloadTimeout <= 0) return;
    logger.i(TAG, "start flv preload timer. ", flvLivePreloadTimeout);
    this.timeout = timer.addTimeout(() => {
      this.timeout = undefined;
      logger.i(TAG, "flv preload timeout.");
      if (stat.preloadStat === "running") this.update("canceled");
      giveUp();
    }, flvLivePreloadTimeout);
  }

  onPlay(): void {
    if (this.core.context.stat.preloadStat !== "running") return;
    this.stop();
    this.update("hit");
  }

  stop(): void {
    if (this.timeout === undefined) return;
    const { logger, timer } = this.core.context;
    logger.i(TAG, "stop flv preload timer.");
    timer.removeTimeout(this.timeout);
    this.timeout = undefined;
  }

  private update(preload: PreloadStat): void {
    const { stat, bufferedSec } = this.core.context;
    stat.preloadStat = preload;
    const buffered = preload === "running" ? {} : { buf: bufferedSec };
    this.core.emit(KEvents.PRELOAD_STAT_UPDATED, { stat: preload, ...buffered });
  }
}
