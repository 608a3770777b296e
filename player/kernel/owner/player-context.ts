import { DEFAULT_LOG_LEVEL, Logger, LogLevel, printVersion } from "#logging";
import {
  CodecType,
  CoreType,
  Decoder,
  DemuxerType,
  type Destroyable,
  EngineConstants,
  EngineEmitter,
  type ErrorRecord,
  KEvents,
  LiveShiftType,
  MediaBox,
  TrackType,
  UserAgentInfo,
  VideoRendererType,
} from "#player/base";
import { CanvasOutput, type DecConfig } from "#player/decode";
import type { RemuxConfig } from "#player/pipeline";
import type { KernelEvents } from "../bus/kernel-events.ts";
import type { KernelOptions } from "../context/config.ts";
import { ConfigProcessor } from "../context/config-processor.ts";
import { KernelInstanceId } from "../context/instance-id.ts";
import type { KernelContext } from "../context/kernel-context.ts";
import { kernelPackage } from "../context/kernel-package.ts";
import { KernelStat } from "../context/kernel-stat.ts";
import { isLiveFlv } from "../context/live-flv.ts";
import { buildPlaybackRateRules } from "../context/playback-rate.ts";
import { parseYuvParams, type YuvParams } from "../context/yuv-params.ts";
import type { MseManager } from "../core/mse/mse-manager.ts";
import { FallbackType } from "../fallback/fallback-type.ts";
import { FallbackManager } from "../fallback/manager.ts";
import { createFallback } from "../fallback/rules.ts";
import { HttpLoader } from "../net/http-loader.ts";
import { isStreamingSupported } from "../net/streaming-support.ts";
import { isHlsBox } from "../source/box.ts";
import { MediaCapabilities } from "../source/capabilities.ts";
import { PlaybackHevcTest } from "../source/hevc-test.ts";
import type { PlaylistLevel } from "../source/level.ts";
import { LevelContext } from "../source/level-context.ts";
import type { KernelSource } from "../source/media-desc.ts";
import { FirstFrameTracker } from "../stats/first-frame.ts";
import { FpsMeter } from "../stats/fps-meter.ts";
import { LoadRecord } from "../stats/load-record.ts";
import { takeMuxWorker } from "../stream/mux-workers.ts";
import { VideoFrameCallbackProxy } from "../time/frame-callbacks.ts";
import { KernelTimer } from "../time/kernel-timer.ts";
import { LiveTime } from "../time/live-time.ts";
import { SeiTime } from "../time/sei-time.ts";
import { StreamTime } from "../time/stream-time.ts";
import { describeLoad, RATE_STEP_SEC, takeLevels } from "./apply-description.ts";
import { ElementView } from "./element-view.ts";
import { LiveShift } from "./live-shift.ts";
import { decConfigOf, remuxConfigOf } from "./pipeline-settings.ts";
import { SourceList } from "./source-list.ts";

const TAG = "av-ctx";

/** Before it, Edge hands on streamed answers of files too late. */
const FIRST_STREAMING_EDGE = 88;
/** Before it, Opera loses pictures between segments. */
const FIRST_SMOOTH_OPERA = 37;

/** Makes and owns everything that the parts of one kernel share. */
export class PlayerContext extends ElementView implements KernelContext {
  readonly id = KernelInstanceId.next();
  readonly config: KernelContext["config"];
  readonly logger = new Logger().setName(EngineConstants.KERNEL_LOGGER_NAME).setId(this.id);
  readonly evt = new EngineEmitter<KernelEvents>();
  readonly stat = new KernelStat();
  readonly fps = new FpsMeter();
  readonly timer = new KernelTimer(this.logger);
  readonly liveTime = new LiveTime(this.logger, this.timer);
  readonly hevcTest = new PlaybackHevcTest(this.logger, this.timer);
  readonly fallback = new FallbackManager(this);
  readonly streamTime: StreamTime;
  readonly firstFrame: FirstFrameTracker;
  readonly vf: VideoFrameCallbackProxy;
  lctx = new LevelContext(this.logger, true);
  loadRec = new LoadRecord();
  mse: MseManager | undefined;
  error: ErrorRecord | undefined;
  yuvParams: YuvParams | undefined;
  private canvasOutput: CanvasOutput | undefined;
  private readonly sources = new SourceList(this.logger);
  private readonly liveShift = new LiveShift(this);
  /** Remux while a response arrives: whether it can be done, and whether it is wanted. */
  private canStream = false;
  private wantsStream = false;

