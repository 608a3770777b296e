import { CoreType, LoadType, MediaBox } from "#player/base";
import { askToPlay } from "./context/ask-to-play.ts";
import type { KernelContext } from "./context/kernel-context.ts";
import { keepPlaybackRate, keepPosition } from "./core/keep-playback.ts";
import type { KernelBase } from "./core/kernel-base.ts";
import { MseKernel } from "./core/mse/mse-kernel.ts";
import { NativeKernel } from "./core/native-kernel.ts";
import { RtcKernel } from "./core/rtc/rtc-kernel.ts";
import { FallbackType } from "./fallback/fallback-type.ts";
import { createFallback } from "./fallback/rules.ts";
import { SwapToMse, SwapToNative } from "./fallback/swap-core.ts";

const TAG = "kernel";

const cores = {
  [CoreType.native]: NativeKernel,
  [CoreType.mse]: MseKernel,
  [CoreType.rtc]: RtcKernel,
};

/** Rules that change the core. */
const ownRules = [FallbackType.NEXT_DESC, FallbackType.SWAP_264, FallbackType.SWAP_CORE];

/** Gives each source the core that plays it, and another one when that fails. */
export class CoreHost {
  core: KernelBase | undefined;

  constructor(private readonly context: KernelContext) {}

  /** Makes the core that the source needs. */
  choose(): KernelBase {
    const { context } = this;
    const core = new cores[this.wanted](context);
    this.core = core;
    context.stat.coreType = core.type;
    context.logger.i(TAG, "init av core. type: ", core.type);
    return core;
  }

  /** Starts the source that the context holds. With `isNew` the core before may not fit it. */
  load(isNew: boolean): void {
    const { context } = this;
    if (isNew && this.core && this.core.type !== this.wanted) this.drop();
    for (const kind of [FallbackType.NEXT_DESC, FallbackType.SWAP_264] as const)
      context.fallback.register(
        kind,
        createFallback(kind, context).setRetryFunc(() => this.swap()),
      );
    this.start(LoadType.normal);
  }

  drop(): void {
    this.core?.destroy();
    this.core = undefined;
  }

  destroy(): void {
    for (const kind of ownRules) this.context.fallback.unregisterAndDestroy(kind);
    this.drop();
  }

  private get wanted(): keyof typeof cores {
    const { native, box } = this.context.stat;
    if (native) return CoreType.native;
    return box === MediaBox.webrtc ? CoreType.rtc : CoreType.mse;
  }

  private start(type: LoadType): void {
    const { context } = this;
    context.error = undefined;
    const core = this.core ?? this.choose();
    if (!context.fallback.hasFallback(FallbackType.SWAP_CORE)) this.registerSwap(core.type);
    context.stat.coreType = core.type;
    core.load(type);
  }

  /** Elements and buffers stand in for each other; nothing does for WebRTC. */
  private registerSwap(type: CoreType): void {
    if (type === CoreType.rtc) return;
    const { context } = this;
    const other = type === CoreType.mse ? CoreType.native : CoreType.mse;
    const rule = type === CoreType.mse ? new SwapToNative(context) : new SwapToMse(context);
    rule.setRetryFunc(() => this.swap(other));
    context.fallback.register(FallbackType.SWAP_CORE, rule);
  }

  /** Plays on where it is, with another core or another description of the source. */
  private swap(type?: CoreType): void {
    const { context } = this;
    const { stat, video, live, logger } = context;
    const isPlaying = this.core?.isPlaying;
    if (!live) keepPosition(context);
    keepPlaybackRate(context, () => {
      this.drop();
      if (type !== undefined) stat.native = type !== CoreType.mse;
      stat.demuxerType = undefined;
      this.start(LoadType.retry);
    });
    if (isPlaying) askToPlay(video, logger, TAG, "recover, call play() fail.");
  }
}
