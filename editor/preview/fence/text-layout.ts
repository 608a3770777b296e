import type { FontStyleRecord } from "#app/contract";
import { store } from "#app/store";
import {
  layoutText,
  lineSettingsOf,
  type Size,
  type TextLayout,
  textLineHeight,
  textPixel,
} from "#draft";
import { fontSizeMapper } from "../../caption-style/caption-layout.ts";
import { fontStyleFromClip } from "../../caption-style/font-style.ts";
import type { TextClip } from "../../model/track-model.ts";
import { fontFamilies } from "../../shared/page-fonts.ts";
import { type FontInfo, fontListAtom } from "../../state/caption-style.ts";

let ruler: OffscreenCanvasRenderingContext2D | null = null;

/** In device pixels, as the engine measures: letter widths don't grow evenly with their size. */
function rulerFor({ base }: TextClip, preview: Size, lineHeight: number) {
  const [{ textInfo }] = base.compInfo.layerInfos;
  const { text = "", fontId, thickness, italic, letterSpace = 0 } = textInfo;
  const path = store.get(fontListAtom).find(({ id }) => String(id) === fontId)?.path ?? "";
  const style = [italic && "italic", thickness && "bold"].filter(Boolean).join(" ");
  ruler ??= new OffscreenCanvas(1, 1).getContext("2d");
  if (!ruler) return null;
  ruler.font = `${style} ${lineHeight * devicePixelRatio}px ${fontFamilies(path, thickness, text)}`;
  ruler.letterSpacing = `${letterSpace * textPixel(preview) * devicePixelRatio}px`;
  // As the engine sets them in their line.
  ruler.textBaseline = "middle";
  return ruler;
}

/**
 * The lines of a text as the preview breaks them, at its own line height or another one. Lengths are
 * pixels of the page.
 */
export function layoutTextClip(
  clip: TextClip,
  preview: Size,
  lineHeight = textLineHeight(preview, clip.base.propertyKeyFrames[0].assetTransform),
): TextLayout {
  const [{ textInfo }] = clip.base.compInfo.layerInfos;
  const context = rulerFor(clip, preview, lineHeight);
  const measure = (line: string) => context?.measureText(line).width ?? 0;
  const density = devicePixelRatio;
  const frame = { width: preview.width * density, height: preview.height * density };
  const lineSettings = lineSettingsOf(textInfo, frame);
  const layout = layoutText(
    textInfo.text ?? "",
    frame,
    lineHeight * density,
    measure,
    lineSettings,
  );
  return {
    lines: layout.lines,
    lineHeight,
    lineDistance: layout.lineDistance / density,
    width: layout.width / density,
    height: layout.height / density,
  };
}

/** What the page has to know to set the lines of a text as the engine does. */
export function linesOnPage(clip: TextClip, preview: Size, { lines, lineHeight }: TextLayout) {
  const context = rulerFor(clip, preview, lineHeight);
  const { fontBoundingBoxAscent: above = 0, fontBoundingBoxDescent: below = 0 } =
    context?.measureText("") ?? {};
  return {
    widths: lines.map((line) => (context?.measureText(line).width ?? 0) / devicePixelRatio),
    /** The page puts all that the font may reach into the middle of a line, the engine the letters alone. */
    tooLow: (above - below) / 2 / devicePixelRatio,
  };
}

/** The look of a text, with outline, glow and letter spacing in pixels of the page. */
export function styleOnPage(
  clip: TextClip,
  preview: Size,
  fonts: readonly FontInfo[],
): FontStyleRecord {
  const style = fontStyleFromClip(clip, fontSizeMapper, fonts);
  const pixel = textPixel(preview);
  return {
    ...style,
    letter_space: style.letter_space * pixel,
    stroke: style.stroke.map(({ color, width }) => ({ color, width: width * pixel })),
    shadow_intensity: style.shadow_intensity * pixel,
    shadow_shift: { x: style.shadow_shift.x * pixel, y: style.shadow_shift.y * pixel },
  };
}
