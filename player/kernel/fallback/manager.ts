import {
  AbstractDestroyable,
  buildErrorCode,
  CoreType,
  type Destroyable,
  type ErrorRecord,
  KEvents,
} from "#player/base";
import { askToPlay } from "../context/ask-to-play.ts";
import type { KernelContext } from "../context/kernel-context.ts";
import type { FallbackRegistry, FallbackRule } from "./fallback-registry.ts";
import { FallbackType } from "./fallback-type.ts";

const TAG = "fallback";

/** In which order the rules are tried. */
type FallbackPolicy = readonly FallbackType[];

/** By the core that plays when the first error comes. */
const policies: { [Core in CoreType]?: FallbackPolicy } = {
  [CoreType.mse]: [
    FallbackType.RELOAD_WASM,
    FallbackType.FLV_LIVE_RELOAD,
    FallbackType.USE_BACKUP_MULTIPART,
    FallbackType.USE_BACKUP,
    FallbackType.NO_WORKER,
    FallbackType.DROP_V_FRAME,
    FallbackType.NALU_START_CODE,
    FallbackType.SWAP_REMUX_TYPE,
    FallbackType.SWAP_AUDIO_CODECSTR,
    FallbackType.SWAP_264,
    FallbackType.NEXT_DESC,
    FallbackType.SWAP_WASM_DECODER,
    FallbackType.SWAP_CORE,
  ],
  [CoreType.native]: [
    FallbackType.USE_BACKUP,
    FallbackType.SWAP_264,
    FallbackType.NEXT_DESC,
    FallbackType.SWAP_CORE,
    FallbackType.RELOAD_WASM,
    FallbackType.FLV_LIVE_RELOAD,
    FallbackType.USE_BACKUP_MULTIPART,
    FallbackType.NO_WORKER,
    FallbackType.SWAP_REMUX_TYPE,
    FallbackType.SWAP_AUDIO_CODECSTR,
    FallbackType.SWAP_WASM_DECODER,
  ],
};

/** After these the addresses are worth another try. */
const newPipelines: FallbackType[] = [FallbackType.SWAP_CORE, FallbackType.NO_WORKER];
const addressRules: FallbackType[] = [
  FallbackType.USE_BACKUP,
  FallbackType.USE_BACKUP_MULTIPART,
  FallbackType.FLV_LIVE_RELOAD,
];

/**
 * Hears of every error first, and tries to get over it: at most one rule acts on each. The caller
 * learns of an error only when none does.
 */
export class FallbackManager extends AbstractDestroyable implements FallbackRegistry {
  private readonly rules = new Map<FallbackType, FallbackRule>();
  private policy: FallbackPolicy | undefined;

  constructor(private readonly context: KernelContext) {
    super();
    const { evt } = context;
    this.owned.push(
      evt.as("recovery").on(KEvents.ERROR, (error) => this.onError(error)),
      // What is stopped doesn't start again by itself.
      evt.on(KEvents.STOP_LOAD, () => this.stop()),
    );
  }

  register(kind: FallbackType, rule: FallbackRule): Destroyable {
    this.context.logger.i(TAG, "register", kind);
    if (this.rules.has(kind)) this.unregisterAndDestroy(kind);
    this.rules.set(kind, rule);
    return {
      destroy: () => {
        if (this.rules.get(kind) === rule) this.unregisterAndDestroy(kind);
      },
    };
  }

  unregisterAndDestroy(kind: FallbackType): this {
    const rule = this.rules.get(kind);
    if (rule) {
      this.rules.delete(kind);
      rule.destroy();
      this.context.logger.i(TAG, "unregisterAndDestroy", kind);
    }
    return this;
  }

  hasFallback(kind: FallbackType): boolean {
    return this.rules.has(kind);
  }

  isAvailable(kind: FallbackType): boolean {
    return this.rules.get(kind)?.getAvailable() === true;
  }

  reset(): void {
    this.context.logger.i(TAG, "reset");
    for (const [kind, rule] of this.rules) {
      // Its owner may keep it for the next source, which has its own tries.
      rule.reset();
      this.unregisterAndDestroy(kind);
    }
    this.policy = undefined;
  }

  stop(): void {
    for (const rule of this.rules.values()) rule.stop();
  }

  override destroy(): void {
    this.reset();
    super.destroy();
  }

  private onError(error: ErrorRecord): void {
    const { logger, stat } = this.context;
    logger.i(TAG, "on error", error, [...this.rules.keys()]);
    if (!this.policy) {
      logger.i(TAG, "generate fallback policy.");
      this.policy = policies[stat.coreType] ?? [];
    }
    if (!error.fatal) return;
    logger.i(TAG, "error. type: ", error.type, " details: ", error.details, error.reason);
    if (!this.policy.some((kind) => this.tryRule(kind, error)))
      logger.i(TAG, "no fallback matched. reason: ", error.reason);
  }

  /** Answers whether the rule has acted. */
  private tryRule(kind: FallbackType, error: ErrorRecord): boolean {
    const { evt, logger, stat, video } = this.context;
    const rule = this.rules.get(kind);
    if (!rule?.getAvailable()) return false;
    // A reload pauses the element at its start, and may change the core.
    const core = stat.coreType;
    const pos = Math.floor(video.currentTime);
    const isPlaying = !video.paused;
    const event = rule.run(error);
    if (!event) return false;
    logger.i(TAG, "fallback run. type: ", kind, error.reason);
    error.preventFollowUp = true;
    const code = buildErrorCode(error.details, error.reason, error.statusCode);
    evt.emit(KEvents.RETRY, { ...event, code, errorData: { ...error }, core, pos });
    if (isPlaying) askToPlay(video, logger, TAG, "retry, call play() fail.");
    if (newPipelines.includes(kind))
      for (const address of addressRules) this.rules.get(address)?.reset();
    return true;
  }
}
