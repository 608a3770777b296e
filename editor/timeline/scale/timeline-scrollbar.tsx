import { thumbOf } from "./scroll.ts";
import { SCROLLBAR_HEIGHT } from "./sizes.ts";

interface TimelineScrollbarProps {
  contentLeft: number;
  contentWidth: number;
  width: number;
}

/** Shows which part of the timeline is in view. */
export function TimelineScrollbar({ contentLeft, contentWidth, width }: TimelineScrollbarProps) {
  const thumb = thumbOf({ left: contentLeft, width }, contentWidth);
  return (
    <div aria-hidden="true" style={{ height: SCROLLBAR_HEIGHT }} className="shrink-0 py-[3px]">
      <div
        style={{ width: thumb.width, transform: `translateX(${thumb.left}px)` }}
        className="h-full rounded-full bg-neutral-5"
      />
    </div>
  );
}
