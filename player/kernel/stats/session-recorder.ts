import type { Logger } from "#logging";
import {
  CoreType,
  EngineConstants,
  ErrorDetails,
  type ErrorRecord,
  isPageHidden,
  LoadType,
  RetryType,
  TrackType,
  UserAgentInfo,
} from "#player/base";
import { type BusHandlers, EventBusConsumer } from "../bus/consumer-manager.ts";
import type { KernelEvents } from "../bus/kernel-events.ts";
import type { MediaInfo } from "../bus/media-info.ts";
import type { KernelContext } from "../context/kernel-context.ts";
import { FetchLoader } from "../net/fetch-loader.ts";
import { isPatchedFetch } from "../net/native-fetch.ts";
import { FirstFrameStage } from "./first-frame.ts";
import { SessionStats } from "./session-stats.ts";

const TAG = "monitor";

const MAX_SEEKS = 50;
/** With more buffered than this, in seconds, a stall is not the network's fault. */
const RENDER_STALL_SEC = 0.6;
/** A loop begins anew within the last second. */
const LOOP_SEC = 1;
const HAVE_ENOUGH_DATA = 4;

/** Counts and times what happens in a kernel. Each load of the caller's begins a new session. */
export abstract class SessionRecorder extends EventBusConsumer implements BusHandlers {
  data: SessionStats;
  /** The page was, when the session began. */
  wasHidden = false;
  protected readonly logger: Logger;
  private readonly creationTime = Date.now();
  private readonly listening = new AbortController();
  private isPlaying = false;
  private isLoadingSeek = false;

  constructor(protected readonly context: KernelContext) {
    super();
    this.logger = context.logger;
    this.data = this.resetSession();
    for (const event of ["online", "offline"])
      globalThis.addEventListener?.(event, () => this.data.onLineChange++, {
        signal: this.listening.signal,
      });
  }

  override destroy(): void {
    this.listening.abort();
    super.destroy();
  }

  /** The bitrate in kbit/s that the machine plays smoothly. */
  mediaCapabilities(bitrate: number): void {
    this.data.smoothBitrate = bitrate;
  }

  onRefresh(): void {
    this.data.refreshCnt++;
  }

  // Loading

  onLoad({ type }: KernelEvents["load"]): void {
    const { context, logger } = this;
    const { firstFrame } = context;
    logger.i(TAG, "on load:", type);
    if (type === LoadType.normal && this.data.startTime) {
      const reuse = this.data.reuse + 1;
      this.data = this.resetSession();
      this.data.reuse = reuse;
    }
    const { data } = this;
    data.loadCnt++;
    data.metadata = undefined;
    if (type === LoadType.normal) {
      data.startTime = performance.now();
      data.loadStartTime = Date.now();
      firstFrame.start();
      this.wasHidden = isPageHidden();
      return;
    }
    data.errorCode = 0;
    data.errorMessage = "";
    if (type === LoadType.play) {
      data.loadStartTime = Date.now();
      data.firstScreenDetails = undefined;
      data.firstScreenTotalDuration = 0;
      data.clickToFirstFrame = 0;
    }
    if (type === LoadType.play || !firstFrame.complete) firstFrame.start();
  }

  onStopLoad(): void {
    this.data.endSpan("buffer");
  }

  onNewSource({ sync }: KernelEvents["newSource"]): void {
    const { data } = this;
    const { lctx, loadRec } = this.context;
    const level = lctx.current;
    if (!level) {
      loadRec.onStreamOpen(sync, "", 0, "unknown");
      return;
    }
    loadRec.onStreamOpen(sync, level.currentUrl, level.bitrate, level.qualityType);
    data.level = lctx.currentIdx;
    data.startQualityType ??= level.qualityType;
    // The manifest of a second source is known before its session begins.
    data.startBitrate ||= level.bitrate;
  }

  onMediaConnected({ headers }: KernelEvents["mediaConnected"]): void {
    this.data.httpHeader = headers ?? this.data.httpHeader;
    this.markStage(FirstFrameStage.STREAM_CONNECTED);
  }

  onLoaderChunkArrival(chunk: KernelEvents["loaderChunkArrival"]): void {
    this.context.loadRec.onDataReceive(chunk);
    this.markStage(FirstFrameStage.DATA);
  }

  onDownload({ error_code }: KernelEvents["download"]): void {
    const { firstFrame } = this.context;
    if (error_code && !firstFrame.complete) firstFrame.onDownloadError();
    this.data.download++;
  }

  onManifestParsed(manifest: KernelEvents["manifestParsed"]): void {
    this.logger.i(TAG, "on manifest:", manifest);
    this.data.startBitrate ||= this.context.lctx.current?.bitrate ?? 0;
    this.markStage(FirstFrameStage.MANIFEST);
  }

