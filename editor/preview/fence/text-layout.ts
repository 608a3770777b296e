import { store } from "#app/store";
import { layoutText, lineSettingsOf, type Size, type TextLayout, textLineHeight } from "#draft";
import type { TextClip } from "../../model/track-model.ts";
import { fontFamilies } from "../../shared/page-fonts.ts";
import { fontListAtom } from "../../state/caption-style.ts";

let ruler: OffscreenCanvasRenderingContext2D | null = null;

/**
 * The lines of a text as the preview breaks them, at its own line height or another one. Lengths are
 * pixels of the page.
 */
export function layoutTextClip(
  { base }: TextClip,
  preview: Size,
  lineHeight = textLineHeight(preview, base.propertyKeyFrames[0].assetTransform),
): TextLayout {
  const [{ textInfo }] = base.compInfo.layerInfos;
  const { text = "", fontId, thickness, italic, letterSpace = 0 } = textInfo;
  const path = store.get(fontListAtom).find(({ id }) => String(id) === fontId)?.path ?? "";
  const style = [italic && "italic", thickness && "bold"].filter(Boolean).join(" ");
  ruler ??= new OffscreenCanvas(1, 1).getContext("2d");
  // In device pixels, as the engine measures: letter widths don't grow evenly with their size.
  const density = devicePixelRatio;
  const frame = { width: preview.width * density, height: preview.height * density };
  if (ruler) {
    ruler.font = `${style} ${lineHeight * density}px ${fontFamilies(path, thickness, text)}`;
    ruler.letterSpacing = `${letterSpace * density}px`;
  }
  const measure = (line: string) => ruler?.measureText(line).width ?? 0;
  const lineSettings = lineSettingsOf(textInfo, density);
  const layout = layoutText(text, frame, lineHeight * density, measure, lineSettings);
  return {
    lines: layout.lines,
    lineHeight,
    lineDistance: layout.lineDistance / density,
    width: layout.width / density,
    height: layout.height / density,
  };
}
