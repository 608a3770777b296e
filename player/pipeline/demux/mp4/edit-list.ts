import type { Edit, TimeHeader } from "./movie-boxes.ts";

/** What an edit list does to the times of a track's samples. */
export interface EditOffset {
  /** The presentation starts there, in the timescale of the track. */
  mediaStart?: number;
  /** Silence or a still picture in front, likewise. */
  delay: number;
  /** How much of the media is shown, likewise; all that follows when absent. */
  length?: number;
}

/**
 * Reads an edit list (ISO/IEC 14496-12, 8.6.6) with at most one gap and then one piece of media.
 * Answers nothing for a list that has more.
 */
export function readEditOffset(
  edits: readonly Edit[],
  movie: TimeHeader,
  media: TimeHeader,
): EditOffset | undefined {
  const hasGap = edits.at(0)?.media_time === -1;
  const [edit, ...others] = hasGap ? edits.slice(1) : edits;
  if (others.length > 0 || (edit && edit.media_time < 0)) return undefined;
  if (movie.timescale <= 0) return { delay: 0 };
  const toMedia = (duration = 0) => (duration / movie.timescale) * media.timescale;
  return {
    mediaStart: edit?.media_time,
    delay: hasGap ? toMedia(edits[0].segment_duration) : 0,
    length: toMedia(edit?.segment_duration) || undefined,
  };
}
