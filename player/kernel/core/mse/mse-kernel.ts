import {
  CodecType,
  CoreType,
  Decoder,
  type Destroyable,
  ErrorDetails,
  ErrorTypes,
  KEvents,
  LoadType,
  MediaBox,
  raiseError,
  VideoErrorDetails,
} from "#player/base";
import type { ScreenshotOptions } from "#player/decode";
import type { KernelContext } from "../../context/kernel-context.ts";
import { FlvLiveReload } from "../../fallback/flv-live-reload.ts";
import { Transmuxer } from "../../stream/transmuxer.ts";
import { keepPlaybackRate, keepPosition } from "../keep-playback.ts";
import { KernelBase } from "../kernel-base.ts";
import { releaseResourceTimingBuffer } from "../resource-timing.ts";
import { WaitState } from "../wait-state.ts";
import { AutoLazyLoad } from "./auto-lazy-load.ts";
import type { CanvasCore } from "./canvas-cores.ts";
import { CanvasSwitch, type CanvasSwitchHost } from "./canvas-switch.ts";
import { DownloadControl } from "./download-control.ts";
import { ElementFeed } from "./element-feed.ts";
import { FrameSteps } from "./frame-steps.ts";
import { InitGate } from "./init-gate.ts";
import { LevelSwitches } from "./level-switches.ts";
import { LiveEdge } from "./live-edge.ts";
import { LivePreload } from "./live-preload.ts";
import { findLoadObstacle } from "./load-obstacle.ts";
import { registerReloadRules } from "./reload-rules.ts";
import { Seeking } from "./seeking.ts";
import { StreamIntake } from "./stream-intake.ts";
import { TrackChoice } from "./track-choice.ts";
import { Watchdog } from "./watchdog.ts";

const TAG = "kernel-base-mse";

/** Downloads the media, sends them through our own pipeline, and feeds the element's buffers. */
export class MseKernel extends KernelBase implements CanvasSwitchHost {
  readonly type = CoreType.mse;
  transmuxer: Transmuxer | undefined;
  seeksOnCanPlay = false;
  private readonly lazyLoad: AutoLazyLoad;
  private readonly gate: InitGate;
  private readonly switches = new LevelSwitches(this);
  private readonly frames = new FrameSteps(this);
  private readonly preload = new LivePreload(this);
  private readonly downloads: DownloadControl;
  private readonly seeking: Seeking;
  private readonly screen: CanvasSwitch;
  private readonly intake: StreamIntake;
  private readonly choice: TrackChoice;
  private readonly watchdog: Watchdog;
  private readonly feed: ElementFeed;
  /** Connects a live stream again when it breaks. */
  private readonly reconnection: FlvLiveReload;
  private readonly edge: LiveEdge;
  private rules: Destroyable[] = [];

  constructor(context: KernelContext) {
    super(context);
    this.logger.i(TAG, "constructor");
    this.lazyLoad = new AutoLazyLoad(context);
    this.reconnection = new FlvLiveReload(context, (onBack) => this.transmuxer?.reconnect(onBack));
    this.edge = new LiveEdge(this, this.reconnection);
    this.gate = new InitGate(context);
    this.downloads = new DownloadControl(this, this.lazyLoad);
    this.seeking = new Seeking(this, this.gate, this.switches);
    this.watchdog = new Watchdog(this, this.switches);
    this.screen = new CanvasSwitch(this);
    const { gate, switches, frames, downloads, screen } = this;
    this.choice = new TrackChoice(this, { gate, switches, screen });
    this.intake = new StreamIntake(this, { gate, switches, frames, downloads }, () => {
      this.watchdog.start();
      this.preload.limit(() => this.stopLoad());
    });
    this.feed = new ElementFeed(context);
    this.feed.renew();
    this.listenToBus();
  }

  get canvas(): CanvasCore | undefined {
    return this.screen.core;
  }

  // Loading

  load(type: LoadType = LoadType.normal): void {
    this.choice.forget();
    this.screen.forget();
    this.begin(type);
  }

