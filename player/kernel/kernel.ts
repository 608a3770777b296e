import type { Logger, LogSink } from "#logging";
import {
  buildErrorCode,
  type CodecType,
  Decoder,
  ErrorDetails,
  type ErrorRecord,
  ErrorTypes,
  isPageHidden,
  KEvents,
  type LiveShiftType,
  LoadType,
  MediaBox,
  raiseError,
  type VideoDefinition,
  VideoRendererType,
} from "#player/base";
import type { ScreenshotOptions } from "#player/decode";
import { AbLoop, type AbLoopData } from "./bus/ab-loop.ts";
import { EventBusConsumerManager } from "./bus/consumer-manager.ts";
import { EmittingKernel } from "./bus/emitting-kernel.ts";
import { completeManifest, describeSource } from "./bus/event-details.ts";
import { ExposedEventConsumer } from "./bus/exposed-events.ts";
import { IosCompatibleConsumer } from "./bus/ios-fix.ts";
import type { KernelEvents } from "./bus/kernel-events.ts";
import type { MediaInfo } from "./bus/media-info.ts";
import { Events } from "./bus/public-events.ts";
import { ReportTypes } from "./bus/report-types.ts";
import { askToPlay } from "./context/ask-to-play.ts";
import type { KernelOptions } from "./context/config.ts";
import { kernelPackage } from "./context/kernel-package.ts";
import type { KernelBase } from "./core/kernel-base.ts";
import { levelRefusal } from "./core/level-refusal.ts";
import {
  enlargeResourceTimingBuffer,
  releaseResourceTimingBuffer,
} from "./core/resource-timing.ts";
import { CoreHost } from "./core-host.ts";
import { isStreamingSupported } from "./net/streaming-support.ts";
import { PlayerContext } from "./owner/player-context.ts";
import { MediaCapabilities } from "./source/capabilities.ts";
import { type LevelTimeInfo, PlaylistLevel } from "./source/level.ts";
import type { CodecCompatibility, KernelSource } from "./source/media-desc.ts";
import { isSrcEmpty } from "./source/media-src.ts";
import type { AudienceStat } from "./stats/audience.ts";
import { PlaybackMonitor } from "./stats/playback-monitor.ts";

const TAG = "kernel";

interface LoadOptions {
  /** Seconds. */
  startFromSec?: number;
}

interface SupportQuery {
  box?: MediaBox;
  isLive?: boolean;
  nativeFirst?: boolean;
}

/**
 * Plays one source after the other in a media element: by the element itself, through media-source
 * buffers that it fills, or over WebRTC. It gets over failures where it can; "error" tells of those
 * where it can't, after which `load` works again.
 */
export class VeskPlayerKernel extends EmittingKernel {
  static readonly version = kernelPackage.version;
  static readonly buildTime = kernelPackage.buildTime;
  static readonly MediaBox = MediaBox;
  static readonly Events = Events;

  protected readonly logger: Logger;
  private readonly context: PlayerContext;
  private readonly monitor: PlaybackMonitor;
  private readonly loop: AbLoop;
  private readonly listening = new AbortController();
  private readonly host: CoreHost;
  /** A source that nothing here plays is refused a moment after its load. */
  private refusal: number | undefined;

  constructor(
    private readonly element: HTMLMediaElement,
    options: KernelOptions = {},
  ) {
    super();
    const context = new PlayerContext(options, element);
    this.context = context;
    const { evt, logger } = context;
    this.logger = logger;
    evt.on(KEvents.ERROR, (error) => this.onError(error));
    evt.on(KEvents.MANIFEST_PARSED, (manifest) => completeManifest(manifest, context));
    evt.on(KEvents.VIDEO_RENDERER_CHANGE, (change) => this.onRendererChange(change));
    evt.on(KEvents.LOAD, ({ type }) => {
      if (type === LoadType.retry) context.error = undefined;
    });
    evt.on(KEvents.RETRY, (event) => {
      event.pos ??= Math.floor(context.currentTime);
      event.ts = Math.floor(performance.now());
    });
    const { packName, version, buildTime } = kernelPackage;
    const { crossOrigin, autoplay, tagName } = element;
    logger.i(TAG, globalThis.location?.href);
    logger.i(TAG, packName, version, "build:", buildTime, crossOrigin, autoplay, tagName);
    if (context.config.audioEnabled === false && context.config.videoEnabled === false)
      this.failLater(ErrorDetails.CONFIG_ERROR, "config data error");

    this.monitor = new PlaybackMonitor(context);
    this.host = new CoreHost(context);
    if (!isSrcEmpty(context.src)) this.host.choose();
    const iosFix = new IosCompatibleConsumer(context, (sec) => this.core?.internalSeek(sec));
    this.loop = new AbLoop(context);
    const manager = new EventBusConsumerManager(logger, evt);
    for (const consumer of [iosFix, this.monitor, new ExposedEventConsumer(context, this.callers)])
      manager.register(consumer);
    // The monitor first: its last report still needs the bus, which falls silent with the manager.
    this.owned.push(this.monitor, iosFix, this.loop, manager);
    const { headers } = context.config;
    const shown = headers?.map(({ header }) => ({ header, value: "***" }));
    logger.i(TAG, { ...context.config, headers: shown });
    kernelPackage.instanceCount++;
    this.listenToPage();
  }

