import {
  CoreType,
  Decoder,
  ErrorDetails,
  type ErrorRecord,
  ErrorTypes,
  failureMessage,
  KEvents,
  LoadType,
  RetryType,
  raiseError,
} from "#player/base";
import type { KernelContext } from "../../context/kernel-context.ts";
import { KernelBase } from "../kernel-base.ts";
import { WaitState } from "../wait-state.ts";
import { RtcConnection, type RtcTimeouts } from "./rtc-connection.ts";
import type { RtcStats } from "./rtc-stats.ts";

const TAG = "kernel-rtc";

/** Plays a live stream that comes over a peer connection, and connects again when it breaks. */
export class RtcKernel extends KernelBase {
  readonly type = CoreType.rtc;
  private readonly timeouts: RtcTimeouts;
  /** ms without data after which a connection is given up. */
  private readonly dataTimeout: number;
  private readonly maxRetry: number;
  private readonly retryDelay: number;
  private connection: RtcConnection | undefined;
  private stream: MediaStream | undefined;
  private retryCount = 0;
  /** From the loss of a connection until another one stands. */
  private isRetrying = false;
  private retryTimeout: number | undefined;
  private noDataTimeout: number | undefined;

  constructor(context: KernelContext) {
    super(context);
    const { config } = context;
    this.timeouts = {
      signalling: config.sdpConnectionTimeout || 10_000,
      signallingRetryDelay: config.retryDelay || 1000,
      connection: config.peerConnectionTimeout || 100_000,
    };
    this.dataTimeout = config.transmissionTimeout || 10_000;
    this.maxRetry = config.peerConnectionMaxRetry || 5;
    this.retryDelay = config.peerConnectionRetryDelay || 3000;
  }

  load(type: LoadType = LoadType.normal): void {
    this.logger.i(TAG, "load");
    this.start(type);
  }

  refresh(): void {
    this.start(LoadType.retry);
  }

  /** A live stream doesn't go on where it was paused. */
  override resume(): void {
    if (this.video.paused) this.refresh();
  }

  stopLoad(): void {
    this.emit(KEvents.STOP_LOAD, undefined);
    this.disconnect();
    this.stopHeartbeat();
  }

  liveEnd(): void {}

  onAbrLevelsUpdated(): void {}

  override internalSeek(): void {}

  override destroy(): void {
    super.destroy();
    this.disconnect();
    this.stream = undefined;
    this.video.srcObject = null;
  }

  private start(type: LoadType): void {
    this.startLoading(type);
    this.disconnect();
    this.retryCount = 0;
    this.isRetrying = false;
    this.waitState = WaitState.LOADING;
    this.emit(KEvents.LOAD, { type });
    this.emit(KEvents.NEW_SOURCE, { sync: 0 });
    this.connect((error) => this.retryLater(error.reason));
  }

  /** Drops the connection with all that is planned for it. */
  private disconnect(): void {
    const { timer } = this.context;
    this.connection?.destroy();
    this.connection = undefined;
    timer.removeTimeout(this.retryTimeout);
    timer.removeTimeout(this.noDataTimeout);
    this.noDataTimeout = undefined;
  }

  private connect(onFailure: (error: ErrorRecord) => void): void {
    const { context, logger } = this;
    this.connection?.destroy();
    const connection = new RtcConnection(context, context.lctx.currentUrl, this.timeouts, {
      onStream: (stream) => this.onStream(stream),
      onAnswer: () => this.emit(KEvents.LEVEL_UPDATED, undefined),
      onError: (error) => this.emit(KEvents.ERROR, error),
      onLost: (reason) => {
        if (!this.isRetrying) this.retryLater(reason);
      },
    });
    this.connection = connection;
    connection.connect().then(
      () => {
        this.retryCount = 0;
        this.isRetrying = false;
        // What went wrong before is over, and playback counts again.
        context.error = undefined;
        // Without media the element never begins to play, which only the statistics show.
        this.startHeartbeat();
      },
      (error: ErrorRecord) => {
        logger.i(TAG, "connection failed", error);
        // A listener may have given it up when it heard of the failure.
        if (this.connection === connection) onFailure(error);
      },
    );
  }

