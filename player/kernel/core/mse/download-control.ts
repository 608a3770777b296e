import { isPageHidden } from "#player/base";
import { WaitState } from "../wait-state.ts";
import type { AutoLazyLoad } from "./auto-lazy-load.ts";
import type { MseCore } from "./mse-core.ts";

/** Buffered seconds that are enough while nobody watches. */
const CLOSED_SOURCE_SEC = 1;
/** How often a hidden page looks after its downloads: its heartbeat may be late. */
const HIDDEN_CHECK_MS = 1000;

type Core = Pick<
  MseCore<"bufferedSec" | "currentTime" | "isDownloadInterruptible" | "logger" | "mse" | "stat">,
  "canvas" | "context" | "transmuxer" | "waitState"
>;

/** Lets the download run so far ahead of the playhead, and no further. */
export class DownloadControl {
  private lastHiddenCheck = 0;

  constructor(
    private readonly core: Core,
    private readonly lazyLoad: Pick<AutoLazyLoad, "checkStreamingMux">,
  ) {}

  run(): void {
    const { transmuxer, context, waitState, canvas } = this.core;
    const { mse, stat, logger, bufferedSec } = context;
    if (!transmuxer || !mse) return;
    if (!stat.multipart && !stat.isLive && waitState === WaitState.WAITING) {
      transmuxer.setDownloadEnabled(true);
      return;
    }
    const { lazyLoadMaxDuration, lazyLoadRecoverDuration } = stat;
    const isLiveHeld = stat.isLive === true && !mse.getAppendEnabled();
    if (bufferedSec < lazyLoadRecoverDuration || isLiveHeld)
      mse.setAppendEnabled(!(canvas?.isCanvasRenderer && canvas.waiting));

    const loaded = (transmuxer.loadedUntil ?? 0) - context.currentTime;
    const ahead = Math.max(loaded, bufferedSec + mse.getBufferQueueSec());
    const limit = mse.readyState === "closed" ? CLOSED_SOURCE_SEC : lazyLoadMaxDuration;
    const isFull = lazyLoadMaxDuration > 0 && ahead >= limit;
    if (!isFull) this.lazyLoad.checkStreamingMux();
    // Between the two limits the download stays as it is.
    const isBetween = !isFull && ahead >= lazyLoadRecoverDuration;
    if (!isBetween && context.isDownloadInterruptible) {
      const isStarved = canvas?.decBufLow === true;
      logger.v("kernel-base-mse", "download: ", !isFull, { bufferedSec, ahead, isStarved });
      transmuxer.setDownloadEnabled(!isFull || isStarved);
    }
    if (!isBetween && mse.pendingNum() > 0) mse.refresh();
  }

  onTimeUpdate(): void {
    const now = performance.now();
    if (!isPageHidden() || now - this.lastHiddenCheck < HIDDEN_CHECK_MS) return;
    this.lastHiddenCheck = now;
    this.run();
  }
}
