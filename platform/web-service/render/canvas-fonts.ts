import { createRequire } from "node:module";
import { defaultFaceFiles, defaultFamilies } from "#draft";
import type { TextFonts } from "#platform/render-engine/drawing";
import { globalFonts } from "../media/canvas.ts";

const { resolve } = createRequire(import.meta.url);

/** Makes the engine's own face and these fonts ready for every canvas of the process. */
export function registerFonts(files: Record<string, string>): TextFonts {
  for (const { family, fileName } of defaultFaceFiles) {
    globalFonts().registerFromPath(resolve(`@fontsource/noto-sans/files/${fileName}`), family);
  }
  const families = new Map<string, string>();
  for (const [fontId, path] of Object.entries(files)) {
    const family = `draft-font-${families.size}`;
    // A file that is no font leaves the text in the default face, as in the preview.
    if (globalFonts().registerFromPath(path, family)) families.set(fontId, family);
  }
  return {
    version: 0,
    familyOf(fontId = "", isBold, text) {
      const family = families.get(fontId);
      const others = defaultFamilies(isBold, text);
      return family ? `"${family}", ${others}` : others;
    },
  };
}