  private retryLater(reason: string): void {
    this.isRetrying = true;
    this.disconnect();
    this.retryTimeout = this.context.timer.addTimeout(() => this.retry(reason), this.retryDelay);
  }

  private retry(reason: string): void {
    const { context, logger } = this;
    const count = ++this.retryCount;
    logger.i(TAG, "retry", count, reason, context.lctx.currentUrl);
    const message = `reason: ${reason}. retry: ${count}`;
    const { WEBRTC_FAILED_ERROR: code } = ErrorDetails;
    this.emit(KEvents.RETRY, { type: RetryType.RTC, message, code });
    this.connect((error) => {
      if (count < this.maxRetry) this.retryLater(reason);
      else this.emit(KEvents.ERROR, { ...error, fatal: true });
    });
  }

  private onStream(stream: MediaStream): void {
    const { video } = this;
    if (stream === this.stream) return;
    const isPlaying = !video.paused;
    this.stream = stream;
    video.srcObject = stream;
    // Another stream pauses the element.
    if (isPlaying) this.askToPlay("play of a new stream fail.");
    this.mediaInfo = { videoDecoder: Decoder.buildin };
    for (const track of stream.getTracks()) {
      const { width, height, frameRate: fps } = track.getSettings();
      const known = Object.entries({ width, height, fps }).filter(([, value]) => value);
      Object.assign(this.mediaInfo, Object.fromEntries(known));
    }
  }

  /** Nothing when there is no connection any more. */
  private async readStats(): Promise<RtcStats | undefined> {
    const { connection } = this;
    try {
      const stats = await connection?.readStats();
      return this.connection === connection ? stats : undefined;
    } catch (failure) {
      this.logger.w(TAG, "no statistics", failureMessage(failure));
      return undefined;
    }
  }

  protected override async onHeartbeat(): Promise<void> {
    const stats = await this.readStats();
    if (!stats) return;
    this.watchData(stats.speed);
    this.context.loadRec.setRTCStats(stats);
    super.onHeartbeat();
  }

  /** A connection may stand and bring nothing. */
  private watchData(speed: number): void {
    const { context, dataTimeout } = this;
    if (speed > 0) {
      context.timer.removeTimeout(this.noDataTimeout);
      this.noDataTimeout = undefined;
    } else if (this.noDataTimeout === undefined && this.connection?.isConnected) {
      this.noDataTimeout = context.timer.addTimeout(() => {
        this.noDataTimeout = undefined;
        const reason = `transmission timeout ${dataTimeout}`;
        const { WEBRTC_TRANSMISSION_DATA_NULL: details } = ErrorDetails;
        const where = { fatal: false, url: context.lctx.currentUrl };
        raiseError(this, ErrorTypes.NETWORK_ERROR, details, reason, where);
        this.retryLater(reason);
      }, dataTimeout);
    }
  }

  protected override onLoadedMetadata(): void {
    super.onLoadedMetadata();
    this.readStats().then((stats) => {
      if (!stats || !this.mediaInfo) return;
      const { width, height, audioCodec, videoCodec, audioSampleRate } = stats;
      Object.assign(this.mediaInfo, {
        width,
        height,
        audioCodec,
        videoCodec,
        audioSampleRate,
        channel: stats.audioChannelCount,
        streamHost: stats.rtcRemoteAddress,
        hasVideo: videoCodec !== "",
        hasAudio: audioCodec !== "",
      });
      this.emit(KEvents.MEDIA_INFO, this.mediaInfo);
    });
  }

  protected override onCanPlay(): void {
    this.waitState = WaitState.NONE;
    super.onCanPlay();
  }
}