  constructor(options: KernelOptions, video: HTMLMediaElement) {
    super(video);
    this.streamTime = new StreamTime(this);
    const seiTime = new SeiTime(this);
    this.firstFrame = new FirstFrameTracker(
      this.logger,
      () => this.mse !== undefined && this.mse.readyState === "closed",
    );
    this.config = ConfigProcessor.processConfig(options);
    this.vf = new VideoFrameCallbackProxy(this.logger, this.evt, this.stat, video);
    this.owned.push(this.liveTime, this.hevcTest, this.fallback, this.streamTime);
    this.owned.push(seiTime, this.vf, this.timer);
    this.applyConfig();
  }

  get cOutput(): CanvasOutput {
    this.canvasOutput ??= new CanvasOutput(this.logger, this.getDecConfig());
    return this.canvasOutput;
  }

  // The source

  get originSrc(): KernelSource | undefined {
    return this.sources.originSrc;
  }

  get srcUpdateTime(): number {
    return this.sources.updateTime;
  }

  get src(): KernelSource {
    return this.sources.current?.src ?? "";
  }

  get hasNextMediaDesc(): boolean {
    return this.sources.hasNext;
  }

  setSrc(src: KernelSource): void {
    this.resetLoad();
    this.loadRec = new LoadRecord();
    this.startSource(src);
  }

  nextMediaDesc(): boolean {
    if (!this.sources.next()) return false;
    this.applyMediaDesc();
    return true;
  }

  reProcessSrc(codecType: CodecType | undefined, native: boolean | undefined): void {
    this.sources.describe(this.config, codecType, native);
    this.applyMediaDesc();
  }

  get demuxerType(): DemuxerType | undefined {
    return this.stat.demuxerType;
  }

  set demuxerType(type: DemuxerType | undefined) {
    const { stat } = this;
    if (type === stat.demuxerType) return;
    const isUnknown = stat.box === MediaBox.unknown;
    switch (type) {
      case undefined:
      case DemuxerType.UNKNOWN:
      case DemuxerType.YUV:
        break;
      case DemuxerType.FLV:
        stat.box = MediaBox.flv;
        if (stat.multipart) stat.isLive = false;
        break;
      case DemuxerType.MP4:
      case DemuxerType.FMP4:
        if (isUnknown) stat.box = MediaBox.mp4;
        if (!stat.multipart) stat.isLive = false;
        break;
      case DemuxerType.TS:
        if (isUnknown) stat.box = MediaBox.ts;
        break;
      default:
        stat.box = type;
        stat.isLive = false;
    }
    stat.demuxerType = type;
    this.resetGopRemux();
  }

  // Abilities of the source

  get live(): boolean {
    return this.stat.isLive === true && !this.stat.liveShiftActive;
  }

  get isLiveShift(): boolean {
    return this.stat.liveShiftType !== LiveShiftType.NONE;
  }

  get isLiveShiftVesk2(): boolean {
    return this.stat.liveShiftType === LiveShiftType.VESK2;
  }

  get isDownloadInterruptible(): boolean {
    return !this.live || this.stat.multipart === true;
  }

  get isAbrAvailable(): boolean {
    return this.config.adaptive && this.lctx.abrLevels.length > 1 && !this.isLiveShift;
  }

  get isAbrAvailableDuringPlaying(): boolean {
    return this.isAbrAvailable && !this.isSwitchLevelByReload;
  }

  get isSwitchLevelByReload(): boolean {
    const hasKeyframeSwitch =
      isLiveFlv(this.stat) && !UserAgentInfo.firefox && this.config.videoEnabled !== false;
    return !isHlsBox(this.stat.box) && !hasKeyframeSwitch;
  }

  get canCodecFallback(): boolean {
    const { mixCodecInput, codecType, decoder } = this.stat;
    return (
      mixCodecInput?.includes(CodecType.h264) === true &&
      codecType !== CodecType.h264 &&
      decoder === Decoder.buildin
    );
  }

  isMediaSeekable(): boolean {
    const { stat, video } = this;
    if (!(video.duration > 0)) return false;
    if (stat.coreType === CoreType.native) return Number.isFinite(video.duration);
    if (stat.coreType !== CoreType.mse) return false;
    if (stat.multipart) return !stat.isLive || this.isLiveShift;
    return stat.keyframes.length > 0 && !stat.isLive && !stat.isVeskSlice;
  }

