import { TrackType } from "#player/base";

/** The track that the text of an error speaks of. */
export function trackOfError(reason = ""): TrackType | undefined {
  if (/audio/i.test(reason)) return TrackType.AUDIO;
  return /video|sps|pps|VTDecompression/i.test(reason) ? TrackType.VIDEO : undefined;
}
