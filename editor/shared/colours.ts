/** Colours as numbers 0xRRGGBB, as texts "#RRGGBB", and as their three or four parts. */

interface Rgb {
  /** From 0 to 255. */
  red: number;
  green: number;
  blue: number;
}

/** The colours that stand ready beside a colour picker. */
export const CAPTION_COLOR_SWATCHES = ["#FFFFFF", "#000000", "#FFD93D", "#FF4D6D"] as const;

const twoDigits = (part: number) =>
  Math.min(Math.max(Math.round(part), 0), 255)
    .toString(16)
    .padStart(2, "0");

/** "#RRGGBB"; nothing for no colour. */
export function decimalToHex(color?: number): string {
  if (color === undefined || Number.isNaN(color)) return "";
  const { red, green, blue } = partsOf(color);
  return rgbaToHex(red, green, blue);
}

/** 0xRRGGBB; black for a text that is no colour. */
export function hexToDecimal(color: string): number {
  const { red, green, blue } = fromHexToRGB(color);
  return (red << 16) | (green << 8) | blue;
}

export function fromHexToRGB(color: string): Rgb {
  return partsOf(Number.parseInt(color.replace("#", "").slice(0, 6), 16) || 0);
}

/** "#RRGGBB", with two more digits for a colour that is translucent. */
export function rgbaToHex(red: number, green: number, blue: number, alpha = 1): string {
  const parts = alpha < 1 ? [red, green, blue, alpha * 255] : [red, green, blue];
  return `#${parts.map(twoDigits).join("")}`.toUpperCase();
}

/** A colour for drawing. @param opacity from 0 to 100 */
export function decimalToRgba(color: number, opacity = 100): string {
  const { red, green, blue } = partsOf(color);
  return `rgba(${red}, ${green}, ${blue}, ${opacity / 100})`;
}

function partsOf(color: number): Rgb {
  return { red: (color >> 16) & 0xff, green: (color >> 8) & 0xff, blue: color & 0xff };
}
