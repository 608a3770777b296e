import { MediaBox } from "#player/base";
import type { KernelContext } from "../../context/kernel-context.ts";
import type { FlvLiveReload } from "../../fallback/flv-live-reload.ts";
import type { MseCore } from "./mse-core.ts";

const TAG = "kernel-base-mse";

/** Brings playback of a live stream back to where it belongs, and knows when the programme is over. */
export class LiveEdge {
  /** The next "playing" goes on at the live edge. */
  private catchesUp = false;
  private readonly context: KernelContext;

  constructor(
    private readonly core: MseCore,
    private readonly reconnection: Pick<FlvLiveReload, "updateRetryDelayTimer">,
  ) {
    this.context = core.context;
  }

  /** Another source, or what was stopped is played again. */
  begin(): void {
    this.context.stat.isOver = false;
    this.catchesUp = this.context.config.catchUpPausedLive;
  }

  end(): void {
    const { fallback, stat } = this.context;
    if (!stat.isLive) return;
    stat.isLive = false;
    stat.isOver = true;
    fallback.stop();
  }

  /** A stream without a playlist has nothing more to say once its buffer is empty. */
  get isPlayedOut(): boolean {
    const { box, isOver } = this.context.stat;
    return isOver && box === MediaBox.flv;
  }

  onPause(): void {
    const { config, stat } = this.context;
    if (config.catchUpPausedLive && !stat.liveShiftActive) this.catchesUp = true;
  }

  /** After a pause a live stream goes on where it is now. */
  onPlaying(): void {
    const { context } = this;
    // The viewer may have gone back a moment ago.
    context.updateLiveShiftStatuByTime();
    const { bufferedSec, bufferedEnd, error, live, logger } = context;
    if (error || !live) return;
    const delay = context.getLiveDelay() / 1000;
    logger.i(TAG, "on video playing. live: ", live, delay);
    const target = bufferedEnd - delay;
    const isBehind = delay > 0 && bufferedSec > delay + 1;
    if (this.catchesUp && isBehind && context.isTimeinBuffered(target)) {
      this.core.internalSeek(target);
      this.reconnection.updateRetryDelayTimer();
    }
    this.catchesUp = false;
  }
}