  verifyLevel(index: number, core: CoreType, track: TrackType): boolean {
    if (core === CoreType.mse && !this.mse) return false;
    return track === TrackType.VIDEO
      ? this.lctx.verifyLevelIdx(index)
      : this.lctx.verifyAudioTrackIdx(index);
  }

  get videoPlaybackQuality(): VideoPlaybackQuality | undefined {
    const { stat, video } = this;
    const counted = video instanceof HTMLVideoElement ? video.getVideoPlaybackQuality() : undefined;
    return stat.videoPlaybackQuality ?? counted;
  }

  updateVideoPlaybackQuality(totalVideoFrames: number, droppedVideoFrames: number): void {
    const others = { corruptedVideoFrames: 0, creationTime: 0 };
    this.stat.videoPlaybackQuality = { ...others, totalVideoFrames, droppedVideoFrames };
  }

  // Live streams

  getLiveDelay(): number {
    return this.liveShift.getLiveDelay();
  }

  get liveLocalTime(): number {
    return this.liveShift.liveLocalTime;
  }

  updateLiveShiftStatuByTime(sec = this.currentTime): void {
    this.liveShift.updateStatus(sec);
  }

  initLiveShiftVesk2StartSec(): void {
    this.liveShift.initVesk2Start();
  }

  getVesk2LiveShiftUrl(playlist: string, level?: PlaylistLevel): string {
    return this.liveShift.getVesk2Url(playlist, level);
  }

  getVesk2LiveShiftReloadInterval(level?: PlaylistLevel): number {
    return this.liveShift.getVesk2ReloadInterval(level);
  }

  getLiveShiftVesk2OffsetUTC(offsetMs: number): number {
    return this.liveShift.getVesk2OffsetUTC(offsetMs);
  }

  getLiveShiftVesk2Duration(): number {
    return this.liveShift.getVesk2Duration();
  }

  // The pipeline

  get streamingMuxEnabled(): boolean {
    return this.canStream && !(this.src instanceof Blob);
  }

  set streamingMuxEnabled(isPossible: boolean) {
    this.canStream = isPossible;
  }

  get streamingMux(): boolean {
    return isLiveFlv(this.stat) || (this.streamingMuxEnabled && this.wantsStream);
  }

  set streamingMux(isWanted: boolean) {
    this.wantsStream = isWanted;
  }

  resetStreamingEnabled(): void {
    const { msie, safari, msedge, version } = UserAgentInfo;
    const streamsLateFiles = safari || (msedge && version.major < FIRST_STREAMING_EDGE);
    const isEndless = this.stat.isLive === true && !this.stat.multipart;
    this.canStream =
      this.config.streamingMux &&
      isStreamingSupported() &&
      !msie &&
      (!streamsLateFiles || isEndless);
    this.wantsStream = this.canStream;
  }

  resetGopRemux(): void {
    const { safari, opera, version } = UserAgentInfo;
    const needsGroups = safari || (opera && version.major < FIRST_SMOOTH_OPERA);
    const isWhole = this.stat.multipart && !this.streamingMux;
    this.stat.gopRemux = !isWhole && needsGroups === true;
  }

  updateFlvLiveAbrStat(): void {
    if (this.lctx.abr && this.stat.box === MediaBox.flv && this.stat.isLive)
      this.lctx.abr = this.isAbrAvailableDuringPlaying;
  }

  getRemuxConfig(): RemuxConfig {
    return remuxConfigOf(this);
  }

  getDecConfig(): DecConfig {
    return decConfigOf(this.config);
  }

  // What the software decoders use

  get isSimdSupported(): boolean {
    return MediaCapabilities.isSupportSimd;
  }

  get isThreadsSupported(): boolean {
    return MediaCapabilities.isSupportThreads;
  }

  createFileLoader(): HttpLoader {
    return new HttpLoader(this.logger, this.timer);
  }

  registerLibraryReload(reload: () => void): Destroyable {
    const rule = createFallback(FallbackType.RELOAD_WASM, this).setRetryFunc(reload);
    return this.fallback.register(FallbackType.RELOAD_WASM, rule);
  }