  private begin(type: LoadType): void {
    this.logger.i(TAG, "call load: ", type);
    this.registerRules();
    this.startHeartbeat();
    this.edge.begin();
    this.watchdog.rates = undefined;
    this.startLoading(type);
    if (type === LoadType.normal) this.preload.begin();
  }

  override resume(): void {
    this.logger.i(TAG, "call resume");
    const { live, stat } = this.context;
    if (live && stat.isOver) return;
    if (!this.transmuxer) this.goOn(() => this.startLoading(LoadType.internal));
    super.resume();
  }

  refresh(): void {
    const { live, stat } = this.context;
    this.logger.i(TAG, "call refresh. live: ", live);
    if (live && stat.isOver) return;
    if (live) this.reconnection.reset();
    this.reload(true);
  }

  /** What is buffered stays. */
  stopLoad(): void {
    this.logger.i(TAG, "call stopLoad");
    this.stopHeartbeat();
    this.watchdog.stop();
    if (this.watchdog.rates) this.watchdog.rates.enabled = false;
    this.screen.leave();
    if (!this.transmuxer) return;
    this.dropTransmuxer();
    this.emit(KEvents.STOP_LOAD, undefined);
  }

  liveEnd(): void {
    this.logger.i(TAG, "liveEnd");
    this.edge.end();
  }

  override destroy(): void {
    this.logger.i(TAG, "call destroy");
    this.watchdog.stop();
    this.preload.stop();
    if (this.transmuxer) this.emit(KEvents.STOP_LOAD, undefined);
    this.stopVideo();
    this.screen.destroy();
    this.frames.clear();
    this.choice.destroy();
    releaseResourceTimingBuffer();
    for (const rule of this.rules) rule.destroy();
    super.destroy();
  }

  protected override startLoading(type: LoadType): void {
    const { context, logger, video } = this;
    const { config, fallback, lctx, stat } = context;
    logger.i(TAG, "_load start sec:", stat.startFromSec);
    const failure = findLoadObstacle(context);
    if (failure) {
      this.emit(KEvents.ERROR, failure);
      return;
    }
    super.startLoading(type);
    this.mediaInfo = undefined;
    this.waitState = WaitState.LOADING;
    this.switches.clear();
    this.watchdog.reset();
    this.seeking.reset();
    this.frames.clear();
    context.error = undefined;
    fallback.stop();
    if (stat.isLive) {
      logger.i(TAG, "live stream clear frag");
      lctx.clearFrag();
      // Its time begins anew. Without media, the element would keep the place it was last sent to.
      if (video.readyState === 0 && !context.isLiveShift) video.currentTime = 0;
    }
    this.dropTransmuxer();
    this.screen.leave();
    this.choice.reset();
    this.gate.reset();
    this.feed.renew();
    if (config.startPlayBufferSec > 0 && type === LoadType.normal)
      context.mse?.setStartBufSec(config.startPlayBufferSec);
    this.startHeartbeat();
    const transmuxer = new Transmuxer(context);
    this.transmuxer = transmuxer;
    transmuxer.init();
    this.emit(KEvents.LOAD, { type });
    // Whoever hears of it may have stopped the load.
    if (this.transmuxer !== transmuxer) return;
    context.initLiveShiftVesk2StartSec();
    transmuxer.loadSource();
    if (!stat.isLive) return;
    stat.isOver = false;
    if (this.watchdog.rates) this.watchdog.rates.enabled = true;
  }

  private registerRules(): void {
    for (const rule of this.rules) rule.destroy();
    this.rules = registerReloadRules(this.context, this.reconnection, () => this.reload());
  }

  /** Loads anew where playback is, or at the live edge. A film that stands still goes on doing so. */
  reload(play = this.isPlaying): void {
    const { context, logger, video } = this;
    logger.i(TAG, "reload. play: ", play);
    context.cOutput.reset();
    this.goOn(() => {
      this.stopVideo();
      this.startLoading(LoadType.retry);
    });
    if (play) this.askToPlay("reload. call play() fail.");
    else if (!video.paused) video.pause();
  }