  onLevelUpdated(): void {
    this.markStage(FirstFrameStage.LEVEL);
  }

  onPreloadStatUpdated({ stat, buf = 0 }: KernelEvents["preloadStatUpdated"]): void {
    const { data } = this;
    this.logger.i(TAG, "preload stat:", stat);
    if (stat === "none" || data.playStartTime) return;
    data.preloadBuf = buf;
    data.preloadStartTime = data.loadStartTime;
  }

  // The pipeline

  onMediaDemux(): void {
    this.markStage(FirstFrameStage.DEMUX, performance.now());
  }

  onParsingData({ expired, segments, extra }: KernelEvents["parsingData"]): void {
    const { data } = this;
    if (expired) return;
    const { unknownTSPacketCount = 0, audioNonMonotonous = 0, aacOverhead = 0 } = extra?.stat ?? {};
    data.unknownTSPacketCount ||= unknownTSPacketCount;
    data.audioNonMonotonous ||= audioNonMonotonous;
    data.aacOverhead ||= aacOverhead;
    data.segment += segments.length;
    for (const segment of segments) {
      const { type, sampleCount, startDTS, endDTS } = segment;
      if (segment.type === TrackType.VIDEO) data.muxDroppedFrames += segment.droppedFrames;
      data[`${type}RemuxSampleCount`] += sampleCount;
      data[`${type}RemuxDuration`] += endDTS - startDTS;
    }
    this.markStage(FirstFrameStage.SEGMENT);
  }

  onMetadata(metadata: KernelEvents["metadata"]): void {
    this.data.metadata ??= metadata;
  }

  onMediaInfo({ videoCodec, audioCodec }: MediaInfo): void {
    const { data } = this;
    data.codecs = [videoCodec, audioCodec].filter(Boolean).join(",");
    data.startCodec ??= data.codecs;
  }

  onKeyFrame(_frame: KernelEvents["keyFrame"]): void {
    const { currentLoad } = this.context.loadRec;
    if (currentLoad) currentLoad.keyFrame++;
    this.data.keyFrame++;
  }

  onRendererInitComplete({ type }: KernelEvents["rendererInitComplete"]): void {
    this.logger.i(TAG, "renderer init complete. type:", type);
    this.data.canvasCtxType = type;
  }

  onDecLibLoaded({ duration, hitCache }: KernelEvents["decLibLoaded"]): void {
    this.data.decLibLoadDuration = duration;
    this.data.decLibCacheHit = hitCache;
  }

  // The element

  onPlay(): void {
    this.data.playStartTime ||= Date.now();
  }

  onPlaying(): void {
    const { data } = this;
    if (UserAgentInfo.ios && !this.hasEnoughData) return;
    this.isPlaying = true;
    this.startPlaySpans();
    data.endSpan("pause");
    data.endSpan("buffer");
  }

  onPause(): void {
    const { data } = this;
    if (this.context.video.seeking || !this.isPlaying) return;
    this.endPlaySpans();
    data.pauseCnt++;
    data.startSpan("pause");
    this.isPlaying = false;
  }

  /** Playback stands still, though nobody asked for it. */
  onWaiting({ block, bufferedSec }: KernelEvents["waiting"]): void {
    const { context, data } = this;
    data.playPos = Math.round(1000 * context.currentTime);
    if (!this.isPlaying || !context.firstFrame.complete || !block) return;
    if (!this.isStalled) {
      data.blockCount++;
      if (bufferedSec > RENDER_STALL_SEC) data.renderBlockCount++;
      data.startSpan("buffer");
    }
    data.endSpan("actualPlay");
  }

  onSeeking(seek: KernelEvents["seeking"]): void {
    const { context, data } = this;
    const to = Math.round(1000 * context.currentTime);
    data.seekRecord.push({ from: data.playPos, to, time: Date.now() });
    if (data.seekRecord.length > MAX_SEEKS) data.seekRecord.shift();
    if (!context.stat.isLive && !seek?.internal) data.seekStartTime = performance.now();
  }

  onSeekWithLoad(): void {
    if (this.context.firstFrame.complete) this.isLoadingSeek = true;
  }

  onSeeked(): void {
    const { context, data } = this;
    context.fps.getFPS(context.videoPlaybackQuality);
    if (data.seekStartTime) {
      const duration = Math.round(performance.now() - data.seekStartTime);
      data.seekCnt++;
      data.seekDuration += duration;
      data.seekStartTime = 0;
      if (this.isLoadingSeek) {
        data.seekLoadCnt++;
        data.seekLoadDuration += duration;
      }
    }
    this.isLoadingSeek = false;
    const showsLate = UserAgentInfo.safari || UserAgentInfo.msie;
    if (showsLate && !this.isOurCore) this.markStage(FirstFrameStage.SEEKED);
  }

