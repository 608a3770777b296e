import { type CoreType, TrackType } from "#player/base";
import type { KernelContext } from "../context/kernel-context.ts";

type RefusalContext = Pick<
  KernelContext,
  "config" | "error" | "isAbrAvailable" | "lctx" | "verifyLevel"
>;

/** Why the caller can't have a level now; nothing when it can. `core` is that of the source, if any. */
export function levelRefusal(
  context: RefusalContext,
  core: CoreType | undefined,
  index: number,
): string | undefined {
  const { config, error, lctx } = context;
  const beginning = `set level failed. ${lctx.currentIdx} to ${index} `;
  if (index < 0 && !context.isAbrAvailable) return `${beginning} abr available false.`;
  if (config.videoEnabled === false) return `${beginning} conf video enabled false.`;
  // What has failed is loaded anew, with any of its levels.
  if (error && lctx.verifyLevelIdx(index)) return undefined;
  if (!core) return `${beginning}no avcore.`;
  const isValid = context.verifyLevel(index, core, TrackType.VIDEO);
  // Until another level follows, the caller may still go back to this one.
  const isCurrent = index === lctx.currentIdx && index === lctx.nextIdx;
  const isInUse = index === -1 ? lctx.abr : isCurrent && !lctx.abr;
  if (isValid && !isInUse) return undefined;
  return `${beginning}verify: ${isValid} abr: ${lctx.abr} error: ${error?.reason}`;
}