  /** The same source is loaded again: all that the viewer has chosen stays. */
  private goOn(load: () => void): void {
    this.keepPosition();
    this.choice.remember();
    keepPlaybackRate(this.context, load);
  }

  /** The next load goes on where playback is, unless the stream has nothing but its live edge. */
  private keepPosition(): void {
    const { context } = this;
    const { stat, currentTime: time } = context;
    stat.reopenRecording();
    if (context.isLiveShiftVesk2) stat.liveShiftVesk2Params = { paramName: "offset", time };
    const hasPosition = !stat.isLive || context.isLiveShiftVesk2;
    if (hasPosition && stat.box !== MediaBox.yuv) keepPosition(context);
  }

  private stopVideo(): void {
    this.logger.i(TAG, "stop video");
    this.dropTransmuxer();
    this.screen.leave();
    this.feed.end();
  }

  private dropTransmuxer(): void {
    this.transmuxer?.destroy();
    this.transmuxer = undefined;
  }

  // What a software decoder may need

  controlDownload(): void {
    this.downloads.run();
  }

  moveTo(sec: number): void {
    this.seeking.moveTo(sec);
  }

  seekAndLoad(id: number): void {
    this.seeking.seekAndLoad(id);
  }

  // Levels, tracks and pictures

  onAbrLevelsUpdated(): void {
    this.transmuxer?.onAbrLevelsUpdated();
  }

  override setCurrentLevel(index: number): void {
    this.choice.setCurrentLevel(index);
  }

  override setNextLevel(index: number): void {
    this.choice.setNextLevel(index);
  }

  override setAudioTrack(index: number): void {
    this.choice.setAudioTrack(index);
  }

  override setSubtitleTrack(index: number): void {
    this.choice.setSubtitleTrack(index);
  }

  override getTotalVideoFrames(): number {
    return this.frames.total;
  }

  override getCurrentVideoFrame(): number {
    return this.frames.current;
  }

  override seekToNextFrame(): void {
    this.frames.next(this.nextFrameTime);
  }

  override seekToPrevFrame(): void {
    this.frames.prev(this.prevFrameTime);
  }

  override setCurretVideoFrame(index: number): void {
    this.frames.goToIndex(index);
  }

  override screenshot(options: ScreenshotOptions): void {
    if (this.canvas?.isCanvasRenderer) this.canvas.screenshot(options);
    else super.screenshot(options);
  }

  override getTrackBufInfo(): unknown {
    return this.context.mse?.trackBufInfo;
  }

  // The stream

  private listenToBus(): void {
    const bus = this.context.evt.as("core");
    this.owned.push(
      bus.on(KEvents.BUFFER_CLEANING, ({ startSec }) =>
        this.context.mse?.clean(startSec, this.video.duration),
      ),
      bus.on(KEvents.VIDEO_SEEK, ({ sec }) => this.seeking.moveTo(sec)),
      bus.on(KEvents.LOADER_CHUNK_ARRIVAL, () => this.lazyLoad.update()),
      bus.on(KEvents.DOWNLOAD, () => {
        if (!this.context.stat.multipart) this.downloads.run();
      }),
      bus.on(KEvents.MSE_BUFFER_FULL, () => this.onBufferFull()),
      bus.on(KEvents.MSE_UPDATE, () => this.onBufferUpdate()),
      bus.on(KEvents.MSE_SOURCE_CLOSE, () => this.onSourceClose()),
      ...this.choice.listen(),
      ...this.intake.listen(),
      ...this.screen.listen(),
    );
  }

  private onBufferFull(): void {
    const { live } = this.context;
    this.logger.i(TAG, "mse buffer full. live: ", live, this.video.paused);
    if (!live) this.transmuxer?.setDownloadEnabled(false);
    else if (this.video.paused) {
      // The next "play" begins at the live edge.
      this.stopLoad();
      this.feed.renew();
    }
  }

