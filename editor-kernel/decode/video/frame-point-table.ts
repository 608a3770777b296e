import type { TimeRangeModel } from "#draft";
import { modelDefaults } from "../../draft/constants.ts";
import { logger } from "../../util/log.ts";
import { isNumberEqual } from "../../util/numbers.ts";
import { EPSILON } from "../../vocabulary/tolerances.ts";

const TAG = "[ContinuousTimePointAssetIdTable]";

/** The id of the gap before the first clip of a group. */
export const NO_ASSET = String(modelDefaults.ASSET_INVALID_ID);

interface FramePointEntry {
  /** Frame point where the entry ends. It begins where the one before it ends, the first at 0. */
  playOutPoint: number;
  assetId: string;
}

interface SourceRange {
  startTime: number;
  endTime: number;
}

/**
 * Which clip of a gapless group is seen at a frame point (seconds × frame rate), and which part of
 * the source.
 */
export class ContinuousTimePointAssetIdTableImpl {
  private readonly entries: FramePointEntry[];
  private readonly clipRanges = new Map<string, SourceRange>();
  private sourceDuration: number | undefined;

  constructor(
    private readonly frameRate: number,
    entries: FramePointEntry[],
  ) {
    this.entries = entries
      .map((entry) => ({ ...entry }))
      .sort((a, b) => a.playOutPoint - b.playOutPoint);
  }

  setAssetClipRange(assetId: string, { startTime = 0, endTime = 0 }: TimeRangeModel): void {
    this.clipRanges.set(assetId, { startTime, endTime });
  }

  /** No source time beyond these seconds is given from now on. */
  setFirstAssetDuration(seconds: number): void {
    this.sourceDuration = seconds;
  }

  getFirstAssetId(framePoint: number): string {
    return this.entryAt(framePoint)?.assetId ?? NO_ASSET;
  }

  /** Source seconds. */
  getFirstAssetTime(framePoint: number): number {
    const entry = this.entryAt(framePoint);
    const range = entry && this.clipRanges.get(entry.assetId);
    if (!range) {
      logger.e(TAG, `getFirstAssetTime timePoint: ${framePoint} not found`);
      return 0;
    }
    const played = (framePoint - entry.inPoint) / this.frameRate;
    const time = range.startTime + played * this.getFirstAssetSpeed(framePoint);
    return Math.min(time, this.sourceDuration ?? time);
  }

  /** Source seconds per timeline second. */
  getFirstAssetSpeed(framePoint: number): number {
    const entry = this.entryAt(framePoint);
    const range = entry && this.clipRanges.get(entry.assetId);
    if (!range) {
      logger.e(TAG, `getFirstAssetSpeed timePoint: ${framePoint} not found`);
      return 1;
    }
    if (range.endTime < EPSILON) return 1;
    const source = range.endTime - range.startTime;
    const played = entry.playOutPoint - entry.inPoint;
    if (source < EPSILON || played < EPSILON) {
      const facts = `clipDuration: ${source} playPoint: ${played}`;
      logger.e(TAG, `getFirstAssetSpeed invalid ${facts}`);
      return 1;
    }
    return source / (played / this.frameRate);
  }

  getInPoint(): number {
    const first = this.entries[0];
    if (!first) logger.w(TAG, "getInPoint empty playPointAssetIdTable");
    return first?.assetId === NO_ASSET ? first.playOutPoint : 0;
  }

  getOutPoint(): number {
    const last = this.entries.at(-1);
    if (!last) logger.w(TAG, "getOutPoint empty playPointAssetIdTable");
    return last?.playOutPoint ?? 0;
  }

  /** The end belongs to the last clip. */
  covers(framePoint: number): boolean {
    return this.getInPoint() <= framePoint && framePoint <= this.getOutPoint();
  }

  /** Source seconds per timeline second over the whole group. */
  get averageSpeed(): number {
    let source = 0;
    let played = 0;
    for (const [index, { assetId, playOutPoint }] of this.entries.entries()) {
      const range = this.clipRanges.get(assetId);
      if (assetId === NO_ASSET || !range || range.endTime <= EPSILON) continue;
      source += range.endTime - range.startTime;
      played += playOutPoint - this.inPointOf(index);
    }
    if (source < EPSILON || played < EPSILON) return 1;
    return source / (played / this.frameRate);
  }

  /** The entry that covers a frame point. The end of the last one still belongs to it. */
  private entryAt(framePoint: number): (FramePointEntry & { inPoint: number }) | undefined {
    const last = this.entries.length - 1;
    let index = this.entries.findIndex(({ playOutPoint }) => playOutPoint > framePoint);
    if (index < 0 && isNumberEqual(framePoint, this.getOutPoint())) index = last;
    const entry = this.entries[index];
    return entry && { ...entry, inPoint: this.inPointOf(index) };
  }

  private inPointOf(index: number): number {
    return this.entries[index - 1]?.playOutPoint ?? 0;
  }
}
