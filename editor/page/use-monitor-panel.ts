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

/** The size of the preview's panel. Folded, the timeline below leaves it more room. */
export function useMonitorPanel() {
  const ref = useRef<ImperativePanelHandle>(null);
  const { isTimelineCollapse } = useAtomValue(layoutStateAtom);
  const publishHeight = useSetAtom(monitorHeightAtom);
  const windowHeight = useWindowHeight();
  /** Holds this panel and the timeline, below the header. */
  const rows = useRef<HTMLDivElement>(null);

  const onResize = (size: number) => {
    const { clientHeight = 0, parentElement } = rows.current ?? {};
    // The header counts too: the timeline takes what is left of the page.
    const timeline = (clientHeight * (100 - size)) / 100;
    publishHeight((parentElement?.clientHeight ?? 0) - timeline);
  };
  const [unfoldedMinSize, setUnfoldedMinSize] = useState(0);
  const measure = useEffectEvent(() => {
    onResize(ref.current?.getSize() ?? 0);
    const share = (100 * LEAST_PANEL_HEIGHT) / (rows.current?.clientHeight ?? 0);
    setUnfoldedMinSize(Math.min(share, MOST_FOR_TIMELINE));
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: the same share is another height then
  useLayoutEffect(() => measure(), [windowHeight]);

  const unfoldedSize = useRef<number>(undefined);
  useLayoutEffect(() => {
    if (isTimelineCollapse) {
      unfoldedSize.current = ref.current?.getSize();
      ref.current?.resize(MONITOR_PANEL_COLLAPSED_SIZE);
    } else if (unfoldedSize.current !== undefined) {
      ref.current?.resize(unfoldedSize.current);
    }
  }, [isTimelineCollapse]);
  return {
    rows,
    monitorPanel: { ref, defaultSize: MONITOR_PANEL_DEFAULT_SIZE, onResize },
    timelineMinSize: isTimelineCollapse ? 10 : unfoldedMinSize,
  };
}
