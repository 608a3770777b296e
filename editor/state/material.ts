import { atom } from "jotai";
import type { BrollType } from "../transcript/model/broll-indicator.ts";
import type { ValidWord } from "../transcript/model/transcript.ts";
import { MATERIAL_PANEL_WIDTH } from "./layout.ts";

/** Whether the panel that searches for material is open. */
export const brollPanelOpenAtom = atom(false);

/** The same for the page's layout, with the panel's width in pixels. */
export const materialPanelAtom = atom((get) => ({
  brollPanel: get(brollPanelOpenAtom),
  brollPanelDefaultWidth: MATERIAL_PANEL_WIDTH,
}));

/** For which word the user wants material, and of which type. */
export interface BrollViewRequest {
  type: BrollType;
  word: ValidWord;
  /** Key of the word. */
  wordId: string;
  segmentText: string;
  selectedWordsText: string;
}

export const onViewBroll = atom<BrollViewRequest | null>(null);
