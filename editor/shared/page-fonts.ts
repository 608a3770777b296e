/** The fonts for captions on the page itself: in lists, and where a text is moved on the preview. */

import { defaultFamilies } from "#draft";

/** The family under which the page knows a font, by the path of its file. Empty for none. */
export function fontFamilyFromPath(path: string): string {
  const [name = ""] = path.split(/[/\\]/).slice(-1);
  return name.replace(/\.[^.]*$/, "");
}

/** A font and the engine's own face for the letters that it lacks, as CSS and canvases take them. */
export function fontFamilies(path: string, isBold = false): string {
  const family = fontFamilyFromPath(path);
  return family ? `"${family}", ${defaultFamilies(isBold)}` : defaultFamilies(isBold);
}

/** Rejects for a file that is no font. */
export async function addPageFont(path: string, file: Uint8Array<ArrayBuffer>): Promise<void> {
  document.fonts.add(await new FontFace(fontFamilyFromPath(path), file).load());
}
