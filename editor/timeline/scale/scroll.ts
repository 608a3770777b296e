/** How far the timeline is scrolled: pixels of its content that lie left of the view. */

import { GUTTER } from "./sizes.ts";

/** Share of the view behind which the playhead draws the content along. */
const FOLLOWED_SHARE = 0.8;
/** Most pixels of content for each pixel of a wheel's way: more would leap over what lies between. */
const FASTEST_WHEEL = 8;

export interface View {
  left: number;
  /** Of the view. */
  width: number;
}

/** Keeps the playhead in view; it comes to lie at the end of the followed share. */
export function followPlayhead({ left, width }: View, time: number, scale: number): number {
  const place = time * scale + GUTTER;
  const end = FOLLOWED_SHARE * width;
  return place >= left && place - left <= end ? left : Math.max(place - end, 0);
}

interface Zoom {
  /** Pixels for each second, before and after. */
  from: number;
  to: number;
  /** Of the playhead. */
  time: number;
  /** Of the film, in seconds. Music may go on behind it. */
  duration: number;
}

/**
 * The playhead stays where it is on the screen; out of view, the middle of the view does. A film that
 * fits into the view is shown whole.
 */
export function leftAfterZoom({ left, width }: View, { from, to, time, duration }: Zoom): number {
  if (duration * to + GUTTER <= width) return 0;
  const playhead = time * from + GUTTER - left;
  const place = playhead >= 0 && playhead <= width ? playhead : width / 2;
  const anchor = (place + left - GUTTER) / from;
  return Math.max(anchor * to + GUTTER - place, 0);
}

/** The scrollbar's thumb follows the wheel, and the content the thumb. */
export function leftAfterWheel({ left, width }: View, contentWidth: number, way: number): number {
  const thumb = thumbOf({ left, width }, contentWidth);
  const hidden = Math.max(contentWidth - width, 0);
  if (hidden === 0) return 0;
  const speed = Math.min(hidden / (width - thumb.width), FASTEST_WHEEL);
  return Math.min(Math.max(left + way * speed, 0), hidden);
}

const SMALLEST_THUMB = 12;

/** Of a scrollbar that is as wide as the view. */
export function thumbOf({ left, width }: View, contentWidth: number): View {
  const shown = Math.min(width / contentWidth, 1);
  const thumbWidth = Math.max(width * shown, SMALLEST_THUMB);
  const hidden = contentWidth - width;
  return {
    left: hidden > 0 ? Math.min(left / hidden, 1) * (width - thumbWidth) : 0,
    width: thumbWidth,
  };
}
