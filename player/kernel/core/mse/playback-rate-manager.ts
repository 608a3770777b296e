import type { KernelContext } from "../../context/kernel-context.ts";

const TAG = "playback-rate-manager";
const DEFAULT_DELAY_MS = 5000;

type RateContext = Pick<KernelContext, "bufferedSec" | "config" | "logger" | "stat" | "video">;

/**
 * Plays a live stream a little faster while too much of it is buffered. While it is enabled the
 * element's rate is its own.
 */
export class PlaybackRateManager {
  private isEnabled = false;
  /** ms of playback before the first change. */
  private remainingDelay = DEFAULT_DELAY_MS;
  private lastTick = 0;

  constructor(private readonly context: RateContext) {}

  get enabled(): boolean {
    return this.isEnabled;
  }

  set enabled(isWanted: boolean) {
    const { config, stat, video } = this.context;
    const rates = stat.autoPlaybackRateConf;
    const isPossible = rates !== undefined && config.autoPlaybackRate;
    if (isWanted === this.isEnabled || (isWanted && !isPossible)) return;
    this.isEnabled = isWanted;
    if (!isWanted || stat.liveShiftActive) video.playbackRate = 1;
    if (!isWanted) return;
    this.lastTick = performance.now();
    if (rates?.startDelay) this.remainingDelay = rates.startDelay * 1000;
  }

  tick(): void {
    const { bufferedSec, logger, stat, video } = this.context;
    if (!this.isEnabled || video.paused) return;
    if (this.remainingDelay > 0) {
      const now = performance.now();
      this.remainingDelay -= now - this.lastTick;
      this.lastTick = now;
      return;
    }
    const rules = stat.autoPlaybackRateConf?.rule ?? [];
    const from = video.playbackRate;
    const found = rules.findIndex(({ rate }) => rate <= from);
    const index = found < 0 ? rules.length - 1 : found;
    const [faster, slower] = [rules[index - 1], rules[index + 1]];
    let rate = rules[index]?.rate ?? from;
    if (faster && bufferedSec > faster.lower) rate = faster.rate;
    if (slower && bufferedSec < slower.upper) rate = slower.rate;
    if (rate === from) return;
    logger.i(TAG, "auto change playback rate from ", from, rate);
    video.playbackRate = rate;
  }
}
