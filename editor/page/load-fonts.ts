import { getFontList } from "#app";
import { store } from "#app/store";
import { DefaultSubtitleSetting } from "../model/default-subtitle-setting.ts";
import { fontListAtom } from "../state/caption-style.ts";

/** The engine's own face, which it has without a file. */
const defaultFace = {
  id: DefaultSubtitleSetting.fontId,
  name: "Default",
  url: "",
  path: "",
  language: "",
};

/** Milliseconds after the first failed request, and after each further one. */
const FIRST_PAUSE = 1000;
const PAUSE = 10_000;

/**
 * Fetches the fonts for captions, once for all projects. When that fails twice, the editor opens with the
 * default face alone, and gets the others as soon as they can be had.
 */
export async function loadFonts(signal: AbortSignal): Promise<void> {
  const known = store.get(fontListAtom);
  if (known.length > 0 && !known.includes(defaultFace)) return;
  for (let isFirst = true; !signal.aborted; isFirst = false) {
    const fonts = await getFontList().catch((error) => {
      console.warn("The list of fonts didn't come:", error);
      return [];
    });
    if (fonts.length > 0) return store.set(fontListAtom, fonts);
    // The next page may have its fonts by now.
    if (signal.aborted) return;
    if (!isFirst) store.set(fontListAtom, [defaultFace]);
    await new Promise((resolve) => setTimeout(resolve, isFirst ? FIRST_PAUSE : PAUSE));
  }
}
