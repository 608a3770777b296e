import { atom } from "jotai";
import { atomWithImmer } from "jotai-immer";

/** Widths in pixels. */
export const SIDE_BAR_WIDTH = 54;
export const SIDE_PANEL_MIN_WIDTH = 380;
/** Panel of found material, beside the side panel. */
export const MATERIAL_PANEL_WIDTH = 360;

interface LayoutState {
  /** The side panel is shown. */
  showOperation: boolean;
  /** The timeline is folded to a seek bar. */
  isTimelineCollapse: boolean;
}

export const layoutStateAtom = atomWithImmer<LayoutState>({
  showOperation: true,
  isTimelineCollapse: false,
});

/** In pixels. */
export const sidePanelWidthAtom = atom(SIDE_PANEL_MIN_WIDTH);

/** In pixels; 0 until measured. */
export const monitorHeightAtom = atom(0);
