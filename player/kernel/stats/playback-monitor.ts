import type { Logger } from "#logging";
import {
  CoreType,
  EngineConstants,
  ErrorDetails,
  type ErrorRecord,
  KEvents,
  LoadType,
  MediaBox,
  RetryType,
  TrackType,
  UserAgentInfo,
} from "#player/base";
import { probeWebGL } from "#player/decode";
import { type BusHandlers, EventBusConsumer } from "../bus/consumer-manager.ts";
import type { KernelEvents, Report } from "../bus/kernel-events.ts";
import type { MediaInfo } from "../bus/media-info.ts";
import { ReportTypes } from "../bus/report-types.ts";
import type { KernelContext } from "../context/kernel-context.ts";
import { kernelPackage } from "../context/kernel-package.ts";
import { FetchLoader } from "../net/fetch-loader.ts";
import { isPatchedFetch } from "../net/native-fetch.ts";
import { MediaCapabilities } from "../source/capabilities.ts";
import { isPageHidden } from "../time/page-hidden.ts";
import { buildAudienceStat } from "./audience.ts";
import { BeaconSender, BeaconType } from "./beacon-sender.ts";
import { hintFields, networkFields, platformFields } from "./device-fields.ts";
import { FirstFrameStage } from "./first-frame.ts";
import { buildHeartbeat } from "./heartbeat-report.ts";
import { hostOf, sessionFields } from "./play-fields.ts";
import { bit, knownFields, type ReportRecord } from "./report-record.ts";
import { SessionStats } from "./session-stats.ts";

const TAG = "monitor";

const MAX_SEEKS = 50;
/** With more buffered than this, in seconds, a stall is not the network's fault. */
const RENDER_STALL_SEC = 0.6;
/** A loop begins anew within the last second. */
const LOOP_SEC = 1;
const HAVE_ENOUGH_DATA = 4;

/** Sees everything that happens in a kernel, and makes the reports of it. */
export class PlaybackMonitor extends EventBusConsumer implements BusHandlers {
  /** On the page's clock. */
  readonly runningStartTime = performance.now();
  data: SessionStats;
  private readonly logger: Logger;
  private readonly creationTime = Date.now();
  private readonly listening = new AbortController();
  private readonly beacons: BeaconSender;
  private isPlaying = false;
  private isLoadingSeek = false;
  /** The page was, when the session began. */
  wasHidden = false;

  constructor(private readonly context: KernelContext) {
    super();
    this.logger = context.logger;
    this.data = this.resetSession();
    this.beacons = new BeaconSender(context, (beacon) =>
      this.report(ReportTypes.REALTIME_BEACON, beacon),
    );
    for (const event of ["online", "offline"])
      globalThis.addEventListener?.(event, () => this.data.onLineChange++, {
        signal: this.listening.signal,
      });
  }

  getName(): string {
    return TAG;
  }

  get sid(): string {
    return this.data.sessionId;
  }

  get audienceStat(): ReportRecord {
    return buildAudienceStat(this.context, this.data, this);
  }

  get snapshot(): ReportRecord {
    const { loadRec, stat } = this.context;
    return {
      ...{ streams: loadRec.streams, live: stat.isLive, liveShift: stat.liveShiftActive },
      ...{ demuxer: stat.demuxerType, decSimd: stat.wasmSimd, decThreads: stat.wasmThreads },
      ...{ decoderType: stat.wasmDecoder, ...this.data },
    };
  }

  /** The bitrate in kbit/s that the machine plays smoothly. */
  mediaCapabilities(bitrate: number): void {
    this.data.smoothBitrate = bitrate;
  }

  onRefresh(): void {
    this.data.refreshCnt++;
  }