  override destroy(): void {
    this.logger.i(TAG, "destroy");
    this.stat.muxWorker?.terminate();
    this.stat.muxWorker = undefined;
    this.sources.release();
    this.canvasOutput?.destroy();
    this.evt.close();
    super.destroy();
  }

  private applyConfig(): void {
    const { config, logger, stat } = this;
    config.logLevel ??= Logger.loadLogLevel(EngineConstants.LOG_LEVEL_KEY) ?? DEFAULT_LOG_LEVEL;
    if (config.logger) logger.setOutput(config.logger);
    logger.setLevel(config.logLevel);
    if (config.logLevel !== LogLevel.NONE && config.logLevel !== LogLevel.ERROR)
      printVersion("vesk-player-kernel", kernelPackage.version);
    this.hevcTest.init(config.playbackAbilityCacheTimeout);
    this.resetStreamingEnabled();
    logger.i(TAG, UserAgentInfo, globalThis.navigator?.userAgent);
    this.resetLoad();

    if (config.startFromSec >= 0) stat.startFrom(config.startFromSec);
    else if (config.startFrom !== undefined && config.startFrom >= 0)
      stat.startFrom(config.startFrom / 1000);
    stat.webWorker = config.webWorker;
    stat.preferNativeLoader = config.preferNativeLoader;
    stat.autoPlaybackRateConf = config.autoPlaybackRateConf;
    if (!stat.autoPlaybackRateConf) {
      const rates = { startDelay: 0, interval: 0.6, rule: [] };
      const delay = -Math.floor(config.defaultSpts / 1000);
      buildPlaybackRateRules(logger, delay, RATE_STEP_SEC, rates);
      stat.autoPlaybackRateConf = rates;
    }
    if (config.src !== undefined) this.startSource(config.src);
  }

  /** Everything that belonged to the source before. */
  private resetLoad(): void {
    const { config, stat } = this;
    this.wantsStream = this.canStream;
    stat.reset(config.detectNaluStartCode);
    this.resetGopRemux();
    this.streamTime.reset();
    this.fallback.reset();
    stat.isLive = config.isLive;
    stat.native = config.nativeFirst === true;
    stat.liveShiftType = config.liveShiftType;
    stat.demuxerType = undefined;
    this.yuvParams = undefined;
    const { lazyLoadMaxDuration: max, lazyLoadRecoverDuration: recover } = config;
    if (recover <= 0 || max < recover) return;
    stat.lazyLoadMaxDuration = max;
    stat.lazyLoadRecoverDuration = recover;
    stat.lazyLoadAuto = false;
  }

  private startSource(src: KernelSource): void {
    this.sources.set(src, this.config);
    this.applyMediaDesc();
    this.error = undefined;
    this.vf.reset();
  }

  private applyMediaDesc(): void {
    const desc = this.sources.current;
    if (!desc) return;
    const { config, logger, stat } = this;
    const type = VideoRendererType.video;
    const wasDrawn = this.canvasOutput !== undefined && this.canvasOutput.rendererType !== type;
    this.canvasOutput?.reset();
    this.lctx = new LevelContext(logger, config.adaptive);
    describeLoad(this, desc);
    takeLevels(this, desc);
    if (stat.box === MediaBox.yuv) {
      const name = desc.src instanceof File ? desc.src.name : this.lctx.currentUrl;
      this.yuvParams = parseYuvParams(name);
    }
    if (config.ntp && isLiveFlv(stat)) this.liveTime.ntpSync(stat.preferNativeLoader);
    this.resetStreamingEnabled();
    this.resetGopRemux();
    this.startMuxWorker();
    logger.i(TAG, "source. box:", stat.box, " type:", stat.srcType, " native:", stat.native);
    // Until the new pictures turn out to need a canvas too.
    if (wasDrawn) this.evt.emit(KEvents.VIDEO_RENDERER_CHANGE, { enabled: true, type });
  }

  /** One that runs already answers the first bytes sooner. The element needs none for itself. */
  private startMuxWorker(): void {
    const { stat } = this;
    const isNeeded = stat.webWorker && !stat.native && stat.box !== MediaBox.webrtc;
    if (!isNeeded || stat.muxWorker) return;
    // In a list of films most are never played.
    if (this.video.preload === "none") return;
    stat.muxWorker = takeMuxWorker(this.liveTime);
  }
}
