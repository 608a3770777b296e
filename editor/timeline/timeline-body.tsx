import { useAtomValue } from "jotai";
import { type FocusEvent, useEffect, useEffectEvent, useMemo, useRef } from "react";
import { SHORTCUT_ACTIONS, useShortcut } from "#app";
import { cn } from "#ui";
import { sidePanelWidthAtom } from "../state/layout.ts";
import { draftAtom } from "../state/model.ts";
import { GUTTER } from "./scale/sizes.ts";
import { TimelineCursor, type TimelineCursorHandle } from "./scale/timeline-cursor.tsx";
import { TimelineRuler } from "./scale/timeline-ruler.tsx";
import { TimelineScrollbar } from "./scale/timeline-scrollbar.tsx";
import { useTimelineView } from "./scale/use-timeline-view.ts";
import { ZoomLevels, type ZoomLevelsHandle } from "./scale/zoom-levels.tsx";
import { endOfRows, layoutRows } from "./tracks/rows.ts";
import { TracksContainer } from "./tracks/tracks-container.tsx";
import { useKeptSelection } from "./use-kept-selection.ts";

interface TimelineBodyProps {
  /** False hides it; it stays mounted and keeps its zoom. */
  visible?: boolean;
  /** Pauses the preview and moves the playhead, in seconds. */
  onSeek: (time: number) => void;
}

/** Ruler, tracks and playhead. */
export function TimelineBody({ visible = true, onSeek }: TimelineBodyProps) {
  const area = useRef<HTMLDivElement>(null);
  const list = useRef<HTMLDivElement>(null);
  const cursor = useRef<TimelineCursorHandle>(null);
  const zoom = useRef<ZoomLevelsHandle>(null);
  const sidePanelWidth = useAtomValue(sidePanelWidthAtom);
  const model = useAtomValue(draftAtom);
  const rows = useMemo(() => layoutRows(model), [model]);
  const { scrollBy, moveBy, showStart, keepPlaceInZoom, ...view } = useTimelineView(
    area,
    endOfRows(rows),
  );
  // The scale may be the right one already.
  useShortcut(SHORTCUT_ACTIONS.TIMELINE_FIT, showStart);
  useKeptSelection();
  const seek = (time: number) => cursor.current?.updateTargetTime(time);

  /** The Tab key may lead to a clip that isn't in view. */
  const showFocused = ({ target, currentTarget }: FocusEvent) => {
    if (!target.closest("[data-clip]")) return;
    const view = currentTarget.getBoundingClientRect();
    const { left, right } = target.getBoundingClientRect();
    if (right < view.left || left > view.right) moveBy(left - view.left - GUTTER);
  };

  const turnWheel = useEffectEvent((wheel: WheelEvent) => {
    if (wheel.ctrlKey || wheel.metaKey) {
      wheel.preventDefault();
      if (wheel.deltaY < 0) zoom.current?.scaleZoomOut();
      if (wheel.deltaY > 0) zoom.current?.scaleZoomIn();
    } else if (wheel.deltaX !== 0) {
      wheel.preventDefault();
      scrollBy(wheel.deltaX / 2);
      if (wheel.deltaY !== 0) list.current?.scrollBy(0, wheel.deltaY / 2);
    }
  });
  useEffect(() => {
    const element = area.current;
    const listen = (wheel: WheelEvent) => turnWheel(wheel);
    // React's own listener couldn't keep the page from zooming.
    element?.addEventListener("wheel", listen, { passive: false });
    return () => element?.removeEventListener("wheel", listen);
  }, []);

  return (
    <div className={cn("flex min-h-0 flex-col", visible ? "flex-1" : "invisible h-0")}>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it only hears of the clips inside */}
      <div
        ref={area}
        onFocus={showFocused}
        className="relative flex min-h-0 flex-1 flex-col overflow-hidden"
      >
        <TimelineRuler {...view} onSeek={seek} />
        <TracksContainer {...view} rows={rows} listRef={list} onSeek={seek} />
        <TimelineCursor
          ref={cursor}
          contentLeft={view.contentLeft}
          width={view.width}
          onSeek={onSeek}
        />
      </div>
      <TimelineScrollbar {...view} />
      <ZoomLevels
        ref={zoom}
        trackBaseOffset={GUTTER + sidePanelWidth}
        onScaleChange={keepPlaceInZoom}
      />
    </div>
  );
}
