import { EngineConstants, UserAgentInfo } from "#player/base";
import type { TimeRange } from "../../context/buffered.ts";
import { WaitState } from "../wait-state.ts";
import type { LevelSwitches } from "./level-switches.ts";
import type { MseCore } from "./mse-core.ts";
import { PlaybackRateManager } from "./playback-rate-manager.ts";
import { StallDetector } from "./stall-detector.ts";

const TAG = "kernel-base-mse";

/** Into a range that the playhead jumps to. */
const JUMP_SEC = UserAgentInfo.safari ? 0.301 : 0.001;
/** Further when the same jump didn't help. */
const REPEATED_JUMP_SEC = 0.1;
const KICK_SEC = 0.5;
/** A playhead that stands still has enough to go on with. */
const ENOUGH_SEC = 1;
/** So near to its end a range counts as played. */
const NEAR_END_SEC = 0.1;
/** Elements show nothing of a range that is shorter. */
const SHOWN_SEC = 0.3;

/** Standing still in playback, or in a seek: after how long and how often it is helped. */
const limits = {
  play: { ms: EngineConstants.PLAY_STUCK_MS, helps: 2 },
  seek: {
    ms: UserAgentInfo.firefox
      ? EngineConstants.SEEK_STUCK_FIREFOX_MS
      : EngineConstants.SEEK_STUCK_MS,
    helps: 1,
  },
};

/** Looks ten times a second whether playback goes on, and helps it over gaps. */
export class Watchdog {
  /** For live streams. */
  rates: PlaybackRateManager | undefined;
  private interval: number | undefined;
  private readonly stall: StallDetector | undefined;
  private lastJump: number | undefined;
  /** Since when, on the page's clock, and how often it was helped since playback last went on. */
  private stuck: { time: number; helps: number; type?: keyof typeof limits } = {
    time: 0,
    helps: 0,
  };

  constructor(
    private readonly core: MseCore,
    private readonly switches: LevelSwitches,
  ) {
    if (UserAgentInfo.android && UserAgentInfo.x5)
      this.stall = new StallDetector(core.context.video);
  }

  start(): void {
    this.interval ??= this.core.context.timer.addInterval(
      () => this.tick(),
      EngineConstants.GAP_CHECK_INTERVAL_MS,
    );
  }

  stop(): void {
    this.core.context.timer.removeInterval(this.interval);
    this.interval = undefined;
  }

  /** For a new stream. */
  reset(): void {
    this.stop();
    this.lastJump = undefined;
    this.stuck.time = 0;
    this.stall?.reset();
  }

  /** Wherever the viewer goes, there is help once more. */
  onSeeking(isInternal: boolean): void {
    this.stuck.time = 0;
    if (!isInternal) this.stuck.helps = 0;
  }

  onPlaying(): void {
    this.lastJump = undefined;
  }

  private tick(): void {
    const { context, canvas } = this.core;
    const { mse, stat, video, bufferSliceNum } = context;
    this.pace();
    if (stat.firstFrameLoaded) this.stall?.check();
    if (mse && !video.ended) {
      // Where a canvas shows the pictures, the element often waits for them.
      const isStuck = !canvas?.isCanvasRenderer && this.isStuck();
      const canJump = !mse.hasCleanUpTask() && mse.hasSourceBufferAppendStarted();
      if (canJump && isStuck) this.recover();
      else if (canJump && bufferSliceNum > 1) this.leavePlayedRange();
    }
    if (this.switches.hasPending) this.switches.report();
  }

  private pace(): void {
    const { context } = this.core;
    const { stat } = context;
    if (!stat.isLive) {
      if (this.rates) this.rates.enabled = false;
      return;
    }
    if (stat.autoPlaybackRateConf && !UserAgentInfo.safari && !UserAgentInfo.ios)
      this.rates ??= new PlaybackRateManager(context);
    if (!this.rates) return;
    this.rates.enabled = !stat.liveShiftActive;
    this.rates.tick();
  }

