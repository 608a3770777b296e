import type { TimeRange } from "../../model/track-model.ts";

/** Which moment of its source a clip shows at a time of the timeline; its first or last one outside of it. */
export function toClipSourceTime(
  time: number,
  displayRange: TimeRange,
  clipRange?: TimeRange,
): number {
  const { startTime, endTime } = displayRange;
  const played = Math.min(Math.max(time, startTime), endTime) - startTime;
  return (clipRange?.startTime ?? 0) + played;
}
