import {
  CodecType,
  CoreType,
  Decoder,
  ErrorDetails,
  type ErrorRecord,
  ErrorTypes,
  MediaBox,
  RetryType,
  TrackType,
  UserAgentInfo,
} from "#player/base";
import type { KernelContext } from "../context/kernel-context.ts";
import type { RetryEvent } from "../context/retry-record.ts";
import { MediaCapabilities } from "../source/capabilities.ts";
import { trackOfError } from "./error-track.ts";
import { Fallback } from "./fallback.ts";
import { FallbackType } from "./fallback-type.ts";

/** Rules that change something about the load and start it again. */
interface RuleDefinition {
  tag: string;
  type: RetryType;
  /**
   * Changes what may have caused the error, and says what it did; nothing when the error is not one
   * for this rule.
   */
  prepare(error: ErrorRecord, context: KernelContext): string | undefined;
  /** After the reload has started. */
  finish?(context: KernelContext): void;
  isDesktopOnly?: true;
  /** It changes something else each time, until there is nothing left. */
  isRepeatable?: true;
}

export type SimpleFallbackType = keyof typeof definitions;

/** The element can't decode what it was given. */
const decodeErrors: ErrorDetails[] = [ErrorDetails.VIDEO_ERROR, ErrorDetails.VIDEO_ERROR_3];
/** It doesn't take the codec at all, or shows no picture. */
const codecErrors: ErrorDetails[] = [
  ...decodeErrors,
  ErrorDetails.VIDEO_ERROR_4,
  ErrorDetails.VIDEO_NO_SIZE,
];

export function isMediaNetworkError({ type, details }: ErrorRecord): boolean {
  return type === ErrorTypes.NETWORK_ERROR && details !== ErrorDetails.DEC_LIB_LOAD_ERROR;
}

/** Seconds. Chromium names the picture that it can't decode, which is well ahead of the playhead. */
function timeOfPicture(reason: string): number | undefined {
  const [, microseconds] = /timestamp=(\d+)/.exec(reason) ?? [];
  return microseconds === undefined ? undefined : Number(microseconds) / 1e6;
}

