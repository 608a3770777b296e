import type { Logger } from "#logging";
import { AbstractDestroyable, KEvents } from "#player/base";
import type { KernelContext } from "../context/kernel-context.ts";
import type { Level } from "../source/level.ts";
import type { AbrAlgorithmType, AbrConfig } from "./abr-config.ts";
import { type AbrHistoryEntry, findAbrHistory, writeAbrHistory } from "./history.ts";

const TAG = "abr-algorithm";

/** What was received since the point before. Times are ms, unless an algorithm says otherwise. */
export interface KeyPointRecord {
  byteLength: number;
  spendTime: number;
  /** Replaces `spendTime`, unless it is 0. */
  duration?: number;
  /** Ahead of the playhead. */
  buffered: number;
}

/** What every choice of levels goes by. */
export type AbrContext = Pick<KernelContext, "evt" | "lctx" | "logger" | "playbackRate">;

/**
 * Chooses among the levels by what the network carries. All positions are those of the list of levels
 * that may be chosen automatically, which begins with the lowest bitrate.
 */
export abstract class AbrAlgorithm<
  Config extends AbrConfig = AbrConfig,
  Context extends AbrContext = AbrContext,
> extends AbstractDestroyable {
  protected readonly logger: Logger;
  protected levels: readonly Level[] = [];
  /** The level that is played, and the latest choice. */
  protected current = 0;
  protected next = 0;

  constructor(
    protected readonly context: Context,
    readonly type: AbrAlgorithmType,
    protected readonly config: Config,
    /** Whose measures serve for a start while there are none of its own. */
    private readonly alternates: AbrAlgorithmType[],
  ) {
    super();
    this.logger = context.logger;
  }

  abstract onKeyPoint(point: KeyPointRecord): void;

  get nextLevel(): number {
    return this.next;
  }

  onManifestUpdated(): void {
    this.logger.i(TAG, "manifest updated.");
    this.levels = [...this.context.lctx.abrLevels];
  }

  /** By what was measured lately, or else near the usual bitrate. */
  startingLevelIdx(): number {
    const { levels, config } = this;
    const usual = nearestLevel(levels, config.initBitrate);
    const entry = findAbrHistory([this.type, ...this.alternates]);
    if (!entry) {
      const safe = highestLevel(levels, ({ abrBitrate }) => abrBitrate <= config.blindBitrate);
      return Math.min(usual, safe);
    }
    this.logger.i(TAG, "histroy: ", entry);
    const known = this.levelFromHistory(entry);
    const usualRate = levels[usual]?.abrBitrate ?? 0;
    const knownRate = levels[known]?.abrBitrate ?? 0;
    const isTooHigh = config.startBitrateLimit && usualRate > 0 && usualRate < knownRate;
    return known < 0 || isTooHigh ? usual : known;
  }

  onLevelLoad(position: number): void {
    if (position >= 0 && position < this.levels.length) this.current = position;
  }

  /** -1 when the entry says nothing. */
  protected levelFromHistory({ speed, bitrate }: AbrHistoryEntry): number {
    if (speed > 0) return nearestLevel(this.levels, speed / this.config.speedPredictRatioOnStart);
    if (bitrate > 0) return highestLevel(this.levels, ({ abrBitrate }) => abrBitrate <= bitrate);
    return -1;
  }

  protected remember(index: number, bitrate: number, speed: number): void {
    writeAbrHistory(this.type, { index, bitrate, speed });
  }

  protected smooth(before: number, speed: number): number {
    const { smoothedSpeedRatio: weight } = this.config;
    return before > 0 ? speed * (1 - weight) + before * weight : speed;
  }

  /** `speed` in kbit/s. */
  protected tell(speed: number): void {
    const { evt, lctx } = this.context;
    const { abrBitrate: bitrate = 0 } = lctx.current ?? {};
    evt.emit(KEvents.ABR_INFO, { speed, time: Date.now(), bitrate, activated: lctx.abr });
  }
}

/** kbit/s, of bytes and ms. */
export function speedOf(byteLength: number, ms: number): number {
  return (byteLength / ms) * (8000 / 1024);
}

/** The level whose bitrate lies nearest to `target`, the lower one of two. */
export function nearestLevel(levels: readonly Level[], target: number): number {
  let nearest = 0;
  for (const [index, { abrBitrate }] of levels.entries())
    if (((levels[nearest]?.abrBitrate ?? 0) + abrBitrate) / 2 < target) nearest = index;
  return nearest;
}

/** The lowest one when none will do. */
export function highestLevel(levels: readonly Level[], fits: (level: Level) => boolean): number {
  return Math.max(0, levels.findLastIndex(fits));
}
