import type { DecodeProject } from "#editor-kernel/contract";
import { mayTakeElement } from "../../media/element-limit.ts";
import type { MediaCache } from "../../media/media-cache.ts";
import { logger } from "../../util/log.ts";
import { isTimeRangeOverlap } from "../../util/ranges.ts";
import { EPSILON } from "../../vocabulary/tolerances.ts";
import { type AssetItem, collectAssets, groupAdjacent } from "./asset-collection.ts";
import type { DecodeAssetHandler, DecodeProjectState } from "./asset-handler.ts";
import type { CancellationToken } from "./cancellation.ts";
import type { DecodedImageUnit, TargetOutputFormat } from "./decoded-image.ts";
import { ContinuousTimePointAssetIdTableImpl, NO_ASSET } from "./frame-point-table.ts";
import { gatherImages } from "./gather-images.ts";
import { DecodeImageAssetHandler } from "./image-handler.ts";
import type { ProjectModelStateImpl } from "./project-model-state.ts";
import { DecodeVideoAssetHandler } from "./video-handler.ts";

const TAG = "[DecodeProjectController]";

/** Films start so long before they are seen: they need that long to get going. */
const START_SECONDS = 0.06;

/** Shows the clips of one decode project: that of the draft, or that of one of its templates. */
export class DecodeProjectController {
  private readonly state: DecodeProjectState;
  /** In the order in which they begin. */
  private handlers: DecodeAssetHandler[] = [];
  private lastTime = 0;
  private isPlaying = false;

  constructor(
    private readonly pool: MediaCache,
    private readonly model: ProjectModelStateImpl,
    outputFormat: TargetOutputFormat,
    private readonly warmupSeconds: number,
    private readonly templateKey?: string,
  ) {
    this.state = { frameRate: 1, outputFormat };
  }

  /**
   * Clips that stay where they were go on with their element. The others' elements wait in the pool
   * for whichever clip needs them next, so that edits reload nothing.
   */
  loadDecodeProject(project: DecodeProject): void {
    const { frameRate } = project;
    this.state.frameRate = frameRate;
    const left = new Set(this.handlers.filter(({ isHolding }) => isHolding));
    const handlers: DecodeAssetHandler[] = [];
    for (const [path, source] of collectAssets(project, this.model, this.templateKey)) {
      const Handler = source.isStaticImage ? DecodeImageAssetHandler : DecodeVideoAssetHandler;
      for (const group of groupAdjacent(source.assetItems)) {
        const table = tableOf(group, frameRate);
        // What was taken for a film may turn out to be a still picture.
        const fits = (old: DecodeAssetHandler) =>
          old instanceof Handler && old.assetPath === path && old.goesOnWith(table, this.lastTime);
        const handler = [...left].find(fits) ?? new Handler(this.state, this.pool, path);
        left.delete(handler);
        handler.setAssetIdTable(table);
        handlers.push(handler);
      }
    }
    for (const handler of left) handler.discardCache();
    this.handlers = handlers.sort((a, b) => a.playInPoint - b.playInPoint);
  }

  /** Everything that is seen at a time. */
  async fetchDecodedImageUnits(
    time: number,
    token: CancellationToken,
  ): Promise<DecodedImageUnit[]> {
    const fetches = this.handlers
      .filter((handler) => handler.shouldDecode(time) && !handler.hasFatalError)
      .map(async (handler) => [await handler.fetchDecodedImage(time, token)]);
    const images = await gatherImages(fetches);
    this.lastTime = time;
    return images.map((image) => ({
      ...image,
      onMainTrack: this.model.isTemplateBackgroundVideo(image.referenceId, this.templateKey),
    }));
  }

  /** Elements that aren't needed there are given back first: they may serve what is. */
  seekTo(time: number): void {
    const goesOn = this.isPlaying || time === this.lastTime;
    for (const handler of this.handlers) {
      const isComing = goesOn && handler.startsWithin(time, this.warmupSeconds);
      if (!handler.shouldDecode(time) && !isComing) handler.discardCache();
    }
    for (const handler of this.handlers) {
      if (handler.shouldDecode(time)) handler.seekTo(time);
    }
    this.lastTime = time;
  }

  playStart(time: number): void {
    this.isPlaying = true;
    this.playContinuousTick(time);
  }

  /** Puts the films that are seen soon into place. */
  warmUp(time: number): void {
    for (const handler of this.handlers) {
      const isComing = handler.startsWithin(time, this.warmupSeconds);
      if (isComing && !handler.isHolding && this.mayLoad(handler, time)) handler.warmupCache();
    }
  }

  playContinuousTick(time: number): void {
    for (const handler of this.handlers) {
      if (handler.shouldDiscardCache(time)) handler.discardCache();
    }
    for (const handler of this.handlers) {
      if (handler.shouldDecode(time) || handler.startsWithin(time, START_SECONDS))
        handler.playContinuousTick(time);
      else if (handler.isPlaying) handler.playStop();
    }
    this.warmUp(time);
    this.lastTime = time;
  }

  /** Stops playing, and gives back the elements of everything that isn't near. */
  playStop(): void {
    this.isPlaying = false;
    const { frameRate } = this.state;
    const near = {
      startTime: Math.max(0, (this.lastTime - this.warmupSeconds) * frameRate),
      endTime: (this.lastTime + this.warmupSeconds) * frameRate,
    };
    for (const handler of this.handlers) {
      if (handler.isPlaying) handler.playStop();
      const range = { startTime: handler.playInPoint, endTime: handler.playOutPoint };
      if (isTimeRangeOverlap(range, near)) continue;
      logger.i(TAG, `discard ${handler.assetPath}`);
      handler.discardCache();
    }
  }

  private mayLoad(handler: DecodeAssetHandler, time: number): boolean {
    const isWaiting = (other: DecodeAssetHandler) =>
      other.isHolding && other.startsWithin(time, this.warmupSeconds);
    const waiting = this.handlers.filter(isWaiting).length;
    const isReading = this.handlers.some((other) => other.isReading);
    return mayTakeElement(waiting, isReading, handler.playInPoint / this.state.frameRate - time);
  }

  destroy(): void {
    for (const handler of this.handlers) handler.discardCache();
    this.handlers = [];
  }
}

function tableOf(group: AssetItem[], frameRate: number): ContinuousTimePointAssetIdTableImpl {
  const inPoint = group[0]?.inPoint ?? 0;
  const gap = inPoint > EPSILON ? [{ playOutPoint: inPoint, assetId: NO_ASSET }] : [];
  const entries = group.map(({ outPoint, assetId }) => ({ playOutPoint: outPoint, assetId }));
  const table = new ContinuousTimePointAssetIdTableImpl(frameRate, [...gap, ...entries]);
  for (const { assetId, clipRange } of group)
    if (clipRange) table.setAssetClipRange(assetId, clipRange);
  return table;
}