  override destroy(): void {
    this.logger.i(TAG, "destroy");
    this.beacons.sendLast();
    this.listening.abort();
    super.destroy();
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
      this.beacons.begin(data);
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
    this.beacons.sendLast();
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

  onDownload(report: KernelEvents["download"]): void {
    const { context, data } = this;
    if (report.error_code && !context.firstFrame.complete) context.firstFrame.onDownloadError();
    data.download++;
    const value = {
      ...{ use_backup: data.useBackup, first_screen: bit(data.firstScreenTotalDuration) },
      ...sessionFields(context, data),
      ...{ ...platformFields(), ...hintFields(), ...networkFields(), ...report },
    };
    const send = () => this.report(ReportTypes.DOWNLOAD, value);
    // The error that follows reaches the caller first.
    if (report.error_code === ErrorDetails.LIVE_DISCONNECTED_ERROR) context.timer.nextTick(send);
    else send();
  }

  onManifestParsed(manifest: KernelEvents["manifestParsed"]): void {
    this.logger.i(TAG, "on manifest:", manifest);
    this.data.startBitrate ||= this.context.lctx.current?.bitrate ?? 0;
    this.markStage(FirstFrameStage.MANIFEST);
  }

  onLevelUpdated(): void {
    this.markStage(FirstFrameStage.LEVEL);
  }

  onLevelSwitching({ smooth }: KernelEvents["levelSwitching"]): void {
    if (smooth) return;
    this.beacons.sendAndRestart(BeaconType.LEVEL_SWITCH);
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
    this.logger.i(TAG, "metadata", metadata);
    this.report(ReportTypes.METADATA, metadata);
  }

  onMediaInfo(info: MediaInfo): void {
    const { context, data } = this;
    const { config, lctx, liveTime, loadRec, stat, video } = context;
    const { videoCodec, audioCodec, streamHost = hostOf(lctx.currentUrl) } = info;
    data.codecs = [videoCodec, audioCodec].filter(Boolean).join(",");
    data.startCodec ??= data.codecs;
    const known: MediaInfo & ReportRecord = {
      ...info,
      ...{ box: stat.box, tagName: video.tagName },
      ...knownFields({ srcMeta: stat.srcMeta, currentLevelMeta: lctx.current?.meta }),
      ...knownFields({ isLive: stat.isLive, gpu: probeWebGL().renderer }),
      ...{ liveShiftEnabled: context.isLiveShift, liveShiftType: stat.liveShiftType },
      ...{ packName: kernelPackage.packName, sid: this.sid },
      hardwareAccelerated: MediaCapabilities.isSupportHW,
      ...{ coreType: stat.coreType, abrActivated: lctx.abr, abrEnabled: config.adaptive },
      ...(streamHost && { streamHost }),
      ...(stat.isVeskSlice && { isVeskSlice: true }),
    };
    loadRec.onMediaInfo(known);
    if (config.ntp && stat.isLive !== false && stat.box === MediaBox.flv)
      liveTime.ntpSync(stat.preferNativeLoader);
    this.beacons.hasNewMedia = true;
    this.logger.i(TAG, "mediainfo", known);
    const value: MediaInfo = JSON.parse(JSON.stringify(known));
    this.emit(KEvents.REPORT, { type: ReportTypes.MEDIA_INFO, value });
  }

  onKeyFrame(frame: KernelEvents["keyFrame"]): void {
    const { currentLoad } = this.context.loadRec;
    if (currentLoad) currentLoad.keyFrame++;
    this.data.keyFrame++;
    if (frame) this.report(ReportTypes.KEY_FRAME, frame);
  }

  onPrivNal(unit: KernelEvents["privNal"]): void {
    this.context.liveTime.onPrivNal(unit);
    this.report(ReportTypes.PRIV_NAL, unit);
  }

  onSei(message: KernelEvents["sei"]): void {
    this.report(ReportTypes.SEI, message);
  }

  onAacPriv(message: KernelEvents["aacPriv"]): void {
    this.report(ReportTypes.AAC_PRIV, message);
  }

  onDiscontinuity(payload: unknown): void {
    this.report(ReportTypes.DISCONTINUITY, payload);
  }

  onAbrInfo(info: KernelEvents["abrInfo"]): void {
    this.report(ReportTypes.ABR_INFO, info);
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
    this.beacons.start();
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
    if (!this.context.firstFrame.complete) return;
    this.beacons.sendAndRestart(BeaconType.SEEK);
    this.isLoadingSeek = true;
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
    this.beacons.sendLast();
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
    const { context, data } = this;
    const rates = context.fps.getFPS(context.videoPlaybackQuality);
    const now = performance.now();
    const late = data.lastHeartbeatTime + EngineConstants.HEARTBEAT_TIMEOUT_MS;
    if (data.lastHeartbeatTime && now > late) data.heartbeatTimeout++;
    data.lastHeartbeatTime = now;
    const heartbeat = buildHeartbeat(context, data, rates);
    this.logger.i(TAG, "heartbeat", heartbeat);
    this.report(ReportTypes.HEARTBEAT, heartbeat);
  }

  // Failures

  onError({ preventFollowUp, fatal, details, code, reason }: ErrorRecord): void {
    const { data } = this;
    if (preventFollowUp) return;
    if (!fatal) {
      if (details === ErrorDetails.DECODER_DEC_ERROR) data.wasmDecErr++;
      return;
    }
    this.logger.i(TAG, "error", code, reason);
    data.errorCode = code;
    data.errorMessage = reason;
    this.beacons.builder?.setError(code, reason);
    this.endAllSpans();
  }

  onRetry(event: KernelEvents["retry"]): void {
    const { context, data } = this;
    const { builder } = this.beacons;
    context.stat.retryInfo.append(event);
    builder?.retryInfo.append(event);
    context.firstFrame.onRetry();
    if (event.type !== RetryType.BACKUP) return;
    data.useBackup = 1;
    builder?.setError(event.code ?? 0, event.message);
    this.beacons.send(BeaconType.BACKUP);
    builder?.setError(0, "");
  }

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
    const { firstScreenTotalDuration, firstScreenDetails, clickToFirstFrame } = data;
    this.beacons.builder?.setFirstScreenDuration(
      firstScreenTotalDuration,
      firstScreenDetails,
      clickToFirstFrame,
    );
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

  private report(type: Exclude<Report["type"], "mediaInfo">, value: unknown): void {
    this.emit(KEvents.REPORT, { type, value });
  }
}
