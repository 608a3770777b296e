import { createRequire } from "node:module";

const { resolve } = createRequire(import.meta.url);

interface Font {
  /** By which a text of a draft names it. */
  id: string;
  name: string;
  /** A language code. */
  language: string;
}

/** The fonts that texts may have, besides the engine's own face. */
export const fonts: Font[] = [
  { id: "noto-sans", name: "Noto Sans", language: "en" },
  { id: "montserrat", name: "Montserrat", language: "en" },
  { id: "poppins", name: "Poppins", language: "en" },
  { id: "oswald", name: "Oswald", language: "en" },
  { id: "bebas-neue", name: "Bebas Neue", language: "en" },
  { id: "anton", name: "Anton", language: "en" },
  { id: "playfair-display", name: "Playfair Display", language: "en" },
  { id: "lobster", name: "Lobster", language: "en" },
  { id: "pacifico", name: "Pacifico", language: "en" },
  { id: "caveat", name: "Caveat", language: "en" },
  { id: "zcool-kuaile", name: "站酷快乐体", language: "zh" },
  { id: "zcool-xiaowei", name: "站酷小薇体", language: "zh" },
  { id: "ma-shan-zheng", name: "马善政毛笔楷书", language: "zh" },
];

/** The file of a font, which browsers and the service's own canvas read. */
export function fontFileOf(id: string): string | undefined {
  const font = fonts.find((known) => known.id === id);
  // The Chinese file of a family holds its other letters too.
  const script = font?.language === "zh" ? "chinese-simplified" : "latin";
  return font && resolve(`@fontsource/${id}/files/${id}-${script}-400-normal.woff2`);
}
