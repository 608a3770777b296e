import { getFontStyleList } from "#app";
import type { FontStyleRecord } from "#app/contract";
import { store } from "#app/store";
import { customPresetsAtom, type StylePreset, stylePresetsAtom } from "../state/caption-style.ts";
import { fontStyleToCss } from "./font-style.ts";

/** Fetches the built-in styles and the user's own. A failure leaves the lists as they are. */
export async function fetchStyles(failure: string): Promise<void> {
  try {
    const { fixed, custom } = await getFontStyleList();
    store.set(stylePresetsAtom, fixed.map(toPreset(false)));
    store.set(customPresetsAtom, custom.map(toPreset(true)));
  } catch (error) {
    console.error(failure, error);
  }
}

const toPreset =
  (isCustom: boolean) =>
  (style: FontStyleRecord): StylePreset => ({
    id: style.id,
    css_style: fontStyleToCss(style),
    font_style: style,
    isCustom,
  });
