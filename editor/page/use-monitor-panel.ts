import { useAtomValue, useSetAtom } from "jotai";
import { useEffectEvent, useLayoutEffect, useRef, useState } from "react";
import type { ImperativePanelHandle } from "react-resizable-panels";
import { layoutStateAtom, monitorHeightAtom } from "../state/layout.ts";
import { LEAST_PANEL_HEIGHT } from "../timeline/scale/sizes.ts";
import { useWindowHeight } from "./use-window-size.ts";

/** Percent of the rows. */
const MONITOR_PANEL_DEFAULT_SIZE = 75;
const MONITOR_PANEL_COLLAPSED_SIZE = 88;
const MOST_FOR_TIMELINE = 60;
/** The panels count with fewer digits. */
const ROUNDING = 0.001;

/**
 * The size of the preview's panel. Folded, the timeline below leaves it more room; in a low window the
 * timeline takes more than its share, and gives it back in a higher one.
 */
export function useMonitorPanel() {
  const ref = useRef<ImperativePanelHandle>(null);
  const { isTimelineCollapse } = useAtomValue(layoutStateAtom);
  const publishHeight = useSetAtom(monitorHeightAtom);
  const windowHeight = useWindowHeight();
  /** Holds this panel and the timeline, below the header. */
  const rows = useRef<HTMLDivElement>(null);
  const [unfoldedMinSize, setUnfoldedMinSize] = useState(0);
  const timelineMinSize = isTimelineCollapse ? 10 : unfoldedMinSize;
  const maxSize = 100 - timelineMinSize;

  /** As the user wants it, above the unfolded timeline. */
  const ownSize = useRef(MONITOR_PANEL_DEFAULT_SIZE);
  const wasCollapsed = useRef(isTimelineCollapse);
  const onResize = (size: number) => {
    publish(size);
    // Until it has settled, it has a size that nobody chose.
    if (isTimelineCollapse || wasCollapsed.current) return;
    const isPushed = size > maxSize - ROUNDING && ownSize.current > maxSize;
    if (!isPushed) ownSize.current = size;
  };
  const publish = (size: number) => {
    const { clientHeight = 0, parentElement } = rows.current ?? {};
    // The header counts too: the timeline takes what is left of the page.
    const timeline = (clientHeight * (100 - size)) / 100;
    publishHeight((parentElement?.clientHeight ?? 0) - timeline);
  };

  const measure = useEffectEvent(() => {
    publish(ref.current?.getSize() ?? 0);
    const share = (100 * LEAST_PANEL_HEIGHT) / (rows.current?.clientHeight ?? 0);
    setUnfoldedMinSize(Math.min(share, MOST_FOR_TIMELINE));
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: the same share is another height then
  useLayoutEffect(() => measure(), [windowHeight]);

  useLayoutEffect(() => {
    wasCollapsed.current = isTimelineCollapse;
    ref.current?.resize(
      isTimelineCollapse ? MONITOR_PANEL_COLLAPSED_SIZE : Math.min(ownSize.current, maxSize),
    );
  }, [isTimelineCollapse, maxSize]);
  return {
    rows,
    monitorPanel: { ref, defaultSize: MONITOR_PANEL_DEFAULT_SIZE, onResize },
    timelineMinSize,
  };
}