const definitions = {
  [FallbackType.RELOAD_WASM]: {
    tag: "fallback-reload-wasm",
    type: RetryType.FALLBACK,
    isDesktopOnly: true,
    prepare({ details }, { stat }) {
      const isFresh = stat.wasmLibHitCache === "none" && !stat.wasmThreadsEnabled;
      if (details !== ErrorDetails.DECODER_INIT_ERROR || isFresh) return undefined;
      stat.wasmThreadsEnabled = false;
      return "wasm lib init error. reload wasm.";
    },
  },
  [FallbackType.USE_BACKUP_MULTIPART]: {
    tag: "fallback-multipart",
    type: RetryType.BACKUP,
    prepare(error, { stat }) {
      const isOurs = stat.multipart && stat.coreType === CoreType.mse && isMediaNetworkError(error);
      return isOurs ? "error. multipart use backup url." : undefined;
    },
  },
  [FallbackType.USE_BACKUP]: {
    tag: "fallback-backup",
    type: RetryType.BACKUP,
    isRepeatable: true,
    prepare(error, { stat, lctx }) {
      const isOurs =
        stat.coreType === CoreType.native ||
        (stat.coreType === CoreType.mse && !stat.multipart && isMediaNetworkError(error));
      const level = lctx.current;
      if (!isOurs || !level || level.urlId >= level.url.length - 1) return undefined;
      level.leaveAddress(error.statusCode, stat.knownHosts);
      return "trans error. use backup url.";
    },
  },
  [FallbackType.NO_WORKER]: {
    tag: "fallback-no-worker",
    type: RetryType.FALLBACK,
    prepare({ details }, { stat, logger }) {
      if (details !== ErrorDetails.REMUX_WORKER_ERROR || !stat.webWorker) return undefined;
      logger.i("fallback-no-worker", "remux worker error. close worker and retry.");
      stat.webWorker = false;
      return "remux worker error. close worker";
    },
  },
  [FallbackType.DROP_V_FRAME]: {
    tag: "fallback-drop-v-frame",
    type: RetryType.FALLBACK,
    isRepeatable: true,
    prepare({ details, reason }, { stat, lctx, streamTime, currentTime }) {
      const isPicture =
        trackOfError(reason) === TrackType.VIDEO && stat.decoder === Decoder.buildin;
      if (details !== ErrorDetails.VIDEO_ERROR_3 || !isPicture) return undefined;
      const dropped = lctx.current?.dropVideo;
      // Every browser decodes H.264. Of another codec the decoder may be at fault, not the picture.
      if (!dropped || (dropped.length > 0 && stat.codecType !== CodecType.h264)) return undefined;
      const time = timeOfPicture(reason) ?? currentTime;
      // A decoder with many threads may tell only when it is in the next group already.
      const keyframePTS = [0, -1]
        .map((step) => streamTime.getKeyFrameTime(time, step)?.originPTS)
        .find((pts) => dropped.every((entry) => entry.keyframePTS !== pts));
      if (keyframePTS === undefined) return undefined;
      dropped.push({ keyframePTS });
      return `video error: ${details}. drop the frames after ${keyframePTS}.`;
    },
  },
  [FallbackType.NALU_START_CODE]: {
    tag: "fallback-detect-nalu-startcode",
    type: RetryType.FALLBACK,
    prepare({ details }, { stat, config }) {
      const isOn = stat.detectNaluStartCode || config.detectNaluStartCode === false;
      if (stat.box !== MediaBox.flv || isOn || details !== ErrorDetails.SOURCEBUFFER_ERROR)
        return undefined;
      stat.detectNaluStartCode = true;
      return `mse error: ${details}. enable nalu startcode.`;
    },
  },
  [FallbackType.SWAP_REMUX_TYPE]: {
    tag: "fallback-swap-remux",
    type: RetryType.FALLBACK,
    prepare({ details, reason }, context) {
      const { stat } = context;
      const isAudio = trackOfError(reason) === TrackType.AUDIO;
      if (isAudio || stat.recoverSwapRemux || !decodeErrors.includes(details)) return undefined;
      stat.recoverSwapRemux = true;
      if (stat.box === MediaBox.flv && stat.isLive) stat.gopRemux = true;
      else context.streamingMuxEnabled = false;
      return `video error: ${details}. change remux type.`;
    },
  },
  [FallbackType.SWAP_AUDIO_CODECSTR]: {
    tag: "fallback-swap-audio-codec-str",
    type: RetryType.FALLBACK,
    prepare({ details, reason }, { stat }) {
      const isVideo = trackOfError(reason) === TrackType.VIDEO;
      if (isVideo || !stat.audioCodec || !decodeErrors.includes(details)) return undefined;
      // With or without the upper half of the sound's spectrum.
      stat.audioCodec = stat.audioCodec.includes("mp4a.40.5") ? "mp4a.40.2" : "mp4a.40.5";
      stat.recoverSwapRemux = true;
      return `video error: ${details}. change audio codec: ${stat.audioCodec}.`;
    },
  },
  [FallbackType.SWAP_264]: {
    tag: "fallback-swap-to-264",
    type: RetryType.FALLBACK,
    prepare({ type, details }, context) {
      const { stat, video } = context;
      if (type !== ErrorTypes.MEDIA_ERROR || !codecErrors.includes(details)) return undefined;
      if (!context.canCodecFallback || !(video instanceof HTMLVideoElement)) return undefined;
      const { videoWidth } = video;
      const hasNoPicture = stat.coreType === CoreType.native && videoWidth === 0;
      if (stat.coreType !== CoreType.mse && !hasNoPicture) return undefined;
      context.reProcessSrc(CodecType.h264, stat.native);
      return `metadata video size: ${videoWidth}. fallback 264`;
    },
    finish({ hevcTest, logger }) {
      if (MediaCapabilities.playHEVCTest) return;
      logger.i("fallback-swap-to-264", "play hevc test start");
      hevcTest.start();
    },
  },
  [FallbackType.NEXT_DESC]: {
    tag: "fallback-next-desc",
    type: RetryType.FALLBACK,
    prepare(_error, context) {
      const { coreType } = context.stat;
      const isOurs = coreType === CoreType.mse || coreType === CoreType.native;
      return isOurs && context.nextMediaDesc() ? "use next media description." : undefined;
    },
  },
  [FallbackType.SWAP_WASM_DECODER]: {
    tag: "fallback-wasm-decoder",
    type: RetryType.FALLBACK,
    isDesktopOnly: true,
    prepare({ details }, context) {
      const { stat, config, lctx } = context;
      const isHevcHere = stat.codecType === CodecType.hevc && stat.decoder === Decoder.buildin;
      const isClaimed = MediaCapabilities.TYPE_SUPPORTED.hevc === true;
      if (!codecErrors.includes(details) || !isHevcHere || !isClaimed) return undefined;
      if (!config.wasmDecoderEnabled) return undefined;
      for (const level of lctx.levels) level.dropVideo = [];
      context.resetStreamingEnabled();
      stat.hevcFallbackWasm = true;
      const decoder = MediaCapabilities.isSupportHW ? "hardware" : "software";
      return `buildin ${decoder} hevc dec error. video error: ${details}. use wasm decoder.`;
    },
  },
} satisfies { [Kind in FallbackType]?: RuleDefinition };

class SimpleFallback extends Fallback {
  private readonly definition: RuleDefinition;

  constructor(
    private readonly kind: SimpleFallbackType,
    context: KernelContext,
  ) {
    super(context, definitions[kind].tag);
    this.definition = definitions[kind];
  }

  override getAvailable(): boolean {
    return super.getAvailable() && !(this.definition.isDesktopOnly && UserAgentInfo.mobile);
  }

  run(error: ErrorRecord): RetryEvent | undefined {
    const { kind, context, definition } = this;
    const message = definition.prepare(error, context);
    if (message === undefined) return undefined;
    const event = this.fire({ type: definition.type, message, fallback: kind }, error);
    if (definition.isRepeatable) this.hasFired = false;
    if (event) definition.finish?.(context);
    return event;
  }
}

/** The rule still needs its retry function. */
export function createFallback(kind: SimpleFallbackType, context: KernelContext): Fallback {
  return new SimpleFallback(kind, context);
}
