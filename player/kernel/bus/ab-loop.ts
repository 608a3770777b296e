import { AbstractDestroyable, KEvents } from "#player/base";
import { askToPlay } from "../context/ask-to-play.ts";
import type { KernelContext } from "../context/kernel-context.ts";

const TAG = "ab-loop";

/** Browsers round the time that they are given. */
const TOLERANCE_SEC = 0.001;

/** A section of the media to repeat; seconds. */
export interface AbLoopData {
  from: number;
  /** The end of the media when it is 0 or absent. */
  to?: number;
  /** How often the section is played; without end when it is 0 or absent. */
  count?: number;
}

type AbLoopContext = Pick<
  KernelContext,
  "evt" | "logger" | "timer" | "video" | "stat" | "live" | "currentTime" | "isMediaSeekable"
>;

/** Repeats a section while the media play. */
export class AbLoop extends AbstractDestroyable {
  private section: AbLoopData | undefined;
  private loops = 0;
  /** A load that starts elsewhere plays on to the section first; -1 for none. */
  private startPosition = -1;
  private isFragmentedMp4 = false;
  private tick: number | undefined;

  constructor(private readonly context: AbLoopContext) {
    super();
    const { evt, stat } = context;
    this.owned.push(
      evt.on(KEvents.LOAD, () => {
        this.startPosition = stat.startFromSec;
      }),
      evt.on(KEvents.PLAYING, () => {
        if (this.tick === undefined) this.startTick();
      }),
      evt.on(KEvents.PAUSE, () => this.stopTick()),
      evt.on(KEvents.MEDIA_INFO, ({ fmp4 = false }) => {
        this.isFragmentedMp4 = fmp4;
      }),
    );
  }

  get data(): AbLoopData | undefined {
    return this.section;
  }

  set data(data: AbLoopData | undefined) {
    this.context.logger.i(TAG, "loop data:", data);
    this.section = data;
    this.loops = 0;
    this.context.video.loop = false;
    if (data) this.startTick();
    else this.stopTick();
  }

  override destroy(): void {
    this.context.logger.i(TAG, "destroy");
    this.stopTick();
    super.destroy();
  }

  private get isValid(): boolean {
    if (!this.section) return false;
    const { from, to } = this.section;
    return from >= 0 && (!to || to > from);
  }

  private get isLoopable(): boolean {
    const { stat } = this.context;
    const isIndexed = !this.isFragmentedMp4 || stat.multipart === true;
    return this.context.isMediaSeekable() && isIndexed && !this.isUsedUp;
  }

  private get isUsedUp(): boolean {
    const count = this.section?.count ?? 0;
    return count > 0 && this.loops >= count;
  }

  private startTick(): void {
    this.stopTick();
    if (!this.isValid || !this.isLoopable) return;
    this.context.logger.i(TAG, "start tick");
    this.tick = this.context.timer.addInterval(() => this.onTick(), 0);
  }

  private stopTick(): void {
    if (this.tick === undefined) return;
    this.context.logger.i(TAG, "stop tick");
    this.context.timer.removeInterval(this.tick);
    this.tick = undefined;
  }

  private onTick(): void {
    const { context, section } = this;
    const { video, currentTime } = context;
    if (context.live) {
      context.logger.i(TAG, "live. stop tick");
      this.stopTick();
      return;
    }
    if (!section) return;
    const { from, to } = section;
    if (this.startPosition >= 0) {
      if (currentTime >= from - TOLERANCE_SEC) this.startPosition = -1;
      return;
    }
    if (!this.isLoopable || video.seeking) return;
    if (currentTime < from - TOLERANCE_SEC) video.currentTime = from;
    else if (currentTime >= Math.min(to || Number.POSITIVE_INFINITY, video.duration))
      this.onSectionEnd(from);
  }

  private onSectionEnd(from: number): void {
    const { video, evt, logger } = this.context;
    this.loops++;
    if (this.isUsedUp) {
      video.pause();
      this.stopTick();
      evt.emit(KEvents.AB_LOOP_ENDED, undefined);
      return;
    }
    const { ended } = video;
    video.currentTime = from;
    // At the end of the media the browser has paused.
    if (ended) askToPlay(video, logger, TAG, "loop, call play() fail.");
  }
}