  /** Media are there, and playback has stood still for too long. */
  private isStuck(): boolean {
    const { context, waitState } = this.core;
    const { mse, video } = context;
    const { stuck } = this;
    // Elements don't always say that they wait for what was sought.
    const isWaiting =
      waitState !== WaitState.NONE ||
      (video.seeking && !context.isTimeinBuffered(video.currentTime));
    if (!isWaiting || this.isReadyToPlay()) {
      this.stuck = { time: 0, helps: 0 };
      return false;
    }
    const type = video.seeking ? "seek" : "play";
    const playable = video.seeking ? this.soughtSec : this.queuedSec;
    if (playable <= ENOUGH_SEC && !mse?.ended()) {
      stuck.time = 0;
      return false;
    }
    const now = performance.now();
    if (stuck.time === 0 || stuck.type !== type) {
      Object.assign(stuck, { type, time: now });
      return false;
    }
    if (now - stuck.time < limits[type].ms || stuck.helps >= limits[type].helps) return false;
    context.logger.i(TAG, "play stuck ", video.currentTime, { ...stuck, playable }, " start.");
    return true;
  }

  private get queuedSec(): number {
    const { bufferedSec, mse } = this.core.context;
    return bufferedSec + (mse?.getBufferQueueSec() ?? 0);
  }

  /** Seconds that are buffered from where a seek leads. Media come in order: the gaps in them stay. */
  private get soughtSec(): number {
    const { context } = this.core;
    const { currentTime } = context;
    let sec = 0;
    let range = context.currentBuffer(currentTime) ?? context.nextBuffer(currentTime);
    for (; range; range = context.nextBuffer(range.start))
      sec += range.end - Math.max(range.start, currentTime);
    return sec;
  }

  /** Where playback can go on behind a gap. */
  private rangeAfter(sec: number): TimeRange | undefined {
    const { context } = this.core;
    const next = context.nextBuffer(sec);
    let range = next;
    while (range && range.end - range.start < SHOWN_SEC) range = context.nextBuffer(range.start);
    return range ?? next;
  }

  /**
   * Whether a film that nobody plays yet has all that it needs. A browser that has just started may take long
   * for its first picture, and nothing of it is to be skipped.
   */
  private isReadyToPlay(): boolean {
    const { context } = this.core;
    const { video, currentTime, bufferSliceNum } = context;
    if (!video.paused || video.autoplay || video.seeking || bufferSliceNum !== 1) return false;
    const { end = 0 } = context.currentBuffer(currentTime) ?? {};
    return end - currentTime >= ENOUGH_SEC;
  }

  private recover(): void {
    const { context, transmuxer } = this.core;
    const { logger, mse, stat, currentTime, bufferSliceNum } = context;
    if (!stat.isNetworkInUse && !mse?.ended()) {
      logger.i(TAG, "start download");
      transmuxer?.setDownloadEnabled(true);
    }
    this.stuck.time = 0;
    this.stuck.helps++;
    const current = context.currentBuffer(currentTime);
    const next = this.rangeAfter(currentTime);
    if (!current || current.end - currentTime < ENOUGH_SEC) {
      this.jumpTo(next);
    } else if (bufferSliceNum > 1) {
      const back = currentTime - this.jumpTarget(current);
      const ahead = next ? this.jumpTarget(next) - currentTime : Number.POSITIVE_INFINITY;
      this.jumpTo(ahead < back ? next : current);
    } else {
      logger.i(TAG, " e. current time +", KICK_SEC);
      this.core.internalSeek(currentTime + KICK_SEC);
    }
  }

  private leavePlayedRange(): void {
    const { context } = this.core;
    const { currentTime } = context;
    // The element waits a little before the end of a range, a canvas right on it.
    const current =
      context.currentBuffer(currentTime) ?? context.currentBuffer(currentTime - NEAR_END_SEC);
    if (current && current.end - currentTime <= NEAR_END_SEC)
      this.jumpTo(this.rangeAfter(currentTime));
  }

  private jumpTarget({ start, end }: TimeRange): number {
    const target = start + JUMP_SEC > end ? start : start + JUMP_SEC;
    return target === this.lastJump ? target + REPEATED_JUMP_SEC : target;
  }

  private jumpTo(range: TimeRange | undefined): void {
    if (!range) return;
    const target = this.jumpTarget(range);
    this.lastJump = target;
    this.core.context.logger.i(TAG, "jump to ", target);
    this.core.internalSeek(target);
  }
}
