/** The fonts for captions on the page itself: in lists, and where a text is moved on the preview. */

import { defaultFamilies } from "#draft";

/** The family under which the page knows a font, by the path of its file. Empty for none. */
export function fontFamilyFromPath(path: string): string {
  const [name = ""] = path.split(/[/\\]/).slice(-1);
  return name.replace(/\.[^.]*$/, "");
}

/**
 * A font and the engine's own face for the letters that it lacks, as CSS and canvases take them. The text
 * tells whether its characters are written as in Japan.
 */
export function fontFamilies(path: string, isBold = false, text = ""): string {
  const family = fontFamilyFromPath(path);
  const others = defaultFamilies(isBold, text);
  return family ? `"${family}", ${others}` : others;
}

/** Rejects for a file that is no font. */
export async function addPageFont(path: string, file: Uint8Array<ArrayBuffer>): Promise<void> {
  document.fonts.add(await new FontFace(fontFamilyFromPath(path), file).load());
}
