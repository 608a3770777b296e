import { type Size, type TextInfoModel, textLineHeight, textPixel } from "#draft";
import { fonts } from "../materials/stock/fonts.ts";
import type { Caption } from "./captions.ts";

/** The shorter side of the frame that sizes and places are counted in. */
const SHORTER_SIDE = 1080;
/** Part of the width that lines leave free on either side, as in the preview. */
const MARGIN = 0.05;
/** The format takes the height of a line for the font size; in most fonts that is so much more. */
const LINE_HEIGHT = 1.3;

/**
 * Advanced SubStation Alpha, with font, colours, outline and place of each caption. It knows no glow.
 * Captions that look the same share a style.
 */
export function writeAss(captions: Caption[], ratio: Size): string {
  const scale = SHORTER_SIDE / Math.min(ratio.width, ratio.height);
  const frame = {
    width: Math.round(ratio.width * scale),
    height: Math.round(ratio.height * scale),
  };
  const styles = new Map<string, string>();
  const events = captions.map(({ start, end, text, look, transform }) => {
    const size = Math.round(textLineHeight(frame, transform) * LINE_HEIGHT);
    const style = styleOf(look, size, frame);
    const name = styles.get(style) ?? `Caption ${styles.size + 1}`;
    styles.set(style, name);
    const x = Math.round((frame.width * (transform.positionX ?? 50)) / 100);
    const y = Math.round((frame.height * (transform.positionY ?? 50)) / 100);
    const turn = transform.rotate ? `\\frz${-transform.rotate}` : "";
    return `Dialogue: 0,${clock(start)},${clock(end)},${name},,0,0,0,,{\\pos(${x},${y})${turn}}${escapeText(text)}`;
  });
  return `[Script Info]
ScriptType: v4.00+
PlayResX: ${frame.width}
PlayResY: ${frame.height}
WrapStyle: 1
ScaledBorderAndShadow: yes

[V4+ Styles]
Format: Name, Fontname, Fontsize, PrimaryColour, OutlineColour, Bold, Italic, BorderStyle, Outline, Shadow, Alignment, MarginL, MarginR, MarginV
${[...styles].map(([style, name]) => `Style: ${name},${style}`).join("\n")}

[Events]
Format: Layer, Start, End, Style, Name, MarginL, MarginR, MarginV, Effect, Text
${events.join("\n")}
`;
}

function styleOf(look: TextInfoModel, size: number, frame: Size): string {
  const { fontId, textColor = 0xffffff, textColorAlpha = 100, thickness, italic } = look;
  const [stroke] = look.stroke ?? [];
  const font = fonts.find(({ id }) => id === fontId)?.name ?? "Noto Sans";
  // Half of an outline lies inside of the letters.
  const outline = ((stroke?.width ?? 0) / 5 / 2) * textPixel(frame);
  const margin = Math.round(MARGIN * frame.width);
  const flag = (isSet: boolean | undefined) => (isSet ? -1 : 0);
  return [
    font,
    size,
    colour(textColor, textColorAlpha),
    colour(stroke?.color ?? 0),
    flag(thickness),
    flag(italic),
    1,
    outline.toFixed(1),
    0,
    // In the middle of the place that a caption names.
    5,
    margin,
    margin,
    0,
  ].join(",");
}

/** The format has the colours the other way round, and 0 for what is fully visible. */
function colour(rgb: number, opacity = 100): string {
  const parts = [255 * (1 - opacity / 100), rgb & 0xff, (rgb >> 8) & 0xff, (rgb >> 16) & 0xff];
  const digits = parts.map((part) => Math.round(part).toString(16).padStart(2, "0"));
  return `&H${digits.join("").toUpperCase()}`;
}

/** An invisible character behind a backslash keeps it from being taken for a command. */
function escapeText(text: string): string {
  return text.replaceAll("\\", "\\\u2060").replaceAll("{", "\\{").replaceAll("\n", "\\N");
}

function clock(seconds: number): string {
  const hundredths = Math.round(seconds * 100);
  const part = (length: number) =>
    String(Math.floor(hundredths / length) % (length === 1 ? 100 : 60)).padStart(2, "0");
  return `${Math.floor(hundredths / 360_000)}:${part(6000)}:${part(100)}.${part(1)}`;
}
