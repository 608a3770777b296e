import { AbstractDestroyable, CoreType, MediaBox } from "#player/base";
import type { KernelContext } from "../context/kernel-context.ts";
import type { DownloadReport } from "../net/download-report.ts";
import { buildFlvLiveUrl } from "../net/flv-live-url.ts";
import type { AbrAlgorithm } from "./abr-algorithm.ts";
import { FlvLiveAbr } from "./flv-live-abr.ts";
import { NativeStartupAbr } from "./native-startup-abr.ts";
import { VodMseAbr } from "./vod-mse-abr.ts";

/** The stream goes on with another level. */
export interface SwitchOrder {
  url: string;
  level: number;
  auto: boolean;
  prevLevel: number;
}

/** Chooses the level of sources that come as one stream, or that the element plays by itself. */
export class SingleAbr extends AbstractDestroyable {
  private algorithm: AbrAlgorithm | undefined;
  private level = 0;
  /** Wanted by the caller, for the next key frame. */
  private wanted: number | undefined;
  /** Since the last key frame, or since the level began. */
  private received = 0;
  private since = performance.now();
  private keyframeCount = 0;

  constructor(private readonly context: KernelContext) {
    super();
    const { lctx, logger, stat } = context;
    lctx.abr = context.isAbrAvailable;
    logger.i("single-abr", "constructor", stat.box, stat.coreType, lctx.abr);
  }

  /** Answers the index of the level to start with. */
  init(): number {
    const { lctx } = this.context;
    // Each source brings its own levels.
    lctx.abr &&= this.context.isAbrAvailable;
    this.algorithm?.destroy();
    this.algorithm = this.createAlgorithm();
    this.algorithm.onManifestUpdated();
    this.restart();
    if (lctx.levels.length > 0)
      this.level = lctx.abr
        ? lctx.abrIndexToOrign(this.algorithm.startingLevelIdx())
        : lctx.default;
    return this.level;
  }

  get currentLevel(): number {
    return this.level;
  }

  /** -1 for automatic choice, here and below. */
  set currentLevel(index: number) {
    const level = this.takeWish(index);
    if (level === undefined) return;
    this.context.lctx.currentIdx = level;
    this.level = level;
  }

  get nextLevel(): number {
    return this.wanted ?? this.level;
  }

  set nextLevel(index: number) {
    const level = this.takeWish(index);
    if (level === undefined) return;
    this.context.lctx.nextIdx = level;
    this.wanted = level;
  }

  /** The stream itself keeps its level until the next key frame. */
  onAbrLevelsUpdated(): void {
    this.algorithm?.onManifestUpdated();
  }

  onLoaderChunk(byteLength: number): void {
    this.received += byteLength;
  }

  onDownload(report: DownloadReport): void {
    const { download_spend_time, download_size: byteLength, cache } = report;
    if (cache) return;
    const isLive = this.algorithm instanceof FlvLiveAbr;
    const spendTime = isLive ? download_spend_time / 1000 : download_spend_time;
    this.algorithm?.onKeyPoint({ spendTime, byteLength, buffered: this.context.bufferedSec });
  }

  onLevelLoad(index: number): void {
    const { lctx } = this.context;
    if (!lctx.levels[index]) return;
    this.restart();
    this.level = index;
    this.algorithm?.onLevelLoad(lctx.orignIndexToAbr(index));
  }

  /** Answers where the stream is to go on, if not as before. */
  onKeyFrame(timestamp: number): SwitchOrder | undefined {
    const { algorithm, context, wanted } = this;
    const { lctx, video, bufferedSec: buffered } = context;
    const spendTime = (performance.now() - this.since) / 1000;
    algorithm?.onKeyPoint({ buffered, byteLength: this.received, spendTime });
    const count = this.keyframeCount + 1;
    this.restart();
    this.keyframeCount = count;
    const mayChange = (lctx.abr || wanted !== undefined) && count > 1 && video.buffered.length > 0;
    if (!mayChange || !algorithm) return undefined;
    this.wanted = undefined;
    const level = wanted ?? lctx.abrIndexToOrign(algorithm.nextLevel);
    if (level === this.level) return undefined;
    const { currentIdx: prevLevel } = lctx;
    const url = this.getRequestUrl(level, timestamp);
    return { url, level, auto: wanted === undefined, prevLevel };
  }

  /** The address of a level, for live FLV from a time stamp in ms on; empty without such a level. */
  getRequestUrl(index: number, startMs: number): string {
    const { config, lctx, stat } = this.context;
    const { currentUrl = "" } = lctx.levels[index] ?? {};
    if (!currentUrl || stat.box !== MediaBox.flv) return currentUrl;
    return buildFlvLiveUrl(
      currentUrl,
      startMs || config.defaultSpts,
      config.videoEnabled === false,
    );
  }

  override destroy(): void {
    this.algorithm?.destroy();
    super.destroy();
  }

  private createAlgorithm(): AbrAlgorithm {
    const { context } = this;
    const { config, stat } = context;
    const { liveFlv, vodMse, native } = config.adaptiveConfig ?? {};
    const { preferNativeLoader } = stat;
    if (stat.box !== MediaBox.mp4)
      return new FlvLiveAbr(context, { preferNativeLoader, ...liveFlv });
    return stat.coreType === CoreType.native
      ? new NativeStartupAbr(context, { ...native })
      : new VodMseAbr(context, { ...vodMse });
  }

  private restart(): void {
    this.received = 0;
    this.since = performance.now();
    this.keyframeCount = 0;
  }

  /** Who chooses from now on; answers the level when it is the caller. */
  private takeWish(index: number): number | undefined {
    const { context } = this;
    const { lctx } = context;
    this.wanted = undefined;
    if (index === -1) lctx.abr = context.isAbrAvailable;
    if (index < 0) return undefined;
    lctx.abr = false;
    return Math.min(index, lctx.levels.length - 1);
  }
}
