import type { FontStyleRecord } from "#app/contract";

const plain: Omit<FontStyleRecord, "id"> = {
  font_size: 26,
  font_path: "fonts/noto-sans.woff2",
  thickness: false,
  italic: false,
  underline: false,
  text_color: 0xffffff,
  text_color_alpha: 100,
  align_type: 1,
  letter_space: 0,
  line_space: 25,
  stroke: [],
  shadow_intensity: 0,
  shadow_color: 0,
  shadow_alpha: 100,
  shadow_shift: { x: 0, y: 0 },
};

const outline = (color: number, width: number) => [{ color, width }];
const glow = (shadow_color: number, shadow_intensity = 12) => ({ shadow_color, shadow_intensity });
const font = (id: string) => `fonts/${id}.woff2`;

/**
 * Each can be read on any picture: light letters have a dark outline or glow, and the other way round. Lines
 * of letters with short tails or none lie closer together.
 */
export const builtInStyles: FontStyleRecord[] = [
  { ...plain, id: "classic", thickness: true, stroke: outline(0x000000, 14) },
  { ...plain, id: "sunny", thickness: true, text_color: 0xffe14d, stroke: outline(0x1c1c1c, 16) },
  {
    ...plain,
    id: "clean",
    font_path: font("montserrat"),
    thickness: true,
    stroke: outline(0x101010, 8),
    ...glow(0x101010),
  },
  {
    ...plain,
    id: "headline",
    font_path: font("anton"),
    font_size: 32,
    stroke: outline(0x000000, 14),
  },
  {
    ...plain,
    id: "poster",
    line_space: 10,
    font_path: font("bebas-neue"),
    font_size: 36,
    text_color: 0xff5a4f,
    stroke: outline(0xffffff, 14),
  },
  {
    ...plain,
    id: "neon",
    font_path: font("poppins"),
    text_color: 0xd9fffb,
    stroke: outline(0x06363a, 14),
    ...glow(0x00d5c8, 20),
  },
  {
    ...plain,
    id: "story",
    font_path: font("playfair-display"),
    italic: true,
    text_color: 0xfff3dc,
    stroke: outline(0x3a2412, 16),
  },
  {
    ...plain,
    id: "playful",
    font_path: font("lobster"),
    font_size: 32,
    text_color: 0xffffff,
    stroke: outline(0xe0338a, 18),
  },
  {
    ...plain,
    id: "handwritten",
    line_space: 10,
    font_path: font("caveat"),
    font_size: 36,
    thickness: true,
    stroke: outline(0x16324f, 14),
  },
  { ...plain, id: "ink", thickness: true, text_color: 0x141414, stroke: outline(0xffffff, 18) },
  {
    ...plain,
    id: "cheerful",
    line_space: 10,
    font_path: font("zcool-kuaile"),
    font_size: 30,
    stroke: outline(0x5b2be0, 16),
  },
  {
    ...plain,
    id: "brush",
    line_space: 10,
    font_path: font("ma-shan-zheng"),
    font_size: 34,
    stroke: outline(0x8c1d18, 14),
  },
];
