import { atom } from "jotai";
import { atomWithImmer } from "jotai-immer";
import { SIDE_PANEL_MIN_WIDTH } from "./constants.ts";

export interface LayoutState {
  /** The progress page is shown in place of the editor. */
  showEditorProgressBar: boolean;
  /** The side panel is shown. */
  showOperation: boolean;
  /** The timeline is folded to a seek bar. */
  isTimelineCollapse: boolean;
}

export const layoutStateAtom = atomWithImmer<LayoutState>({
  showEditorProgressBar: true,
  showOperation: true,
  isTimelineCollapse: false,
});

/** In pixels. */
export const sidePanelWidthAtom = atom(SIDE_PANEL_MIN_WIDTH);

/** In pixels; 0 until measured. */
export const monitorHeightAtom = atom(0);
