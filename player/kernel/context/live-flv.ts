import { MediaBox } from "#player/base";
import type { KernelStat } from "./kernel-stat.ts";

/** An FLV stream without an end, or one that nobody knows the end of. */
export function isLiveFlv({ box, isLive }: Pick<KernelStat, "box" | "isLive">): boolean {
  return box === MediaBox.flv && isLive !== false;
}
