/** Moving one edge of a clip, in seconds. */

import { isSameRange, lengthOf, roundTime } from "../../model/film-time.ts";
import { MIN_CLIP_DURATION } from "../../model/time-grid.ts";
import { type TimeRange, type TrackClip, withSource } from "../../model/track-model.ts";

export type ClipEdge = "start" | "end";

/**
 * The clip with one edge moved, as far as it goes: to its neighbours, which leave it the `room`, to the
 * end of its source, and never so far that nothing is left of it.
 */
export function trimClip<Clip extends TrackClip>(
  clip: Clip,
  edge: ClipEdge,
  by: number,
  room: TimeRange,
): Clip {
  const { displayRange, clipRange, duration } = clip.base.base;
  // Pictures and texts last as long as one likes.
  const isPlayed = clip.type === "video" || clip.type === "audio";
  const sourceStart = displayRange.startTime - clipRange.startTime;
  let { startTime, endTime } = displayRange;
  if (edge === "start") {
    const least = Math.max(room.startTime, isPlayed ? sourceStart : 0);
    startTime = Math.max(Math.min(startTime + by, endTime - MIN_CLIP_DURATION), least);
  } else {
    const most = Math.min(room.endTime, isPlayed ? sourceStart + duration : room.endTime);
    endTime = Math.min(Math.max(endTime + by, startTime + MIN_CLIP_DURATION), most);
  }
  const place = { startTime: roundTime(startTime), endTime: roundTime(endTime) };
  if (isSameRange(place, displayRange)) return clip;
  const shown = isPlayed ? roundTime(startTime - sourceStart) : clipRange.startTime;
  const source = { startTime: shown, endTime: roundTime(shown + lengthOf(place)) };
  return withSource(clip, { displayRange: place, clipRange: source });
}
