import {
  createErrorRecord,
  ErrorDetails,
  type ErrorRecord,
  ErrorTypes,
  SrcType,
  UserAgentInfo,
} from "#player/base";
import type { KernelContext } from "../../context/kernel-context.ts";
import { MediaCapabilities } from "../../source/capabilities.ts";

/** Why nothing can be loaded at all. */
export function findLoadObstacle({
  lctx,
  stat,
}: Pick<KernelContext, "lctx" | "stat">): ErrorRecord | undefined {
  if (!UserAgentInfo.mobile && !MediaCapabilities.isMSECodecCapabilityNormal()) {
    const { h264, aac } = MediaCapabilities.TYPE_SUPPORTED;
    const reason = `MSE is not fully functional. h264: ${h264}; aac: ${aac}`;
    return createErrorRecord(ErrorTypes.MSE_ERROR, ErrorDetails.MSE_CAPABILITY_ERROR, reason);
  }
  const needsLevels = stat.srcType === SrcType.VESK || stat.srcType === SrcType.VESK_FLV_ABR;
  if (!needsLevels || lctx.levels.length > 0) return undefined;
  return createErrorRecord(ErrorTypes.OTHER_ERROR, ErrorDetails.SRC_EMPTY, "level cnt 0");
}
