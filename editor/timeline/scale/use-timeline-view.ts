import { useAtomValue } from "jotai";
import { type RefObject, useEffect, useEffectEvent, useState } from "react";
import { store } from "#app";
import { useSize } from "../../shared/use-size.ts";
import { currentTimeAtom } from "../../state/playback.ts";
import { unitLengthAtom } from "../../state/timeline.ts";
import { GUTTER, ROOM_AFTER_CONTENT } from "../sizes.ts";
import { followPlayhead, leftAfterWheel, leftAfterZoom } from "./scroll.ts";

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

  const follow = useEffectEvent(() =>
    setLeft((left) =>
      followPlayhead({ left: within(left), width }, store.get(currentTimeAtom), scale),
    ),
  );
  useEffect(() => store.sub(currentTimeAtom, () => follow()), []);

  return {
    contentLeft,
    contentWidth,
    width,
    /** @param way of the wheel, in pixels */
    scrollBy: (way: number) =>
      setLeft((left) => leftAfterWheel({ left: within(left), width }, contentWidth, way)),
    keepPlaceInZoom: (from: number, to: number) =>
      setLeft((left) => {
        const time = store.get(currentTimeAtom);
        return leftAfterZoom({ left: within(left), width }, { from, to, time, end });
      }),
  };
}
