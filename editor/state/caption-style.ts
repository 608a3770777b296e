import { atom } from "jotai";
import type { CSSProperties } from "react";
import type { FontRecord, FontStyleRecord } from "#app/contract";

export type FontInfo = FontRecord;

/** A caption style as one card of the lists. */
export interface StylePreset {
  id: FontStyleRecord["id"];
  /** Look of the sample text. */
  css_style: CSSProperties;
  font_style: FontStyleRecord;
  /** The user's own. */
  isCustom: boolean;
}

/** Empty until loaded; the editor opens only with fonts. */
export const fontListAtom = atom<FontInfo[]>([]);

/** Built-in styles. */
export const stylePresetsAtom = atom<StylePreset[]>([]);

/** The user's own styles. */
export const customPresetsAtom = atom<StylePreset[]>([]);

/** Whether the side panel shows the look of the captions. */
export const isStylePanelOpenAtom = atom(false);
