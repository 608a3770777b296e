import { CoreType, type ErrorRecord, KEvents } from "#player/base";
import type { KernelContext } from "../context/kernel-context.ts";
import { type BusHandlers, EventBusConsumer } from "./consumer-manager.ts";
import type { KernelEvents, LevelSwitchData } from "./kernel-events.ts";
import type { PublicEmitter } from "./public-events.ts";

const TAG = "exposed-event";

/** Decides what the caller of a kernel gets to hear. */
export class ExposedEventConsumer extends EventBusConsumer implements BusHandlers {
  constructor(
    private readonly context: Pick<KernelContext, "logger" | "stat" | "currentTime">,
    private readonly callers: PublicEmitter,
  ) {
    super();
  }

  getName(): string {
    return TAG;
  }

  onReport(report: KernelEvents["report"]): void {
    this.callers.emit(KEvents.REPORT, report);
  }

  onError(error: ErrorRecord): void {
    if (error.fatal && !error.preventFollowUp)
      this.callers.emit(KEvents.ERROR, this.withFirstCause(error));
  }

  onManifestParsed(manifest: KernelEvents["manifestParsed"]): void {
    if (!manifest.preventFollowUp) this.callers.emit(KEvents.MANIFEST_PARSED, manifest);
  }

  onLevelSwitching(data: LevelSwitchData): void {
    this.context.logger.i(TAG, "level switching. ", data);
    this.callers.emit(KEvents.LEVEL_SWITCHING, data);
  }

  onLevelSwitched(data: LevelSwitchData): void {
    this.context.logger.i(TAG, "level switched. ", data);
    this.callers.emit(KEvents.LEVEL_SWITCHED, data);
  }

  onLevelSwitchFailed(data: KernelEvents["levelSwitchFailed"]): void {
    this.context.logger.i(TAG, "level switch failed. reason: ", data.reason);
    this.callers.emit(KEvents.LEVEL_SWITCH_FAILED, data);
  }

  onLevelSwitchPlaying(data: LevelSwitchData): void {
    this.context.logger.i(TAG, "level switch playing. ", data);
    this.callers.emit(KEvents.LEVEL_SWITCH_PLAYING, data);
  }

  onLevelUpdated(info: KernelEvents["levelUpdated"]): void {
    this.callers.emit(KEvents.LEVEL_UPDATED, info);
  }

  onAudioTrackSwitching(data: LevelSwitchData): void {
    this.callers.emit(KEvents.AUDIO_TRACK_SWITCHING, data);
  }

  onAudioTrackSwitched(data: LevelSwitchData): void {
    this.callers.emit(KEvents.AUDIO_TRACK_SWITCHED, data);
  }

  onAudioTrackUpdated(info: KernelEvents["audioTrackUpdated"]): void {
    this.callers.emit(KEvents.AUDIO_TRACK_UPDATED, info);
  }

  onAudioTrackSwitchFailed(): void {
    this.callers.emit(KEvents.AUDIO_TRACK_SWITCH_FAILED, undefined);
  }

  onSubtitleTrackSwitched(data: KernelEvents["subtitleTrackSwitched"]): void {
    this.callers.emit(KEvents.SUBTITLE_TRACK_SWITCHED, data);
  }

  onLoadEnd({ preventFollowUp }: KernelEvents["loadEnd"]): void {
    if (!preventFollowUp) this.callers.emit(KEvents.LOAD_END, undefined);
  }

  onVideoRendererChange(change: KernelEvents["videoRendererChange"]): void {
    this.callers.emit(KEvents.VIDEO_RENDERER_CHANGE, change);
  }

  onH265Detected(detected: KernelEvents["h265Detected"]): void {
    this.callers.emit(KEvents.H265_DETECTED, detected);
  }

  onScreenshot(result: KernelEvents["screenshot"]): void {
    if (result.pts === -1) result.pts = this.context.currentTime * 1000;
    this.callers.emit(KEvents.SCREENSHOT, result);
  }

  onAbLoopEnded(): void {
    this.callers.emit(KEvents.AB_LOOP_ENDED, undefined);
  }

  /** The element often can't play what our own buffers have failed at: that failure is the news. */
  private withFirstCause(error: ErrorRecord): ErrorRecord {
    const { stat, logger } = this.context;
    const first = stat.coreType === CoreType.native ? stat.retryInfo.getLastMseError() : undefined;
    if (!first) return { ...error };
    logger.i(TAG, "replace error info by mse error.");
    const { type, details, reason, code, url, statusCode } = first;
    return {
      ...error,
      type,
      details,
      reason,
      code,
      ...(url !== undefined && { url }),
      ...(statusCode !== undefined && { statusCode }),
    };
  }
}
