import type { KernelContext } from "../context/kernel-context.ts";
import { type DownloadReport, DownloadStatus } from "../net/download-report.ts";
import type { AbrConfig } from "./abr-config.ts";
import type { Arrival } from "./arrival.ts";
import { MultipartAbr } from "./multipart-abr.ts";

/** Without wishes of the caller, playlists start lower than their speed would allow. */
const usualConfig: Partial<AbrConfig> = { speedPredictRatioOnStart: 6 };
/**
 * Where nothing is known of the network, the first fragment is one that comes quickly over any, unless
 * the caller names a bitrate to start with.
 */
const BLIND_BITRATE = 500;

/** Tells the choice of levels what happens to a playlist, and playlists what was chosen. */
export class MultipartAbrController {
  private algorithm: MultipartAbr | undefined;
  private start = 0;
  private current = 0;
  /** Where the last fragment that was downloaded ends, in media ms. */
  private loadedUntil = 0;

  constructor(private readonly context: KernelContext) {}

  /** Answers the index of the level to start with. */
  init(): number {
    const { config, lctx } = this.context;
    const wishes = config.adaptiveConfig?.multipart ?? usualConfig;
    const isStartNamed = wishes.initBitrate !== undefined;
    this.algorithm = new MultipartAbr(
      this.context,
      isStartNamed ? wishes : { blindBitrate: BLIND_BITRATE, ...wishes },
    );
    this.algorithm.onManifestUpdated();
    this.start = lctx.abrIndexToOrign(this.algorithm.startingLevelIdx());
    return this.start;
  }

  get startingLevelIdx(): number {
    return this.start;
  }

  onAbrLevelsUpdated(): void {
    this.algorithm?.onManifestUpdated();
  }

  onDownload(report: DownloadReport): void {
    const { isAbrAvailableDuringPlaying, currentTime } = this.context;
    const { slice_play_start_time: start, slice_play_duration: length } = report;
    const isFresh = report.download_status === DownloadStatus.SUCCESS && !report.cache;
    if (!isAbrAvailableDuringPlaying || !isFresh) return;
    if (start === undefined || length === undefined) return;
    this.loadedUntil = start + length;
    this.algorithm?.onKeyPoint({
      buffered: this.loadedUntil - 1000 * currentTime,
      duration: report.duration ?? 0,
      spendTime: report.download_spend_time,
      byteLength: report.download_size,
    });
  }

  /** The index of a lower level, when the fragment would arrive too late. */
  levelInTime(arrival: Arrival): number | undefined {
    const { lctx, isAbrAvailableDuringPlaying, bufferedSec, video } = this.context;
    const isWatched = !video.paused || video.readyState < video.HAVE_CURRENT_DATA;
    if (!lctx.abr || !isAbrAvailableDuringPlaying || !isWatched) return undefined;
    const position = this.algorithm?.levelInTime(arrival, bufferedSec);
    return position === undefined ? undefined : lctx.abrIndexToOrign(position);
  }

  onNewSource(): void {
    const { lctx } = this.context;
    if (!this.algorithm) return;
    if (lctx.current) this.current = lctx.currentIdx;
    this.algorithm.onLevelLoad(lctx.orignIndexToAbr(lctx.currentIdx));
  }

  onSeek(isInBuffer: boolean): void {
    const { isAbrAvailableDuringPlaying, currentTime } = this.context;
    const buffered = this.loadedUntil - 1000 * currentTime;
    if (isAbrAvailableDuringPlaying) this.algorithm?.onSeek({ isInBuffer, buffered });
  }

  /** The index of the level for the next fragment. */
  nextBitrateIndex(): number {
    const { lctx } = this.context;
    if (!lctx.abr || !this.algorithm) return this.current;
    const next = lctx.abrIndexToOrign(this.algorithm.nextLevel);
    return lctx.levels[next] ? next : this.current;
  }

  /** Spelled as its callers have it. */
  destory(): void {
    this.algorithm?.destroy();
    this.algorithm = undefined;
  }
}
