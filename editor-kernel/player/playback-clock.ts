import { clamp } from "../util/numbers.ts";

export type ClockSource = Pick<AudioContext, "currentTime" | "state" | "suspend" | "resume">;

/**
 * Where the preview stands on the timeline. The audio context is its clock: while the player plays and
 * isn't buffering it runs, so that pictures follow the sound. Times are seconds.
 */
export class PlaybackClock {
  /** The audio time at which playing started or went on from another place. */
  private startTime = 0;
  private playbackOffset = 0;
  private playbackDuration = 0;
  private mustRun = false;
  /** The last start, which may be under way. */
  private start: Promise<void> | undefined;

  constructor(private readonly audio: ClockSource) {}

  /** The draft time at which playing starts, or which is shown while paused; within the draft. */
  get offset(): number {
    return this.playbackOffset;
  }

  set offset(seconds: number) {
    this.playbackOffset = clamp(seconds, 0, this.playbackDuration);
  }

  get duration(): number {
    return this.playbackDuration;
  }

  set duration(seconds: number) {
    this.playbackDuration = seconds;
    this.offset = this.playbackOffset;
  }

  /** The audio time at which the timeline would have begun. */
  get timelineStart(): number {
    return this.startTime - this.playbackOffset;
  }

  get playingTime(): number {
    return this.audio.currentTime - this.timelineStart;
  }

  /** Stands still, also while it is still starting. */
  get isSuspended(): boolean {
    return this.audio.state === "suspended";
  }

  /** Playing goes on from the offset. */
  restart(): void {
    this.startTime = this.audio.currentTime;
  }

  /**
   * Settles when the time stands still, or is to move again. A start comes to its end first: Chromium
   * would say "running" of a context that is suspended before, and never move it again.
   */
  async suspend(): Promise<void> {
    this.mustRun = false;
    await this.start;
    if (!this.mustRun && this.audio.state !== "closed") await this.audio.suspend();
  }

  /** Settles when the time moves. */
  resume(): Promise<void> {
    this.mustRun = true;
    this.start = this.audio.resume();
    return this.start;
  }
}
