import { useAtomValue, useSetAtom } from "jotai";
import { useEffectEvent, useLayoutEffect, useRef } from "react";
import type { ImperativePanelHandle } from "react-resizable-panels";
import {
  layoutStateAtom,
  SIDE_BAR_WIDTH,
  SIDE_PANEL_MIN_WIDTH,
  sidePanelWidthAtom,
} from "../state/layout.ts";
import { materialPanelAtom } from "../state/material.ts";
import { useWindowWidth } from "./use-window-size.ts";

/** Percent of the columns. */
const SIDE_PANEL_DEFAULT_SIZE = 26;

/**
 * The size of the side panel. It counts in percent, as all split panels do; what it holds is made for pixels,
 * which are published here. Found material opens beside what the panel shows, and takes nothing from it.
 */
export function useSidePanel() {
  const ref = useRef<ImperativePanelHandle>(null);
  const { showOperation: isShown } = useAtomValue(layoutStateAtom);
  const { brollPanel, brollPanelDefaultWidth } = useAtomValue(materialPanelAtom);
  const publishWidth = useSetAtom(sidePanelWidthAtom);
  // The editor takes the whole window. Measured, it might still share it with the last page's sidebar.
  const columnsWidth = useWindowWidth() - SIDE_BAR_WIDTH;
  // Rounded: the panels refuse a size that has more digits than they count with.
  const toSize = (width: number) => Math.min(Math.round((1e6 * width) / columnsWidth) / 1e4, 100);

  const materialSize = brollPanel ? toSize(brollPanelDefaultWidth) : 0;
  const minSize = toSize(SIDE_PANEL_MIN_WIDTH) + materialSize;
  const defaultSize = Math.max(SIDE_PANEL_DEFAULT_SIZE, minSize);

  /** As the user wants it, without the material. */
  const ownSize = useRef(SIDE_PANEL_DEFAULT_SIZE);
  const state = `${isShown} ${brollPanel}`;
  const settledState = useRef(state);
  const onResize = (size: number) => {
    // Pushed by its new limits alone, it has a size that nobody chose.
    if (!isShown || state !== settledState.current) return;
    publishWidth((columnsWidth * size) / 100);
    // A window too narrow for the user's share pushes it, too; a wider one gives that share back.
    const isPushed = size <= minSize && ownSize.current + materialSize < minSize;
    if (!isPushed) ownSize.current = size - materialSize;
  };
  const settle = useEffectEvent(() => {
    settledState.current = state;
    const size = isShown ? Math.max(ownSize.current + materialSize, minSize) : 0;
    ref.current?.resize(size);
    // The same share of another window is another width.
    onResize(size);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: each state and each window has its size
  useLayoutEffect(() => settle(), [state, columnsWidth]);

  return isShown
    ? { ref, onResize, defaultSize, minSize, maxSize: 100 }
    : { ref, onResize, defaultSize: 0, minSize: 0, maxSize: 0 };
}
