import { CodecType, LiveShiftType, SrcType, UserAgentInfo } from "#player/base";
import type { KernelContext } from "../context/kernel-context.ts";
import { buildPlaybackRateRules } from "../context/playback-rate.ts";
import { isHlsBox } from "../source/box.ts";
import type { MediaDesc } from "../source/media-desc.ts";
import { chooseMobileDefault } from "../source/mobile-default.ts";

/** Seconds between the rules for catching up with a live stream, and with one made of fragments. */
export const RATE_STEP_SEC = 3;
const FRAGMENT_RATE_STEP_SEC = 10;

/** Writes what a description says about the source into the state of the load. */
export function describeLoad(
  context: Pick<KernelContext, "config" | "logger" | "stat" | "getLiveDelay">,
  { mediaLevels, ...desc }: MediaDesc,
): void {
  const { config, logger, stat } = context;
  stat.codecType = desc.codecType ?? CodecType.unknown;
  stat.box = config.box ?? desc.box;
  stat.srcType = desc.srcType;
  stat.mixContainerInput = desc.mixContainerInput;
  stat.mixCodecInput = desc.mixCodecInput;
  stat.mixCodecAvailable = desc.mixCodecAvailable;
  // The caller may know a playlist whose address doesn't tell.
  stat.multipart = desc.multipart || isHlsBox(config.box);
  stat.stereoType = mediaLevels?.stereoType;
  if (mediaLevels?.meta) {
    stat.srcMeta = mediaLevels.meta;
    const { programStartTime } = mediaLevels.meta;
    if (typeof programStartTime === "number") stat.liveStartTime = programStartTime;
  }
  if ((config.liveDelayFragNum > 0 || !stat.multipart) && !config.autoPlaybackRateConf) {
    const delay = Math.round(context.getLiveDelay() / 1000);
    const step = stat.multipart ? FRAGMENT_RATE_STEP_SEC : RATE_STEP_SEC;
    buildPlaybackRateRules(logger, delay, step, stat.autoPlaybackRateConf);
  }
  stat.native = desc.nativeFirst ?? stat.native;
  stat.isLive = mediaLevels?.isLive ?? desc.isLive ?? stat.isLive;
  if (desc.isLiveShift) stat.liveShiftType = LiveShiftType.VESK2;
}

/** Hands the levels and tracks of a description to the level context, unless a playlist has them. */
export function takeLevels(
  { lctx, stat }: Pick<KernelContext, "lctx" | "stat">,
  { mediaLevels, srcType }: MediaDesc,
): void {
  lctx.hasAudio = mediaLevels?.hasAudio;
  lctx.hasVideo = mediaLevels?.hasVideo;
  const isPlaylist = srcType === SrcType.OTHERS && isHlsBox(stat.box) && !stat.native;
  if (!mediaLevels || mediaLevels.levels.length === 0 || isPlaylist) return;
  lctx.levels = mediaLevels.levels;
  lctx.default = mediaLevels.def;
  lctx.currentIdx = mediaLevels.def;
  if (mediaLevels.audioTracks) {
    lctx.audioTracks = mediaLevels.audioTracks;
    lctx.audioIdx = mediaLevels.defAudio ?? 0;
  }
  if (mediaLevels.subtitleTracks) {
    lctx.subtitleTracks = mediaLevels.subtitleTracks;
    lctx.subtitleIdx = mediaLevels.defSubtitle ?? 0;
  }
  const { width = 0, height = 0 } = globalThis.screen ?? {};
  const phone = { width, height, pixelRatio: globalThis.devicePixelRatio ?? 1 };
  lctx.default = chooseMobileDefault(lctx.levels, UserAgentInfo, phone) ?? lctx.default;
}
