import type { Logger } from "#logging";
import {
  AbstractDestroyable,
  type CoreType,
  EngineConstants,
  ErrorDetails,
  KEvents,
  type LoadType,
  UserAgentInfo,
} from "#player/base";
import { ImageDataCopier, type ScreenshotOptions } from "#player/decode";
import type { KernelEvents } from "../bus/kernel-events.ts";
import type { MediaInfo } from "../bus/media-info.ts";
import { askToPlay } from "../context/ask-to-play.ts";
import type { KernelContext } from "../context/kernel-context.ts";
import { WaitState } from "./wait-state.ts";

const TAG = "kernel-base";

/** For frame steps, while the media don't say. */
const DEFAULT_FPS = 30;

/**
 * What all playback cores share: they listen to one media element, and tell on the kernel's bus what
 * happens to it. Operations that only some cores have are optional.
 */
export abstract class KernelBase extends AbstractDestroyable {
  abstract readonly type: CoreType;

  protected readonly video: HTMLMediaElement;
  protected readonly logger: Logger;
  waitState = WaitState.INIT;
  mediaInfo: MediaInfo | undefined;
  /** The `id` of the next level switch. */
  protected switchCount = 0;
  /** Nobody has paused the source since it was played. */
  private isPlayWanted = false;
  /** The next "seeking" comes from the kernel itself. */
  protected isInternalSeek = false;
  private readonly listening = new AbortController();
  private heartbeat: number | undefined;
  private readonly copier: ImageDataCopier;

  constructor(readonly context: KernelContext) {
    super();
    // Callers that have no types may have no element either.
    if (!context.video) throw new Error("video is null");
    this.video = context.video;
    this.logger = context.logger;
    this.copier = new ImageDataCopier(context.logger);
    this.owned.push(this.copier);
    this.listen("loadedmetadata", () => this.onLoadedMetadata());
    this.listen("loadeddata", () => this.onLoadedData());
    this.listen("canplay", () => this.onCanPlay());
    this.listen("seeking", () => this.onSeeking());
    this.listen("seeked", () => this.onSeeked());
    this.listen("waiting", () => this.onWaiting());
    this.listen("playing", () => this.onPlaying());
    this.listen("pause", () => this.onPause());
    this.listen("play", () => this.onPlay());
    this.listen("error", (event) => this.onError(event));
    this.listen("ended", () => this.onEnded());
    this.listen("ratechange", () => this.onRateChange());
    this.listen("durationchange", () => this.onDurationChange());
    this.listen("timeupdate", () => this.onTimeUpdate());
    this.listen("progress", () => this.emit(KEvents.PROGRESS, undefined));
    this.listen("suspend", () => this.emit(KEvents.SUSPEND, undefined));
    this.listen("emptied", () => this.tell(KEvents.EMPTIED, "video emptied"));
    this.listen("resize", () => this.tell(KEvents.RESIZE, "video resize"));
  }

  abstract load(type?: LoadType): void;
  /** Loads the source again where it is, or at its live edge. */
  abstract refresh(): void;
  abstract stopLoad(): void;
  /** The live programme is over. */
  abstract liveEnd(): void;
  abstract onAbrLevelsUpdated(): void;

  getTotalVideoFrames?(): number;
  getCurrentVideoFrame?(): number;
  seekToNextFrame?(): void;
  seekToPrevFrame?(): void;
  /** Spelled as its callers have it. */
  setCurretVideoFrame?(index: number): void;
  setAudioTrack?(index: number): void;
  setSubtitleTrack?(index: number): void;
  getTrackBufInfo?(): unknown;

  setCurrentLevel(_index: number): void {
    this.emit(KEvents.LEVEL_SWITCH_FAILED, { reason: "set currentLevel failed. unsupported" });
  }

  setNextLevel(index: number): void {
    this.setCurrentLevel(index);
  }

  /** Browsers pause an element that can't load its source: another one is to play on. */
  get isPlaying(): boolean {
    return !this.video.paused || this.isPlayWanted;
  }

  resume(): void {
    if (this.video.paused) this.askToPlay("resume, call play() fail.");
  }

  /** A seek of the kernel's own, which is no news to its callers. */
  internalSeek(sec: number): void {
    this.isInternalSeek = true;
    try {
      this.video.currentTime = sec;
    } catch (failure) {
      this.logger.i(TAG, "internal seek err.", failure);
    }
  }

  screenshot({ id, colorSpace }: ScreenshotOptions): void {
    const { video, logger } = this;
    const pts = video.currentTime * 1000;
    const errorCode = ErrorDetails.SCREENSHOT_CREATE_IMG_ERROR;
    const fail = (errorMessage: string) =>
      this.emit(KEvents.SCREENSHOT, { pts, id, errorCode, errorMessage });
    if (!(video instanceof HTMLVideoElement) || video.videoWidth === 0) {
      fail("no video");
      return;
    }
    let image: ImageData | undefined;
    try {
      image = this.copier.copyImageData(video, undefined, 0, colorSpace);
    } catch (failure) {
      // Of another host's film, for one, unless the element asked that host first (`crossOrigin`).
      logger.w(TAG, "screenshot failed", failure);
      fail(`${failure}`);
      return;
    }
    if (image) this.emit(KEvents.SCREENSHOT, { pts, id, image });
  }

