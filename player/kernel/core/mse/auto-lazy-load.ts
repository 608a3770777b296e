import { EngineConstants } from "#player/base";
import { aheadLimitsFor } from "../../context/ahead-limits.ts";
import type { KernelContext } from "../../context/kernel-context.ts";
import { isLiveFlv } from "../../context/live-flv.ts";
import { PlaylistLevel } from "../../source/level.ts";

/** What the highest rate of a medium is taken for when only its average is known. */
const PEAK_RATIO = 1.5;
/** Up to this limit the speed of the network decides what is remuxed as a whole. */
const SHORT_RECOVER_SEC = 16.001;

type LoadContext = Pick<
  KernelContext,
  "bufferedSec" | "lctx" | "loadRec" | "logger" | "mse" | "playbackRate" | "stat" | "streamingMux"
>;

/**
 * Downloads as far ahead as the source buffers hold, and says whether answers are remuxed while they
 * arrive or as a whole.
 */
export class AutoLazyLoad {
  /** Of the download to the media; 0 while unknown. */
  private speedRatio = 0;

  constructor(private readonly context: LoadContext) {
    const { lazyLoadAuto, lazyLoadMaxDuration, lazyLoadRecoverDuration } = context.stat;
    const limits = { lazyLoadAuto, lazyLoadMaxDuration, lazyLoadRecoverDuration };
    context.logger.i("auto-lazyload", limits);
  }

  /** More bytes have come. */
  update(): void {
    const { stat, loadRec, playbackRate, lctx } = this.context;
    if (stat.isLive || !stat.lazyLoadAuto || !lctx.current) return;
    const mediaRate = this.peakRate;
    if (!mediaRate) return;
    const speed = (8 * loadRec.smoothedDownloadSpeed) / 1000;
    this.speedRatio = speed / mediaRate / Math.max(1, playbackRate);
    const { max, recover } = aheadLimitsFor(mediaRate);
    stat.lazyLoadMaxDuration = max;
    stat.lazyLoadRecoverDuration = recover;
    this.checkStreamingMux();
  }

  /** With little buffered, media must go on at once; with much, whole pieces cost less work. */
  checkStreamingMux(): void {
    const { context } = this;
    if (isLiveFlv(context.stat)) {
      context.streamingMux = true;
      return;
    }
    const queued = context.bufferedSec + (context.mse?.getBufferQueueSec() ?? 0);
    const threshold = this.streamingMuxThreshold;
    if (threshold > 0) {
      context.streamingMux = queued < threshold;
      return;
    }
    const unit = this.unitSec;
    const needed = this.speedRatio > 0 ? (unit / this.speedRatio) * 2 : unit / 2;
    context.streamingMux = !(unit > 0 && needed < queued);
  }

  /** Buffered seconds below which answers are remuxed while they arrive; 0 when speed decides. */
  get streamingMuxThreshold(): number {
    const { stat } = this.context;
    const { lazyLoadMaxDuration: max, lazyLoadRecoverDuration: recover } = stat;
    return isLiveFlv(stat) || recover <= SHORT_RECOVER_SEC ? 0 : recover + (max - recover) / 2;
  }

  /** kbit/s; 0 while unknown. */
  private get peakRate(): number {
    const { audioDataRate = 0, videoDataRate = 0 } = this.context.loadRec.currentLoad ?? {};
    return this.statedPeakRate || PEAK_RATIO * (audioDataRate + videoDataRate);
  }

  /** kbit/s, by what the source says of the level; 0 when it says nothing. */
  private get statedPeakRate(): number {
    const { maxBitrate = 0, bitrate = 0 } = this.context.lctx.current ?? {};
    return maxBitrate || PEAK_RATIO * bitrate;
  }

  /** Seconds of media in one request. */
  private get unitSec(): number {
    const { current } = this.context.lctx;
    if (current instanceof PlaylistLevel)
      return current.targetduration || current.averagetargetduration || 0;
    const rate = this.statedPeakRate;
    return rate > 0 ? (8 * EngineConstants.RANGE_SIZE_DEFAULT) / 1000 / rate : 0;
  }
}
