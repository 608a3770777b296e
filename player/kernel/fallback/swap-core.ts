import {
  CodecType,
  CoreType,
  Decoder,
  ErrorDetails,
  type ErrorRecord,
  ErrorTypes,
  hostOf,
  isConnectTimeout,
  isTransTimeout,
  KEvents,
  MediaBox,
  RetryType,
  TrackType,
  VideoRendererType,
} from "#player/base";
import type { KernelContext } from "../context/kernel-context.ts";
import type { RetryEvent } from "../context/retry-record.ts";
import { containerOf } from "../source/box.ts";
import { MediaCapabilities } from "../source/capabilities.ts";
import { trackOfError } from "./error-track.ts";
import { Fallback } from "./fallback.ts";
import { FallbackType } from "./fallback-type.ts";
import { isMediaNetworkError } from "./rules.ts";

const bufferErrors: ErrorDetails[] = [
  ErrorDetails.SOURCEBUFFER_ERROR,
  ErrorDetails.MEDIASOURCE_ERROR,
  ErrorDetails.ADDSOURCEBUFFER_ERROR,
];

/** So Chromium says that it doesn't understand what was appended. */
const APPEND_FAILED = "CHUNK_DEMUXER_ERROR_APPEND_FAILED";

/** Leaves the source to the media element when our own pipeline can't play it. */
export class SwapToNative extends Fallback {
  constructor(context: KernelContext) {
    super(context, "fallback-swap-to-native");
  }

  run(error: ErrorRecord): RetryEvent | undefined {
    const { context } = this;
    const { stat } = context;
    if (stat.coreType !== CoreType.mse || stat.native || context.isLiveShift) return undefined;
    const reason = reasonForNative(error, context);
    if (reason === undefined) return undefined;
    if (stat.decoder === Decoder.wasm)
      context.evt.emit(KEvents.VIDEO_RENDERER_CHANGE, {
        enabled: true,
        type: VideoRendererType.video,
      });
    context.reProcessSrc(undefined, true);
    return this.fire({
      type: RetryType.FALLBACK,
      message: `${reason}. swap to native.`,
      fallback: FallbackType.SWAP_CORE,
    });
  }
}

/** Tries our own pipeline when the media element can't play the source. */
export class SwapToMse extends Fallback {
  constructor(context: KernelContext) {
    super(context, "fallback-swap-to-mse");
  }

  run({ statusCode }: ErrorRecord): RetryEvent | undefined {
    const { context } = this;
    const { stat } = context;
    // Status 0: there was no answer at all, and there would be none for us either.
    if (stat.coreType !== CoreType.native || !stat.native || statusCode === 0) return undefined;
    if (!MediaCapabilities.isMSEAvailable()) return undefined;
    const { box } = stat;
    if (box !== MediaBox.unknown && !containerOf(box).isRead) return undefined;
    context.reProcessSrc(undefined, false);
    return this.fire({
      type: RetryType.FALLBACK,
      message: `box: ${box} native startup failed. switch to mse`,
      fallback: FallbackType.SWAP_CORE,
    });
  }
}

/** Why the element may do better than our pipeline; nothing when it would not. */
function reasonForNative(error: ErrorRecord, { stat }: KernelContext): string | undefined {
  const { details, reason } = error;
  if (details === ErrorDetails.DEMUX_NOT_FOUND) return "demux not found";
  const { box, codecType, decoder, knownHosts } = stat;
  const isHevcKnown =
    codecType === CodecType.hevc && MediaCapabilities.isVideoCodecSupported(CodecType.hevc);
  // It would play the sound alone.
  if (decoder === Decoder.wasm && !isHevcKnown) return undefined;
  const isMp4 = box === MediaBox.mp4;
  if (isMp4 && isMp4Failure(error, stat)) return reason;
  const isPlainFile = (isMp4 || box === MediaBox.unknown) && decoder === Decoder.buildin;
  const isRefused = bufferErrors.includes(details) || isRefusedByBrowser(error, knownHosts);
  return isPlainFile && isRefused ? reason : undefined;
}

/** What our pipeline fails at in files that the element may read. */
function isMp4Failure(
  { details, reason, type }: ErrorRecord,
  stat: KernelContext["stat"],
): boolean {
  if (details === ErrorDetails.MULTIPLE_EDIT_LIST_UNSUPPORTED) return true;
  if (details === ErrorDetails.UNSUPPORTED || details === ErrorDetails.REMUX_ERROR) return true;
  if (details === ErrorDetails.VIDEO_ERROR_4 && reason.includes(APPEND_FAILED)) return true;
  if (trackOfError(reason) !== TrackType.AUDIO) return false;
  if (details === ErrorDetails.VIDEO_ERROR_3 && !stat.recoverSwapRemux) return true;
  // The sound beside pictures that are decoded here.
  const isHevcHere = stat.decoder === Decoder.wasm && stat.codecType === CodecType.hevc;
  return isHevcHere && type === ErrorTypes.MSE_ERROR;
}

/**
 * A host that doesn't allow other origins: scripts can't read it, elements can. One that has answered
 * before is only out of reach.
 */
function isRefusedByBrowser(error: ErrorRecord, knownHosts: Set<string>): boolean {
  const { reason, statusCode, url = "" } = error;
  const isTimeout = isConnectTimeout(reason) || isTransTimeout(reason);
  const isSilent = isMediaNetworkError(error) && statusCode === 0 && !isTimeout;
  return isSilent && !knownHosts.has(hostOf(url));
}
