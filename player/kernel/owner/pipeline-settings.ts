import type { DecConfig } from "#player/decode";
import type { RemuxConfig } from "#player/pipeline";
import type { KernelConfig } from "../context/config.ts";
import type { KernelContext } from "../context/kernel-context.ts";

/** For the media pipeline, which runs in a worker: it gets its settings with the first bytes. */
export function remuxConfigOf({
  config,
  stat,
  streamingMux,
  video,
}: Pick<KernelContext, "config" | "stat" | "streamingMux" | "video">): RemuxConfig {
  return {
    isLive: stat.isLive,
    logLevel: config.logLevel,
    enableSoftwareAES: config.enableSoftwareAES,
    gopRemux: stat.gopRemux,
    preferDecoder: config.preferDecoder,
    streamingMux,
    ensureVideo: config.ensureVideo,
    maxAudioFramesDrift: config.maxAudioFramesDrift,
    forceKeyFrameOnDiscontinuity: config.forceKeyFrameOnDiscontinuity,
    wasmDecoderEnabled: config.wasmDecoderEnabled,
    enableAacPriv: config.enableAacPriv,
    audioEnabled: config.audioEnabled,
    videoEnabled: video instanceof HTMLAudioElement ? false : config.videoEnabled,
    mseDecErrSkip: config.mseDecErrSkip,
    adjustFragTime: config.adjustFragTime,
    enableRemuxBufferSecLimit: config.enableRemuxBufferSecLimit !== false,
    maxRemuxBufferSec: config.maxRemuxBufferSec,
    detectNaluStartCode: stat.detectNaluStartCode,
  };
}

/** For software decoders and the canvas that they draw on. */
export function decConfigOf(config: KernelConfig): DecConfig {
  return {
    logLevel: config.logLevel,
    videoDropFramePolicy: config.videoDropFramePolicy,
    videoFrameBufferSize: config.videoFrameBufferSize,
    videoDecBlockPolicy: config.videoDecBlockPolicy,
    maxVideoDecThreads: config.maxVideoDecThreads,
    mainThreadRendering: config.mainThreadRendering,
    mainThreadDecoding: config.mainThreadDecoding,
    preferCanvasType: config.preferCanvasType,
    preferCanvasColorSpace: config.preferCanvasColorSpace,
  };
}
