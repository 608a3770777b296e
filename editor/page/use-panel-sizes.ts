import { useAtomValue, useSetAtom } from "jotai";
import { useEffectEvent, useLayoutEffect, useRef, useState } from "react";
import type { ImperativePanelHandle } from "react-resizable-panels";
import { SIDE_PANEL_MIN_WIDTH } from "../state/constants.ts";
import { layoutStateAtom, monitorHeightAtom, sidePanelWidthAtom } from "../state/layout.ts";
import { materialPanelAtom } from "../state/material.ts";

/** Size of the monitor panel while the timeline is folded, in percent. */
const MONITOR_PANEL_COLLAPSED_SIZE = 88;

/**
 * Sizes of the split panels. A panel counts in percent of its group; what it holds needs pixels, so these
 * are published here, and follow the window.
 */
export function usePanelSizes() {
  const columns = useRef<HTMLDivElement>(null);
  const rows = useRef<HTMLDivElement>(null);
  const sidePanel = useRef<ImperativePanelHandle>(null);
  const monitor = useRef<ImperativePanelHandle>(null);
  const [width, setWidth] = useState(window.innerWidth);
  const publishWidth = useSetAtom(sidePanelWidthAtom);
  const publishHeight = useSetAtom(monitorHeightAtom);
  const { showOperation, isTimelineCollapse } = useAtomValue(layoutStateAtom);
  const { brollPanel, brollPanelDefaultWidth } = useAtomValue(materialPanelAtom);

  /** Of the side panel when it was last shown, in percent. */
  const shownSize = useRef<number>(undefined);
  const isShown = useRef(false);
  const onSidePanelResize = (size: number) => {
    // On its way in or out it has sizes that nobody chose.
    if (!isShown.current || size === 0) return;
    shownSize.current = size;
    publishWidth(Math.max((width * size) / 100, SIDE_PANEL_MIN_WIDTH));
  };
  useLayoutEffect(() => {
    isShown.current = showOperation;
    sidePanel.current?.resize(showOperation ? (shownSize.current ?? 0) : 0);
  }, [showOperation]);

  const onMonitorResize = (size: number) => {
    // The header counts too: the timeline takes what is left of the page.
    const timeline = ((rows.current?.clientHeight ?? 0) * (100 - size)) / 100;
    publishHeight((columns.current?.clientHeight ?? 0) - timeline);
  };
  const unfoldedSize = useRef<number>(undefined);
  useLayoutEffect(() => {
    if (isTimelineCollapse) {
      unfoldedSize.current = monitor.current?.getSize();
      monitor.current?.resize(MONITOR_PANEL_COLLAPSED_SIZE);
    } else if (unfoldedSize.current !== undefined) {
      monitor.current?.resize(unfoldedSize.current);
    }
  }, [isTimelineCollapse]);

  const measure = useEffectEvent(() => {
    if (columns.current) setWidth(columns.current.clientWidth);
    onMonitorResize(monitor.current?.getSize() ?? 0);
  });
  useLayoutEffect(() => {
    if (!columns.current) return;
    const observer = new ResizeObserver(() => measure());
    observer.observe(columns.current);
    return () => observer.disconnect();
  }, []);
  const publishSizes = useEffectEvent(() => onSidePanelResize(sidePanel.current?.getSize() ?? 0));
  // biome-ignore lint/correctness/useExhaustiveDependencies: the same share is another width then
  useLayoutEffect(() => publishSizes(), [width]);

  const minWidth = SIDE_PANEL_MIN_WIDTH + (brollPanel ? brollPanelDefaultWidth : 0);
  const sidePanelMin = Math.min((100 * minWidth) / width, 100);
  return { columns, rows, sidePanel, monitor, sidePanelMin, onSidePanelResize, onMonitorResize };
}