  emit<Event extends KEvents>(event: Event, payload: KernelEvents[Event]): void {
    // A late failure would find no listener, and errors that nobody hears are thrown.
    if (!this.isDestroyed) this.context.evt.emit(event, payload);
  }

  override destroy(): void {
    this.logger.i(TAG, "destroy");
    this.isInternalSeek = false;
    this.stopHeartbeat();
    this.listening.abort();
    super.destroy();
  }

  /** A fallback may replace the core while it reports an error. */
  protected get isDestroyed(): boolean {
    return this.listening.signal.aborted;
  }

  protected startLoading(_type: LoadType): void {
    this.isInternalSeek = false;
    this.isPlayWanted = false;
  }

  protected startHeartbeat(): void {
    this.heartbeat ??= this.context.timer.addInterval(
      () => this.onHeartbeat(),
      EngineConstants.HEARTBEAT_INTERVAL_MS,
    );
  }

  protected stopHeartbeat(): void {
    this.context.timer.removeInterval(this.heartbeat);
    this.heartbeat = undefined;
  }

  protected askToPlay(refusal: string): void {
    askToPlay(this.video, this.logger, TAG, refusal);
  }

  /** Sound without its pictures is a failure, though the element plays it gladly. */
  protected get lacksPictures(): boolean {
    const { context, video } = this;
    const isShown = !(video instanceof HTMLVideoElement) || video.videoWidth > 0;
    return !isShown && context.config.videoEnabled !== false;
  }

  /** After a failure it would go on behind the message. */
  get playsSoundAlone(): boolean {
    return this.lacksPictures && this.video.readyState > HTMLMediaElement.HAVE_NOTHING;
  }

  /** Seconds; -1 when there is no next frame. */
  get nextFrameTime(): number {
    const { currentTime, duration, ended } = this.video;
    return duration > 0 && !ended ? currentTime + this.frameDuration : -1;
  }

  get prevFrameTime(): number {
    const time = this.video.currentTime - this.frameDuration;
    return this.video.duration > 0 && time >= 0 ? time : -1;
  }

  protected onHeartbeat(): void {
    this.emit(KEvents.HEARTBEAT, undefined);
  }

  protected onLoadedMetadata(): void {
    this.tell(KEvents.LOADEDMETADATA, "loadedmetadata");
  }

  protected onLoadedData(): void {
    this.tell(KEvents.LOADEDDATA, "loadeddata");
  }

  protected onCanPlay(): void {
    this.tell(KEvents.CANPLAY, "canplay", this.waitState !== WaitState.NONE);
  }

  protected onSeeking(): void {
    this.tell(KEvents.SEEKING, "seeking", this.video.currentTime);
  }

  protected onSeeked(): void {
    this.tell(KEvents.SEEKED, "seeked");
  }

  /** Cores know whether playback really stands still. */
  protected onWaiting(): void {
    this.logger.i(TAG, "video waiting");
  }

  protected tellWaiting(): void {
    const { context, video } = this;
    if (this.waitState === WaitState.NONE) this.waitState = WaitState.WAITING;
    const block = !video.ended && !video.seeking && this.waitState === WaitState.WAITING;
    this.emit(KEvents.WAITING, { block, bufferedSec: context.bufferedSec });
  }

  protected onPlaying(): void {
    this.logger.i(TAG, "playing");
    if (this.context.error) return;
    this.waitState = WaitState.NONE;
    this.startHeartbeat();
    this.emit(KEvents.PLAYING, undefined);
  }

  protected onPause(): void {
    this.logger.i(TAG, "pause. seeking: ", this.video.seeking);
    if (!this.video.error) this.isPlayWanted = false;
    if (!this.video.ended) this.emit(KEvents.PAUSE, undefined);
  }

  protected onPlay(): void {
    const { video, logger } = this;
    this.isPlayWanted = true;
    this.tell(KEvents.PLAY, "play", this.context.error);
    const { currentTime, duration, loop } = video;
    if (!UserAgentInfo.safari || !loop || currentTime < duration) return;
    logger.i(TAG, "safari loop fix. seek 0. loop: ", loop, currentTime, duration);
    video.currentTime = 0;
  }

  protected onError(event: Event): void {
    this.logger.i(TAG, "error", event);
  }

  protected onEnded(): void {
    this.isInternalSeek = false;
    this.tell(KEvents.ENDED, "ended");
    this.stopHeartbeat();
  }

  protected onRateChange(): void {
    this.tell(KEvents.RATE_CHANGE, "ratechange", this.video.playbackRate);
  }

  protected onDurationChange(): void {
    this.tell(KEvents.DURATION_CHANGE, "durationchange", this.video.duration);
  }

  protected onTimeUpdate(): void {
    this.emit(KEvents.TIMEUPDATE, undefined);
  }

  private get frameDuration(): number {
    return 1 / (this.mediaInfo?.fps || DEFAULT_FPS);
  }

  private listen(name: string, handler: (event: Event) => void): void {
    this.video.addEventListener(name, handler, { signal: this.listening.signal });
  }

  private tell(event: PlainEvent, ...line: unknown[]): void {
    this.logger.i(TAG, ...line);
    this.emit(event, undefined);
  }
}

/** Events of the element that carry nothing. */
type PlainEvent = {
  [Event in KEvents]: undefined extends KernelEvents[Event] ? Event : never;
}[KEvents];
