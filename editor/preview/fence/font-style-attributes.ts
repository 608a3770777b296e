import type { TextConfig } from "konva/lib/shapes/Text";
import type { FontStyleRecord } from "#app/contract";
import { decimalToRgba } from "../../shared/colours.ts";
import { fontFamilies } from "../../shared/page-fonts.ts";

const alignments = ["left", "center", "right"];

/** The look of a text as the 2D scene takes it. */
export function fontStyleToTextAttrs(style: FontStyleRecord, text: string): Partial<TextConfig> {
  const { thickness, italic, stroke, shadow_intensity: intensity, auto_wrap: wrap } = style;
  const [outline] = stroke;
  // The engine draws no black glow.
  const isGlowing = intensity > 0 && style.shadow_color !== 0;
  const hasWidth = wrap?.had_adjust_max_width && wrap.doc_width > 0;
  return {
    fontStyle: [thickness && "bold", italic && "italic"].filter(Boolean).join(" ") || "normal",
    fontFamily: fontFamilies(style.font_path, thickness, text),
    fill: decimalToRgba(style.text_color, style.text_color_alpha),
    align: alignments[style.align_type] ?? "left",
    letterSpacing: style.letter_space,
    lineHeight: style.line_space / 100 + 1,
    ...(outline && { stroke: decimalToRgba(outline.color), strokeWidth: outline.width / 5 }),
    ...(isGlowing && {
      shadowColor: decimalToRgba(style.shadow_color),
      shadowBlur: intensity,
      shadowOffset: style.shadow_shift,
      shadowOpacity: style.shadow_alpha / 100,
    }),
    ...(style.underline && { textDecoration: "underline" }),
    ...(hasWidth && { width: wrap.doc_width, wrap: "word" }),
  };
}
