import { binarySearch } from "#player/base";
import type { KeyframeEntry, VideoFrameInfo } from "../../records/payloads.ts";
import type { VideoTrack } from "../../records/tracks.ts";

export const KeyframeIndex = {
  /**
   * The entry to load from for a time in seconds: the last one that is not after it, or the first
   * entry for earlier times. The list is sorted by `time`.
   */
  getPosByTime<Entry extends Pick<KeyframeEntry, "time">>(
    keyframes: readonly Entry[] | null | undefined,
    time: number,
  ): Entry | undefined {
    if (!keyframes) return undefined;
    const entry = binarySearch.search(keyframes, ({ time: from }, index) => {
      if (time < from) return -1;
      const next = keyframes[index + 1];
      return next && time >= next.time ? 1 : 0;
    });
    return entry ?? keyframes[0];
  },
};

/** The pictures of a track in presentation order, numbered from `firstIndex`. */
export function buildVideoFrameList(track: VideoTrack, firstIndex: number): VideoFrameInfo[] {
  const { inputTimescale, samples } = track;
  return samples
    .map(({ dts, pts, duration = 0 }) => ({
      index: 0,
      dts: dts / inputTimescale,
      pts: pts / inputTimescale,
      duration: duration / inputTimescale,
    }))
    .sort((a, b) => a.pts - b.pts)
    .map((frame, i) => ({ ...frame, index: firstIndex + i }));
}
