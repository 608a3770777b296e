import type { KernelContext } from "../context/kernel-context.ts";
import {
  AbrAlgorithm,
  type AbrContext,
  highestLevel,
  type KeyPointRecord,
  nearestLevel,
  speedOf,
} from "./abr-algorithm.ts";
import { AbrAlgorithmType, AbrConfig } from "./abr-config.ts";
import type { AbrHistoryEntry } from "./history.ts";
import { SpeedTestLoader } from "./speed-test-loader.ts";

const TAG = "abr-algorithm-flv-live";

class FlvLiveAbrConfig extends AbrConfig {
  override speedPredictRatio = 1;
  /** Change of the buffer in seconds, between two looks, that counts as rising or falling. */
  stableBufferDiffThresholdSecond = 0.15;
  /** How long it must stay steady before a faster level is tried. */
  stableBufferIntervalMs = 2000;
  speedTestTimeoutMs = 500;
  /** After a change or a test the buffer can't count as steady for so long. */
  generateSpeedGapMs = 3000;
  bufferCheckIntervalMs = 500;
  /** How much of the speed a higher level may need. */
  smoothedSpeedUtilizationRatio = 0.8;
  /** The growth of the buffer, as a share of the bitrate, below which the level falls... */
  smallSpeedToBitrateRatio = 0.7;
  /** ...and above which it may rise. */
  enoughSpeedToBitrateRatio = 0.9;
  /** Seconds; the level falls before there are fewer. */
  bufferLowerLimitSecond = 0.8;
  recentBufferedSize = 16;
  /** A steady buffer is proof enough that the next level fits. */
  isSpeedFullyUsed = false;
  preferNativeLoader?: boolean;
}

type StreamContext = AbrContext &
  Pick<KernelContext, "bufferedSec" | "config" | "loadRec" | "timer">;

/** Falling by this share between two looks is falling too. */
const FALLING_RATIO = -0.2;
const MIN_SPEND_SEC = 0.05;

/**
 * Chooses the level of a live stream at its key frames. The stream comes no faster than it is made, so
 * its speed says little: what counts is whether the buffer holds, and a short download of the next level.
 * All buffers here are seconds, and the time of a key point too.
 */
export class FlvLiveAbr extends AbrAlgorithm<FlvLiveAbrConfig, StreamContext> {
  private readonly test: SpeedTestLoader;
  private readonly interval: number;
  /** On the page's clock: the buffer is steady when it has been so since long after that. */
  private unsteadyUntil = performance.now();
  private lastBuffered = 0;
  private recent = [0];
  /** A bitrate that a test has proven; used once. */
  private provenBitrate = 0;
  private smoothedSpeed = 0;

  constructor(context: StreamContext, config: Partial<FlvLiveAbrConfig>) {
    const { LIVE_FLV, VOD_MSE, MULTIPART } = AbrAlgorithmType;
    super(context, LIVE_FLV, { ...new FlvLiveAbrConfig(), ...config }, [VOD_MSE, MULTIPART]);
    const { logger, timer } = context;
    this.test = new SpeedTestLoader(logger, timer);
    this.owned.push(this.test);
    this.interval = timer.addInterval(() => this.check(), this.config.bufferCheckIntervalMs);
  }

  override onManifestUpdated(): void {
    super.onManifestUpdated();
    const { lctx } = this.context;
    this.current = lctx.orignIndexToAbr(lctx.currentIdx);
    this.next = lctx.abrDefault;
  }

  override onLevelLoad(position: number): void {
    this.current = Math.max(0, position);
  }

  onKeyPoint({ byteLength, spendTime, buffered }: KeyPointRecord): void {
    const speed = speedOf(byteLength, 1000 * Math.max(spendTime, MIN_SPEND_SEC));
    this.next = this.choose(speed, buffered);
    const { abrBitrate = 0 } = this.levels[this.next] ?? {};
    if (abrBitrate > 0) this.remember(this.next, abrBitrate, speed);
    this.tell(speed);
  }