  /** Some elements don't tell that they can go on. */
  private onBufferUpdate(): void {
    const { context, video } = this;
    const canPlay = context.isTimeinBuffered(video.currentTime) && video.readyState >= 3;
    if (this.waitState !== WaitState.NONE && canPlay) {
      this.logger.v(TAG, "canplay polyfill");
      this.onCanPlay();
      return;
    }
    this.seeking.arrive();
    this.seeking.settle();
    this.seeking.closeGap();
  }

  private onSourceClose(): void {
    const reason = "mse source close.";
    raiseError(this, ErrorTypes.OTHER_ERROR, ErrorDetails.MSE_SOURCE_BUFFER_CLOSE_ERROR, reason);
  }

  // The element

  protected override onHeartbeat(): void {
    super.onHeartbeat();
    const { context } = this;
    if (context.isLiveShift) context.updateLiveShiftStatuByTime(context.currentTime);
    this.canvas?.heartbeat();
    if (context.isLiveShiftVesk2) context.mse?.updateDuration(context.getLiveShiftVesk2Duration());
    this.downloads.run();
  }

  protected override onLoadedData(): void {
    const { codecType, decoder } = this.context.stat;
    const isOther =
      decoder === Decoder.buildin &&
      codecType !== CodecType.h264 &&
      codecType !== CodecType.unknown;
    if (!this.lacksPictures || !(isOther || decoder === Decoder.unsupported)) {
      super.onLoadedData();
      return;
    }
    this.logger.i(TAG, "no picture in the metadata. fallback 264");
    const reason = isOther ? `buildin ${codecType} dec no width.` : "no decoder for the pictures";
    raiseError(this, ErrorTypes.MEDIA_ERROR, ErrorDetails.VIDEO_NO_SIZE, reason);
  }

  protected override onCanPlay(): void {
    super.onCanPlay();
    if (this.waitState === WaitState.NONE) return;
    this.waitState = WaitState.NONE;
    this.seeking.settle();
    this.switches.report();
    if (!this.video.paused) this.onPlaying();
  }

  protected override onSeeking(): void {
    const isInternal = this.isInternalSeek;
    this.isInternalSeek = false;
    this.watchdog.onSeeking(isInternal);
    this.seeking.onSeeking(isInternal);
  }

  protected override onSeeked(): void {
    const { streamTime, currentTime } = this.context;
    if (this.mediaInfo) super.onSeeked();
    this.logger.i(TAG, "seeked. ", currentTime, streamTime.getStreamTime(currentTime));
  }

  protected override onWaiting(): void {
    super.onWaiting();
    if (this.edge.isPlayedOut) {
      this.stopLoad();
      return;
    }
    this.tellWaiting();
  }

  protected override onPlaying(): void {
    this.edge.onPlaying();
    super.onPlaying();
    this.preload.stop();
    this.watchdog.onPlaying();
  }

  protected override onPause(): void {
    super.onPause();
    this.edge.onPause();
  }

  protected override onPlay(): void {
    const { context, video } = this;
    if (!context.error && !this.transmuxer) {
      const isCanceled = context.stat.preloadStat === "canceled";
      this.goOn(() => this.begin(isCanceled ? LoadType.play : LoadType.normal));
      if (video.paused) this.askToPlay("play, call play() fail.");
    }
    this.preload.onPlay();
    this.screen.onPlay();
    super.onPlay();
  }

  protected override onEnded(): void {
    this.seeking.reset();
    this.waitState = WaitState.NONE;
    super.onEnded();
  }

  protected override onTimeUpdate(): void {
    this.seeking.onTimeUpdate();
    super.onTimeUpdate();
    this.downloads.onTimeUpdate();
  }

  protected override onError(): void {
    const { context, logger, mediaInfo, video } = this;
    const { code = 0, message = "" } = video.error ?? {};
    logger.i(TAG, "video error", video.currentTime, message);
    if (context.error || !mediaInfo) return;
    const details = VideoErrorDetails[code] ?? ErrorDetails.VIDEO_ERROR;
    const reason = message || "video error";
    raiseError(this, ErrorTypes.MEDIA_ERROR, details, reason);
  }
}
