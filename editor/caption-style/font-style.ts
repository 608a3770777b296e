import type { FontStyleRecord } from "#app/contract";
import type { TextClip } from "../model/track-model.ts";
import type { LinearMapper } from "../shared/linear-mapper.ts";
import type { FontInfo } from "../state/caption-style.ts";

/** The present look of a text as a style. What the engine doesn't draw, such as underlines, is left out. */
export function fontStyleFromClip(
  { base, metadata }: TextClip,
  sizeMapper: LinearMapper,
  fonts: readonly FontInfo[],
): FontStyleRecord {
  const [{ textInfo }] = base.compInfo.layerInfos;
  const { scaleX = 100 } = base.propertyKeyFrames[0].assetTransform;
  return {
    id: metadata?.fontStyleId ?? 0,
    font_size: sizeMapper.unmap(scaleX),
    font_path: fonts.find(({ id }) => String(id) === textInfo.fontId)?.path ?? "",
    thickness: textInfo.thickness ?? false,
    italic: textInfo.italic ?? false,
    underline: false,
    text_color: textInfo.textColor ?? 0xffffff,
    text_color_alpha: textInfo.textColorAlpha ?? 100,
    align_type: textInfo.alignType ?? 0,
    letter_space: 0,
    line_space: 0,
    stroke: (textInfo.stroke ?? []).map(({ color = 0, width = 0 }) => ({ color, width })),
    shadow_intensity: textInfo.shadowIntensity ?? 0,
    shadow_color: textInfo.shadowColor ?? 0,
    shadow_alpha: textInfo.shadowAlpha ?? 100,
    shadow_shift: { x: 0, y: 0 },
  };
}