  /** A fresh copy each time. */
  static get Reports(): typeof ReportTypes {
    return { ...ReportTypes };
  }

  static videoCodecCapabilities(
    codec: CodecType,
    definition?: VideoDefinition,
  ): CodecCompatibility {
    return MediaCapabilities.getVideoCodecCompatibilityByCodec(codec, definition);
  }

  /** Whether this browser can play such a source. */
  static isSupport(query?: SupportQuery): boolean {
    const { box = MediaBox.mp4, isLive, nativeFirst } = query ?? {};
    if (box === MediaBox.webrtc) return MediaCapabilities.isWebRTCSupported();
    if (nativeFirst || !MediaCapabilities.isSupported())
      return MediaCapabilities.isVideoBoxSupported(box);
    const needsStreaming = !query || (isLive === true && box === MediaBox.flv);
    return !needsStreaming || isStreamingSupported();
  }

  // Loading

  /** Without a source the last one is loaded again. */
  load(src?: KernelSource, options: LoadOptions = {}): void {
    const { context, monitor } = this;
    const { stat, config } = context;
    this.logCall("load", src);
    if (this.isDestroyed) return;
    context.timer.removeTimeout(this.refusal);
    if (monitor.data.startTime) this.logger.i(TAG, "play summary data:", monitor.audienceStat);
    if (src !== undefined) {
      if (!isSrcEmpty(context.src)) this.forgetPosition();
      context.setSrc(src);
      // Whoever heard that the canvas goes may have ended the kernel, or loaded another source.
      if (this.isDestroyed || context.originSrc !== src) return;
    }
    if (isSrcEmpty(context.src)) {
      this.fail(ErrorDetails.SRC_EMPTY, "url empty");
      return;
    }
    const { box, isLive, native } = stat;
    if (!VeskPlayerKernel.isSupport({ box, isLive, nativeFirst: native })) {
      const reason = `unsupported: ${box} live: ${isLive} native: ${native}`;
      this.refusal = this.failLater(ErrorDetails.UNSUPPORTED, reason);
      return;
    }
    const { startFromSec = src === undefined ? stat.startFromSec : -1 } = options;
    stat.startFrom(startFromSec);
    if (stat.multipart && config.resourceBuffer)
      enlargeResourceTimingBuffer(config.resourceBufferSize);
    this.host.load(src !== undefined);
  }

  stopLoad(): void {
    this.logCall("stopLoad");
    this.core?.stopLoad();
  }

  refresh(): void {
    this.logCall("refresh");
    this.monitor.onRefresh();
    this.context.error = undefined;
    this.context.cOutput.reset();
    this.core?.refresh();
  }

  resume(): void {
    this.logCall("resume");
    if (this.isDestroyed) return;
    this.core?.resume();
    if (this.element.paused) this.askToPlay("resume, call play() fail.");
  }

  /** The live programme is over: what is buffered plays to its end. */
  liveEnd(): void {
    this.logCall("liveEnd");
    this.core?.liveEnd();
  }

  preload(): void {
    this.logCall("preload");
  }

  experiment(): void {
    this.logCall("experiment");
  }

  override destroy(): void {
    const { context } = this;
    if (this.isDestroyed) return;
    this.logger.i(TAG, "call kernel destroy. play summary data:", this.monitor.audienceStat);
    this.listening.abort();
    kernelPackage.instanceCount--;
    releaseResourceTimingBuffer();
    super.destroy();
    this.host.destroy();
    this.forgetPosition();
    context.destroy();
    this.callers.removeAllListeners();
  }

  // Levels and tracks

  get currentLevel(): number {
    return this.context.lctx.currentIdx;
  }

