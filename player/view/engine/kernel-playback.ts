import type { Logger } from "#logging";
import { KEvents, LiveShiftType, ReportTypes, type VeskPlayerKernel } from "#player/kernel";
import type { PlayerEmitter } from "../base/events.ts";
import { PLAYER_TAG } from "../base/log.ts";
import type { PlayerSettings } from "../base/options.ts";
import { askToPlay } from "./ask-to-play.ts";

/** How the player wants its source to be played. */
export interface KernelPlaybackPlayer
  extends PlayerEmitter,
    Pick<PlayerSettings, "autoplay" | "preload" | "liveShiftType"> {
  readonly logger: Logger;
}

/** How far the kernel is with its source. */
type Phase =
  | "new"
  | "loaded"
  /** Stays while nothing fails: a live stream that was paused once is refreshed by every `play`. */
  | "livePaused"
  /** The kernel has given up, until it is asked again. */
  | "failed";

/** Plays one source, through a kernel on the video element. */
export class KernelPlayback {
  /** The live stream plays behind its live edge. */
  isLiveShift = false;
  phase: Phase = "new";
  isLive = false;
  /** Somebody has paused this source, which no longer starts by itself. */
  private wasPaused = false;

  constructor(
    readonly kernel: VeskPlayerKernel,
    private readonly video: HTMLVideoElement,
    private readonly player: KernelPlaybackPlayer,
  ) {
    kernel
      .on(KEvents.ERROR, () => {
        this.phase = "failed";
      })
      .on(KEvents.REPORT, ({ type, value }) => {
        if (type === ReportTypes.MEDIA_INFO) this.isLive = value.isLive === true;
      });
  }

  /** The live stream can be sought back. */
  private get isInLiveShiftMode(): boolean {
    return this.player.liveShiftType !== LiveShiftType.NONE;
  }

  /** As the player's attributes ask for it. */
  start(): void {
    const { autoplay, preload } = this.player;
    // A page may have asked already, and loading anew would stop what plays.
    if (this.phase === "new" && (autoplay || preload !== "none")) this.load();
    if (autoplay && !this.wasPaused) this.playUnasked();
  }

  load(): void {
    this.kernel.load();
    if (this.phase !== "livePaused") this.phase = "loaded";
  }

  /** Loads the same source again, where it is. */
  refresh(): void {
    this.kernel.refresh();
    this.recover();
  }

  /** A quality that is chosen after a failure loads the film again, too. */
  recover(): void {
    if (this.phase === "failed") this.phase = "loaded";
  }

  play(): Promise<void> {
    const isBehind = this.phase === "livePaused" && !this.isInLiveShiftMode;
    if (isBehind || this.phase === "failed") this.refresh();
    else if (this.phase === "new") this.load();
    return this.video.paused ? this.askToPlay("play, call play() fail.") : Promise.resolve();
  }

  /** A live stream also stops loading: it goes on at its live edge. */
  pause(): void {
    this.wasPaused = true;
    if (this.isInLiveShiftMode) this.markLiveShift(true);
    else if (this.isLive) {
      this.player.logger.i(PLAYER_TAG, "live stop load");
      this.kernel.stopLoad();
      this.phase = "livePaused";
    }
    this.video.pause();
  }

  jumpToLive(): void {
    if (!this.isInLiveShiftMode) return;
    const edge = this.video.duration - this.kernel.liveShiftDelaySec;
    if (!Number.isFinite(edge)) return;
    this.video.currentTime = edge;
    // The engine corrects it once the seek is over.
    this.markLiveShift(true);
  }

  /** After a seek the engine knows. */
  readLiveShift(): void {
    this.markLiveShift(this.kernel.liveShift);
  }

  /** At once, or where the new level follows without a stop. */
  setLevel(when: "current" | "next", index: number): void {
    const { kernel, player, video } = this;
    const wasPlaying = !video.paused;
    if (this.phase === "livePaused") {
      kernel.refresh();
      kernel.currentLevel = index;
    } else {
      kernel[`${when}Level`] = index;
      player.emit(`attribute:change:${when}level`);
    }
    if (!wasPlaying || !video.paused) return;
    player.logger.i(PLAYER_TAG, when === "next" ? "set next level. play" : "set level. play");
    this.askToPlay(`set ${when} level, call play() fail.`);
  }

  destroy(): void {
    this.pause();
    this.kernel.destroy();
  }

  /** Browsers often allow it without sound only, before the user has touched the page. */
  private async playUnasked(): Promise<void> {
    try {
      await this.video.play();
    } catch (reason) {
      // Also by another source, which starts by itself.
      if (this.wasPaused) return;
      this.player.logger.i(PLAYER_TAG, "autoplay fail, retry.", reason);
      if (reason instanceof DOMException && reason.name === "NotAllowedError")
        this.video.muted = true;
      await this.askToPlay("autoplay fail.");
    }
  }

  private askToPlay(refusal: string): Promise<void> {
    return askToPlay(this.video, this.player, refusal);
  }

  private markLiveShift(isShifted: boolean): void {
    if (this.isLiveShift === isShifted) return;
    this.isLiveShift = isShifted;
    this.player.emit("liveshiftchange");
  }
}
