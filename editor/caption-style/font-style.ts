/** Caption styles as the service keeps them, and as texts of the draft and of the page have them. */

import type { CSSProperties } from "react";
import type { FontStyleRecord } from "#app/contract";
import type { TextInfoModel } from "#draft";
import { DefaultSubtitleSetting } from "../model/default-subtitle-setting.ts";
import type { TextClip } from "../model/track-model.ts";
import { decimalToHex, decimalToRgba } from "../shared/colours.ts";
import type { LinearMapper } from "../shared/linear-mapper.ts";
import { fontFamilies } from "../shared/page-fonts.ts";
import type { FontInfo } from "../state/caption-style.ts";

/** The present look of a text as a style. */
export function fontStyleFromClip(
  { base, metadata }: TextClip,
  sizeMapper: LinearMapper,
  fonts: readonly FontInfo[],
): FontStyleRecord {
  const [{ textInfo }] = base.compInfo.layerInfos;
  const { scaleX = 100 } = base.propertyKeyFrames[0].assetTransform;
  const { hadAdjustMaxWidth = false, docWidth = 0 } = textInfo.autoWrap ?? {};
  return {
    id: metadata?.fontStyleId ?? 0,
    font_size: sizeMapper.unmap(scaleX),
    font_path: fonts.find(({ id }) => String(id) === textInfo.fontId)?.path ?? "",
    thickness: textInfo.thickness ?? false,
    italic: textInfo.italic ?? false,
    underline: textInfo.underline ?? false,
    text_color: textInfo.textColor ?? 0xffffff,
    text_color_alpha: textInfo.textColorAlpha ?? 100,
    align_type: textInfo.alignType ?? 0,
    letter_space: textInfo.letterSpace ?? 0,
    line_space: textInfo.lineSpace ?? 0,
    stroke: (textInfo.stroke ?? []).map(({ color = 0, width = 0 }) => ({ color, width })),
    shadow_intensity: textInfo.shadowIntensity ?? 0,
    shadow_color: textInfo.shadowColor ?? 0,
    shadow_alpha: textInfo.shadowAlpha ?? 100,
    shadow_shift: { x: 0, y: 0, ...textInfo.shadowShift },
    ...(hadAdjustMaxWidth && {
      auto_wrap: { had_adjust_max_width: hadAdjustMaxWidth, doc_width: docWidth },
    }),
  };
}

/** The text in the look of a style; its size and place stay. */
export function applyFontStyleToClip(
  clip: TextClip,
  style: FontStyleRecord,
  fonts: readonly FontInfo[],
): TextClip {
  const font = fonts.find(({ path }) => path === style.font_path);
  const isGlowing = style.shadow_intensity > 0;
  const { shadow_shift: shift, auto_wrap: wrap } = style;
  return withTextInfo(clip, {
    fontId: String(font?.id ?? DefaultSubtitleSetting.fontId),
    thickness: style.thickness,
    italic: style.italic,
    textColor: style.text_color,
    textColorAlpha: style.text_color_alpha,
    alignType: style.align_type,
    stroke: style.stroke.slice(0, 1),
    shadowColor: isGlowing ? style.shadow_color : undefined,
    shadowIntensity: style.shadow_intensity,
    shadowAlpha: style.shadow_alpha,
    // There may be thousands of captions: what most of them don't have isn't written.
    underline: style.underline || undefined,
    letterSpace: style.letter_space || undefined,
    lineSpace: style.line_space || undefined,
    shadowShift: shift.x || shift.y ? shift : undefined,
    autoWrap: wrap?.had_adjust_max_width
      ? { hadAdjustMaxWidth: true, docWidth: wrap.doc_width }
      : undefined,
  });
}

/** The clip with other attributes of its text. */
export function withTextInfo(clip: TextClip, changed: TextInfoModel): TextClip {
  const { compInfo } = clip.base;
  const [first, ...others] = compInfo.layerInfos;
  const textInfo = { ...first.textInfo, ...changed };
  const layerInfos = [{ ...first, textInfo }, ...others];
  return { ...clip, base: { ...clip.base, compInfo: { ...compInfo, layerInfos } } };
}

/** The look of a sample text on the page. */
export function fontStyleToCss(style: FontStyleRecord): CSSProperties {
  const { thickness, italic, stroke, shadow_color, shadow_intensity, shadow_alpha } = style;
  const { x, y } = style.shadow_shift;
  const [outline] = stroke;
  return {
    fontFamily: fontFamilies(style.font_path, thickness),
    fontWeight: thickness ? "bold" : "normal",
    fontStyle: italic ? "italic" : "normal",
    color: decimalToRgba(style.text_color, style.text_color_alpha),
    ...(style.underline && { textDecoration: "underline" }),
    ...(style.letter_space !== 0 && { letterSpacing: style.letter_space }),
    ...(outline && {
      WebkitTextStroke: `${outline.width / 5}px ${decimalToHex(outline.color)}`,
      // The letters over their outline, as in the film.
      paintOrder: "stroke",
    }),
    ...(shadow_intensity > 0 && {
      textShadow: `${x}px ${y}px ${shadow_intensity}px ${decimalToRgba(shadow_color, shadow_alpha)}`,
    }),
  };
}