  /** Switches at once; -1 turns automatic choice on. */
  set currentLevel(index: number) {
    this.logCall("set currentLevel", index);
    if (this.mayTakeLevel(index)) this.core?.setCurrentLevel(index);
  }

  get nextLevel(): number {
    return this.context.lctx.nextIdx;
  }

  /** Switches where the new level follows without a stop. */
  set nextLevel(index: number) {
    this.logCall("set nextLevel", index);
    if (this.mayTakeLevel(index)) this.core?.setNextLevel(index);
  }

  get startLevel(): number {
    return this.context.lctx.startIdx;
  }

  set startLevel(index: number) {
    this.context.lctx.startIdx = index;
  }

  get autoLevelEnabled(): boolean {
    return this.context.lctx.abr;
  }

  get currentLevelTimeInfo(): LevelTimeInfo | undefined {
    const level = this.context.lctx.current;
    return level instanceof PlaylistLevel ? level.timeInfo : undefined;
  }

  /** Takes the indices out of the caller's list: it is empty afterwards. */
  setAvailableAbrLevels(indices: number[]): void {
    this.logCall("setAvailableAbrLevels", [...indices]);
    this.context.lctx.availableList = indices.splice(0);
    this.core?.onAbrLevelsUpdated();
  }

  get audioTrack(): number {
    return this.context.lctx.audioIdx;
  }

  set audioTrack(index: number) {
    this.logCall("set audioTrack", index);
    if (this.context.config.audioEnabled === false) {
      this.logger.i(TAG, "set audioTrack failed. conf audio enabled false");
      this.callers.emit(KEvents.AUDIO_TRACK_SWITCH_FAILED, undefined);
    } else this.core?.setAudioTrack?.(index);
  }

  get subtitleTrack(): number {
    return this.context.lctx.subtitleIdx;
  }

  set subtitleTrack(index: number) {
    this.logCall("set subtitleTrack", index);
    this.core?.setSubtitleTrack?.(index);
  }

  // Time and pictures

  /** The service's clock in ms since 1970; null while it isn't known. */
  getTimeNow(): number | null {
    return this.context.liveTime.serverNowMs;
  }

  /** The stream's own time stamp for a media time, both in ms. */
  getStreamTime(mediaMs: number): number {
    return 1000 * (this.context.streamTime.getStreamTime(mediaMs / 1000) || Number.NaN);
  }

  isTimeinBuffered(sec: number): boolean {
    return this.context.stat.box !== MediaBox.webrtc && this.context.isTimeinBuffered(sec);
  }

  get liveShiftType(): LiveShiftType {
    return this.context.stat.liveShiftType;
  }

  get liveShift(): boolean {
    return this.context.stat.liveShiftActive;
  }

  get liveShiftDelaySec(): number {
    return this.context.config.liveShiftDelaySec;
  }

  get totalVideoFrames(): number {
    return this.core?.getTotalVideoFrames?.() ?? 0;
  }

  get currentVideoFrame(): number {
    return this.core?.getCurrentVideoFrame?.() ?? 0;
  }

  set currentVideoFrame(index: number) {
    this.core?.setCurretVideoFrame?.(index);
  }

  seekToNextFrame(): void {
    this.logCall("seekToNextFrame");
    if (this.core?.seekToNextFrame) this.core.seekToNextFrame();
    else this.refuseFrames();
  }

  seekToPrevFrame(): void {
    this.logCall("seekToPrevFrame");
    if (this.core?.seekToPrevFrame) this.core.seekToPrevFrame();
    else this.refuseFrames();
  }

  seekByFrameIndex(index: number): void {
    this.logCall("seekByFrameIndex", index);
    if (this.core?.setCurretVideoFrame) this.core.setCurretVideoFrame(index);
    else this.refuseFrames();
  }

  /** A "screenshot" event answers. */
  screenshot({ id, colorSpace }: ScreenshotOptions = {}): void {
    this.logCall("screenshot", id);
    this.core?.screenshot({ id, colorSpace });
  }

  get videoFrameCallbackActivated(): boolean {
    return this.context.vf.activated;
  }

  requestVideoFrameCallback(callback: VideoFrameRequestCallback): number {
    const { vf } = this.context;
    return vf.activated ? vf.requestVideoFrameCallback(callback) : 0;
  }

  cancelVideoFrameCallback(id: number): void {
    this.context.vf.cancelVideoFrameCallback(id);
  }

  get abLoop(): AbLoopData | undefined {
    return this.loop.data;
  }

  set abLoop(data: AbLoopData | undefined) {
    this.loop.data = data;
  }

  // What is known of the playback