  override destroy(): void {
    this.context.timer.removeInterval(this.interval);
    super.destroy();
  }

  /** Speeds of streams that come as they are made say nothing about the network. */
  protected override levelFromHistory({ bitrate }: AbrHistoryEntry): number {
    return bitrate > 0 ? nearestLevel(this.levels, bitrate) : -1;
  }

  private choose(speed: number, buffered: number): number {
    const next = this.chooseByBuffer(speed, buffered);
    if (next !== this.current) this.waitForSteadiness();
    if (next >= this.current) {
      this.smoothedSpeed = this.smooth(this.smoothedSpeed, speed);
      return next;
    }
    this.test.cancel();
    this.provenBitrate = 0;
    this.smoothedSpeed = speed;
    this.recent = [buffered];
    return next;
  }

  private chooseByBuffer(speed: number, buffered: number): number {
    const { config, levels, current } = this;
    const { bitrate = 0 } = levels[current] ?? {};
    const highest = Math.max(...this.recent);
    const change = buffered - highest;
    // How fast the buffer grows, as a bitrate.
    const growth = (1 + change / highest) * bitrate;
    const ratio = growth / bitrate;
    if (
      buffered + change < config.bufferLowerLimitSecond ||
      ratio < config.smallSpeedToBitrateRatio
    )
      return Math.min(
        current,
        highestLevel(levels, (level) => level.bitrate <= growth),
      );
    if (!(ratio > config.enoughSpeedToBitrateRatio)) return current;
    const usable =
      this.provenBitrate ||
      this.smooth(this.smoothedSpeed, speed) * config.smoothedSpeedUtilizationRatio;
    if (this.provenBitrate > 0) this.logger.i(TAG, "generatedSpeed used", this.provenBitrate);
    this.provenBitrate = 0;
    const fitting = highestLevel(levels, (level) => level.bitrate <= usable);
    return Math.min(Math.max(fitting, current), current + 1);
  }

  private waitForSteadiness(): void {
    this.unsteadyUntil = performance.now() + this.config.generateSpeedGapMs;
  }

  private check(): void {
    const { config, context, levels, current } = this;
    const buffered = context.bufferedSec;
    const isSteady = this.isSteady(buffered);
    const higher = levels[current + 1];
    if (config.isSpeedFullyUsed) this.provenBitrate = isSteady && higher ? higher.bitrate : 0;
    else if (isSteady && higher && context.lctx.abr && context.config.abrSpeedTest) {
      this.tryLevel(higher.currentUrl, higher.bitrate);
      this.waitForSteadiness();
    }
    this.recent.push(buffered);
    if (this.recent.length > config.recentBufferedSize) this.recent.shift();
  }

  private isSteady(buffered: number): boolean {
    const {
      stableBufferDiffThresholdSecond: threshold,
      stableBufferIntervalMs: needed,
      bufferCheckIntervalMs: period,
    } = this.config;
    const now = performance.now();
    const change = buffered - this.lastBuffered;
    this.lastBuffered = buffered;
    if (change < -threshold || change / buffered < FALLING_RATIO)
      this.unsteadyUntil = Math.max(now, this.unsteadyUntil);
    else if (change > threshold && now - this.unsteadyUntil + period > needed)
      this.unsteadyUntil = Math.max(now - 2 * period, this.unsteadyUntil + 2 * period);
    return now - this.unsteadyUntil > needed;
  }

  private tryLevel(url: string, bitrate: number): void {
    const { loadRec } = this.context;
    const received = loadRec.traffic;
    const { speedTestTimeoutMs: timeout, preferNativeLoader } = this.config;
    this.test.start({ url, timeout, preferNativeLoader }, (result) => {
      // The stream itself went on meanwhile.
      const bytes = loadRec.traffic - received + result.loaded;
      const speed = result.duration > 0 ? (8 * bytes) / result.duration : 0;
      this.logger.i(TAG, "speed test", result, speed, bitrate);
      if (result.succeeded && result.firstPackageDuration > 0 && speed >= bitrate)
        this.provenBitrate = bitrate;
    });
  }
}
