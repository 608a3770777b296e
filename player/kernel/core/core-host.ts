import {
  CoreType,
  createErrorRecord,
  ErrorDetails,
  ErrorTypes,
  KEvents,
  LoadType,
  MediaBox,
} from "#player/base";
import type { KernelContext } from "../context/kernel-context.ts";
import { FallbackType } from "../fallback/fallback-type.ts";
import { createFallback } from "../fallback/rules.ts";
import { SwapToMse, SwapToNative } from "../fallback/swap-core.ts";
import { askToPlay } from "./ask-to-play.ts";
import { keepPlaybackRate, keepPosition } from "./keep-playback.ts";
import type { KernelBase } from "./kernel-base.ts";
import { MseKernel } from "./mse/mse-kernel.ts";
import { NativeKernel } from "./native-kernel.ts";
import { RtcKernel } from "./rtc/rtc-kernel.ts";

const TAG = "kernel";

/** What can play a source, by the kind of core that it needs. */
const cores: { [Type in CoreType]?: new (context: KernelContext) => KernelBase } = {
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

  /** Makes the core for the source, which may end in an error. */
  choose(): void {
    const { context } = this;
    const { box, native } = context.stat;
    const Core = cores[this.wanted];
    if (!Core) {
      const reason = `init core error. ${box} native: ${native} unsupported.`;
      context.evt.emit(
        KEvents.ERROR,
        createErrorRecord(ErrorTypes.OTHER_ERROR, ErrorDetails.UNSUPPORTED, reason),
      );
      return;
    }
    this.core = new Core(context);
    context.stat.coreType = this.core.type;
    context.logger.i(TAG, "init av core. type: ", this.core.type);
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

  private get wanted(): CoreType {
    const { native, box } = this.context.stat;
    if (native) return CoreType.native;
    return box === MediaBox.webrtc ? CoreType.rtc : CoreType.mse;
  }

  private start(type: LoadType): void {
    const { context } = this;
    context.error = undefined;
    if (!this.core) this.choose();
    const { core } = this;
    if (!core) return;
    if (!context.fallback.hasFallback(FallbackType.SWAP_CORE)) this.registerSwap(core.type);
    context.stat.coreType = core.type;
    core.load(type);
  }

  /** Elements and buffers stand in for each other; nothing does for WebRTC. */
  private registerSwap(type: CoreType): void {
    const other = type === CoreType.mse ? CoreType.native : CoreType.mse;
    if (type === CoreType.rtc || !cores[other]) return;
    const { context } = this;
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
