import { atom } from "jotai";
import { atomWithImmer } from "jotai-immer";
import { SIDE_PANEL_MIN_WIDTH } from "../model/constants.ts";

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
