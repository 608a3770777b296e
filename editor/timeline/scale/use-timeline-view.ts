import { useAtomValue } from "jotai";
import { type RefObject, useEffect, useEffectEvent, useState } from "react";
import { store } from "#app/store";
import { useSize } from "../../shared/use-size.ts";
import { currentTimeAtom, durationAtom } from "../../state/playback.ts";
import { unitLengthAtom } from "../../state/timeline.ts";
import { followPlayhead, leftAfterWheel, leftAfterZoom, type View } from "./scroll.ts";
import { GUTTER, ROOM_AFTER_CONTENT } from "./sizes.ts";

/**
 * Which part of the timeline is in view, in pixels. The view follows the playhead.
 *
 * @param end where the last clip ends, in seconds
 */
export function useTimelineView(area: RefObject<Element | null>, end: number) {
  const scale = useAtomValue(unitLengthAtom);
  const width = useSize(area)?.width ?? 0;
  const contentWidth = Math.max(width + GUTTER, scale * end) + ROOM_AFTER_CONTENT;
  const [wishedLeft, setLeft] = useState(0);
  // The content may have become shorter.
  const within = (left: number) => Math.min(left, contentWidth - width);
  const contentLeft = within(wishedLeft);

  const scroll = (leftOf: (view: View) => number) => {
    // Nothing can be in or out of view before the page is laid out.
    if (width > 0) setLeft((left) => leftOf({ left: within(left), width }));
  };

  const follow = useEffectEvent(() =>
    scroll((view) => followPlayhead(view, store.get(currentTimeAtom), scale)),
  );
  useEffect(() => store.sub(currentTimeAtom, () => follow()), []);

  return {
    contentLeft,
    contentWidth,
    width,
    /** @param way of the wheel, in pixels */
    scrollBy: (way: number) => scroll((view) => leftAfterWheel(view, contentWidth, way)),
    showStart: () => setLeft(0),
    /** @param way of the content, in pixels */
    moveBy: (way: number) => scroll(({ left }) => Math.max(left + way, 0)),
    keepPlaceInZoom: (from: number, to: number) => {
      const time = store.get(currentTimeAtom);
      const duration = store.get(durationAtom);
      scroll((view) => leftAfterZoom(view, { from, to, time, duration }));
    },
  };
}
