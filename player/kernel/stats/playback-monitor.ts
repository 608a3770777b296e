import { ErrorDetails, type ErrorRecord, hostOf, KEvents, LoadType, RetryType } from "#player/base";
import { probeWebGL } from "#player/decode";
import type { KernelEvents, Report } from "../bus/kernel-events.ts";
import type { MediaInfo } from "../bus/media-info.ts";
import { ReportTypes } from "../bus/report-types.ts";
import type { KernelContext } from "../context/kernel-context.ts";
import { kernelPackage } from "../context/kernel-package.ts";
import { isLiveFlv } from "../context/live-flv.ts";
import { MediaCapabilities } from "../source/capabilities.ts";
import { type AudienceStat, buildAudienceStat } from "./audience.ts";
import { BeaconSender, BeaconType } from "./beacon-sender.ts";
import { hintFields, networkFields, platformFields } from "./device-fields.ts";
import { buildHeartbeat } from "./heartbeat-report.ts";
import { sessionFields } from "./play-fields.ts";
import { bit, knownFields, type ReportRecord } from "./report-record.ts";
import { SessionRecorder } from "./session-recorder.ts";

const TAG = "monitor";

/** Makes the reports of what happens in a kernel. */
export class PlaybackMonitor extends SessionRecorder {
  /** On the page's clock. */
  readonly runningStartTime = performance.now();
  private readonly beacons: BeaconSender;

  constructor(context: KernelContext) {
    super(context);
    this.beacons = new BeaconSender(context, (beacon) =>
      this.report(ReportTypes.REALTIME_BEACON, beacon),
    );
  }

  getName(): string {
    return TAG;
  }

  get sid(): string {
    return this.data.sessionId;
  }

  get audienceStat(): AudienceStat {
    return buildAudienceStat(this.context, this.data, this);
  }

  get snapshot(): ReportRecord {
    const { loadRec, stat } = this.context;
    return {
      streams: loadRec.streams,
      live: stat.isLive,
      liveShift: stat.liveShiftActive,
      demuxer: stat.demuxerType,
      decSimd: stat.wasmSimd,
      decThreads: stat.wasmThreads,
      decoderType: stat.wasmDecoder,
      ...this.data,
    };
  }

  override destroy(): void {
    this.logger.i(TAG, "destroy");
    this.beacons.sendLast();
    super.destroy();
  }

  // Beacons go out every ten seconds of playback, and when something changes

  override onLoad(load: KernelEvents["load"]): void {
    super.onLoad(load);
    if (load.type === LoadType.normal) this.beacons.begin(this.data);
  }

  override onPlay(): void {
    super.onPlay();
    this.beacons.start();
  }

  onLevelSwitching({ smooth }: KernelEvents["levelSwitching"]): void {
    if (!smooth) this.beacons.sendAndRestart(BeaconType.LEVEL_SWITCH);
  }

  override onSeekWithLoad(): void {
    super.onSeekWithLoad();
    if (this.context.firstFrame.complete) this.beacons.sendAndRestart(BeaconType.SEEK);
  }

  override onStopLoad(): void {
    this.beacons.sendLast();
    super.onStopLoad();
  }

  override onEnded(): void {
    super.onEnded();
    this.beacons.sendLast();
  }

  override onError(error: ErrorRecord): void {
    super.onError(error);
    const { preventFollowUp, fatal, code, reason } = error;
    if (preventFollowUp || !fatal) return;
    this.logger.i(TAG, "error", code, reason);
    this.beacons.builder?.setError(code, reason);
  }

  override onRetry(event: KernelEvents["retry"]): void {
    const { beacons } = this;
    const { builder } = beacons;
    super.onRetry(event);
    builder?.retryInfo.append(event);
    if (event.type !== RetryType.BACKUP) return;
    builder?.setError(event.code ?? 0, event.message);
    beacons.send(BeaconType.BACKUP);
    builder?.setError(0, "");
  }

  protected override onFirstFrame(): void {
    const { firstScreenTotalDuration, firstScreenDetails, clickToFirstFrame } = this.data;
    this.beacons.builder?.setFirstScreenDuration(
      firstScreenTotalDuration,
      firstScreenDetails ?? {},
      clickToFirstFrame,
    );
  }

  // Everything else is told when it happens

  override onHeartbeat(): void {
    const { context, data, logger } = this;
    super.onHeartbeat();
    const rates = context.fps.getFPS(context.videoPlaybackQuality);
    const heartbeat = buildHeartbeat(context, data, rates);
    logger.i(TAG, "heartbeat", heartbeat);
    this.report(ReportTypes.HEARTBEAT, heartbeat);
  }

  override onDownload(report: KernelEvents["download"]): void {
    const { context, data } = this;
    super.onDownload(report);
    const value = {
      use_backup: data.useBackup,
      first_screen: bit(data.firstScreenTotalDuration),
      ...sessionFields(context, data),
      ...platformFields(),
      ...hintFields(),
      ...networkFields(),
      ...report,
    };
    const send = () => this.report(ReportTypes.DOWNLOAD, value);
    // The error that follows reaches the caller first.
    if (report.error_code === ErrorDetails.LIVE_DISCONNECTED_ERROR) context.timer.nextTick(send);
    else send();
  }

  override onMetadata(metadata: KernelEvents["metadata"]): void {
    super.onMetadata(metadata);
    this.logger.i(TAG, "metadata", metadata);
    this.report(ReportTypes.METADATA, metadata);
  }

  override onMediaInfo(info: MediaInfo): void {
    const { context } = this;
    const { config, lctx, liveTime, loadRec, stat, video } = context;
    const { streamHost = hostOf(lctx.currentUrl) } = info;
    super.onMediaInfo(info);
    const known: MediaInfo & ReportRecord = {
      ...info,
      box: stat.box,
      tagName: video.tagName,
      ...knownFields({ srcMeta: stat.srcMeta, currentLevelMeta: lctx.current?.meta }),
      ...knownFields({ isLive: stat.isLive, gpu: probeWebGL().renderer }),
      liveShiftEnabled: context.isLiveShift,
      liveShiftType: stat.liveShiftType,
      packName: kernelPackage.packName,
      sid: this.sid,
      hardwareAccelerated: MediaCapabilities.isSupportHW,
      coreType: stat.coreType,
      abrActivated: lctx.abr,
      abrEnabled: config.adaptive,
      ...(streamHost && { streamHost }),
      ...(stat.isVeskSlice && { isVeskSlice: true }),
    };
    loadRec.onMediaInfo(known);
    if (config.ntp && isLiveFlv(stat)) liveTime.ntpSync(stat.preferNativeLoader);
    this.beacons.hasNewMedia = true;
    this.logger.i(TAG, "mediainfo", known);
    const value: MediaInfo = JSON.parse(JSON.stringify(known));
    this.emit(KEvents.REPORT, { type: ReportTypes.MEDIA_INFO, value });
  }

  override onKeyFrame(frame: KernelEvents["keyFrame"]): void {
    super.onKeyFrame(frame);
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

  private report(type: Exclude<Report["type"], "mediaInfo">, value: unknown): void {
    this.emit(KEvents.REPORT, { type, value });
  }
}