  getMediaInfo(): MediaInfo {
    return { ...this.context.loadRec.currentLoad?.mediaInfo };
  }

  getAudienceStat(): AudienceStat {
    return this.monitor.audienceStat;
  }

  get monitorData(): Record<string, unknown> | null {
    const { core, monitor } = this;
    return core ? { ...monitor.snapshot, trackBufInfo: core.getTrackBufInfo?.() } : null;
  }

  get instanceId(): number {
    return this.context.id;
  }

  get outputLog(): LogSink | undefined {
    return this.logger.getOutput();
  }

  set outputLog(sink: LogSink | undefined) {
    this.logger.setOutput(sink);
  }

  private get core(): KernelBase | undefined {
    return this.host.core;
  }

  /** Answers whether the switch goes ahead; the caller is told why it doesn't. */
  private mayTakeLevel(index: number): boolean {
    const { context, core, logger } = this;
    const { error, lctx } = context;
    const reason = levelRefusal(context, core?.type, index);
    if (reason !== undefined) {
      this.callers.emit(KEvents.LEVEL_SWITCH_FAILED, { reason });
      return false;
    }
    if (!error) return true;
    // The failure ends with the level that it belongs to.
    logger.i(TAG, "set level", index, "error. refresh.");
    lctx.choose(index);
    this.refresh();
    return false;
  }

  private onError(error: ErrorRecord): void {
    const { context } = this;
    this.logger.i(TAG, "on error", error);
    if (error.preventFollowUp) return;
    if (error.details === ErrorDetails.MANIFEST_PARSING_ERROR)
      describeSource(error, context.originSrc);
    error.code = buildErrorCode(error.details, error.reason, error.statusCode);
    // Playback goes on after any other.
    if (!error.fatal) return;
    // What fails in the wake of the first failure is no news.
    if (context.error) error.preventFollowUp = true;
    context.error ??= error;
    this.core?.stopLoad();
    if (this.core?.playsSoundAlone) this.element.pause();
  }

  private onRendererChange(change: KernelEvents["videoRendererChange"]): void {
    const { cOutput, logger } = this.context;
    const { rendererType } = cOutput;
    const drawnOn = rendererType === VideoRendererType.canvas ? cOutput.pageCanvas : undefined;
    const canvas = change ? change.canvas : drawnOn;
    const { enabled = true } = change ?? {};
    logger.i(TAG, "video renderer change", enabled, change?.type ?? rendererType);
    if (canvas)
      this.callers.emit(KEvents.H265_DETECTED, {
        canvas,
        message: "",
        enabled,
        decoder: Decoder.wasm,
      });
  }

  /** Without media an element keeps the position it was given, and would begin another source there. */
  private forgetPosition(): void {
    const { element } = this;
    if (element.readyState === element.HAVE_NOTHING) element.currentTime = 0;
  }

  private refuseFrames(): void {
    const error = { fatal: false };
    raiseError(
      this.context.evt,
      ErrorTypes.MEDIA_ERROR,
      ErrorDetails.CANNOT_SEEK_BY_FRAME_INDEX,
      "unsupported",
      error,
    );
  }

  private fail(details: ErrorDetails, reason: string): void {
    raiseError(this.context.evt, ErrorTypes.OTHER_ERROR, details, reason);
  }

  /** The caller may not listen yet. */
  private failLater(details: ErrorDetails, reason: string): number {
    return this.context.timer.addTimeout(() => this.fail(details, reason), 0);
  }

  private get isDestroyed(): boolean {
    return this.listening.signal.aborted;
  }

  private askToPlay(refusal: string): void {
    askToPlay(this.element, this.logger, TAG, refusal);
  }

  private listenToPage(): void {
    if (typeof document === "undefined") return;
    const { evt, logger } = this.context;
    const { signal } = this.listening;
    const onScriptError = ({ message, error }: ErrorEvent) => {
      logger.i(TAG, "window error:", message);
      logger.i(TAG, "window error stack:", error instanceof Error ? error.stack : undefined);
    };
    const onVisibility = () => evt.emit(KEvents.VISIBILITY_CHANGE, { hidden: isPageHidden() });
    window.addEventListener("error", onScriptError, { signal });
    document.addEventListener("visibilitychange", onVisibility, { signal });
  }
}

/** Nothing outside a page. */
export function createKernel(
  element: HTMLMediaElement,
  options?: KernelOptions,
): VeskPlayerKernel | undefined {
  const hasPage = typeof window !== "undefined" && typeof document?.createElement === "function";
  return hasPage ? new VeskPlayerKernel(element, options) : undefined;
}