  onTimeupdate(): void {
    const { context, data } = this;
    const { stat, video } = context;
    const { currentTime, duration, loop, paused } = video;
    const wasAtEnd = duration > 0 && duration - data.playPos / 1000 < LOOP_SEC;
    const isLoop = loop && !stat.isLive && currentTime === 0 && Number.isFinite(duration);
    if (isLoop && wasAtEnd) data.playToEnd++;
    const position = Math.round(1000 * currentTime);
    const hasMoved = data.playPos !== position;
    if (UserAgentInfo.msie && !this.isOurCore && this.isStalled && hasMoved) this.onPlaying();
    data.playPos = position;
    if (UserAgentInfo.ios && this.isStalled && this.hasEnoughData && !paused) this.onPlaying();
  }

  onLoadedmetadata(): void {
    this.markStage(FirstFrameStage.LOADEDMETADATA);
    this.data.metadataTime ||= Date.now();
  }

  onLoadeddata(): void {
    this.markStage(FirstFrameStage.LOADEDDATA);
    this.data.endSpan("buffer");
  }

  onCanplay(): void {
    this.markStage(FirstFrameStage.CANPLAY);
    if (!UserAgentInfo.safari || this.isOurCore) this.data.endSpan("buffer");
  }

  onProgress(): void {
    if (UserAgentInfo.safari && !this.isOurCore && this.hasEnoughData) this.data.endSpan("buffer");
  }

  onEnded(): void {
    this.data.playToEnd++;
    this.endAllSpans();
  }

  onVisibilityChange(): void {
    this.data.visibilityChange++;
  }

  onEmptied(): void {
    this.data.emptiedCnt++;
  }

  onResize(): void {
    this.data.resizeCnt++;
  }

  onHeartbeat(): void {
    const { data } = this;
    const now = performance.now();
    const late = data.lastHeartbeatTime + EngineConstants.HEARTBEAT_TIMEOUT_MS;
    if (data.lastHeartbeatTime && now > late) data.heartbeatTimeout++;
    data.lastHeartbeatTime = now;
  }

  // Failures

  onError({ preventFollowUp, fatal, details, code, reason }: ErrorRecord): void {
    const { data } = this;
    if (preventFollowUp) return;
    if (!fatal) {
      if (details === ErrorDetails.DECODER_DEC_ERROR) data.wasmDecErr++;
      return;
    }
    data.errorCode = code;
    data.errorMessage = reason;
    this.endAllSpans();
  }

  onRetry(event: KernelEvents["retry"]): void {
    const { stat, firstFrame } = this.context;
    stat.retryInfo.append(event);
    firstFrame.onRetry();
    if (event.type === RetryType.BACKUP) this.data.useBackup = 1;
  }

  /** The first picture of a load is there, and timed. */
  protected abstract onFirstFrame(): void;

  private resetSession(): SessionStats {
    const { fps, videoPlaybackQuality } = this.context;
    this.isPlaying = false;
    this.isLoadingSeek = false;
    const patched = FetchLoader.isSupported() ? isPatchedFetch(globalThis.fetch) : "";
    const session = new SessionStats(this.creationTime, patched);
    this.logger.i(TAG, "reset", session.sessionId);
    fps.reset(videoPlaybackQuality);
    return session;
  }

  private markStage(stage: FirstFrameStage, at = 0): void {
    const { context, data, logger } = this;
    const { firstFrame, stat, video } = context;
    if (firstFrame.complete || !firstFrame.process(stage, at)) return;
    logger.i(TAG, "first frame");
    stat.firstFrameLoaded = true;
    data.firstScreenTotalDuration ||= Math.round(firstFrame.duration);
    data.firstScreenDetails ??= firstFrame.details;
    if (!data.playStartTime) data.clickToFirstFrame = 1;
    else data.clickToFirstFrame ||= Math.max(1, firstFrame.complete - data.playStartTime);
    this.onFirstFrame();
    if (!video.paused) this.startPlaySpans();
  }

  private get isOurCore(): boolean {
    return this.context.stat.coreType === CoreType.mse;
  }

  private get hasEnoughData(): boolean {
    return this.context.video.readyState === HAVE_ENOUGH_DATA;
  }

  private get isStalled(): boolean {
    return this.data.bufferingStartMS !== undefined;
  }

  private startPlaySpans(): void {
    this.data.playingStartTime ||= Date.now();
    this.data.startSpan("play");
    this.data.startSpan("actualPlay");
  }

  private endPlaySpans(): void {
    this.data.endSpan("play");
    this.data.endSpan("actualPlay");
  }

  private endAllSpans(): void {
    this.isPlaying = false;
    this.endPlaySpans();
    this.data.endSpan("pause");
    this.data.endSpan("buffer");
  }
}
