/**
 * The face of texts without a font of their own, and of letters that their font lacks. It comes with
 * the application, so that a text looks the same on every machine. Only scripts that it doesn't know,
 * such as Chinese and Arabic, are drawn with the system's fonts. These are named: left to itself, the page
 * would choose others than the service that renders the film.
 */

const WEIGHTS = { normal: 400, bold: 700 } as const;
/** Each script lies in a file of its own. */
const SCRIPTS = [
  "latin",
  "latin-ext",
  "greek",
  "greek-ext",
  "cyrillic",
  "cyrillic-ext",
  "vietnamese",
  "devanagari",
];

/** The system's fonts for Chinese characters, on Linux, macOS and Windows. Japan writes some in its own way. */
const CHINESE = ["Noto Sans CJK SC", "PingFang SC", "Microsoft YaHei"];
const JAPANESE = ["Noto Sans CJK JP", "Hiragino Sans", "Yu Gothic"];
const OTHER_SYSTEM_FONTS = [
  "Noto Sans CJK KR",
  "Apple SD Gothic Neo",
  "Malgun Gothic",
  "Noto Sans Thai",
  "Thonburi",
  "Leelawadee UI",
  "Noto Sans Arabic",
  "Geeza Pro",
  "Noto Sans Hebrew",
  "Arial Hebrew",
  "Segoe UI",
  "Noto Sans Bengali",
  "Noto Sans Gujarati",
  "Noto Sans Gurmukhi",
  "Noto Sans Kannada",
  "Noto Sans Malayalam",
  "Noto Sans Oriya",
  "Noto Sans Sinhala",
  "Noto Sans Tamil",
  "Noto Sans Telugu",
  "Noto Sans Lao",
  "Noto Sans Khmer",
  "Noto Sans Myanmar",
  "Noto Sans Armenian",
  "Noto Sans Georgian",
  "Noto Sans Ethiopic",
];
const KANA = /[\p{Script=Hiragana}\p{Script=Katakana}]/u;

interface DefaultFaceFile {
  family: string;
  /** In the folder of `@fontsource/noto-sans/files`. */
  fileName: string;
  weight: number;
}

export const defaultFaceFiles: DefaultFaceFile[] = Object.values(WEIGHTS).flatMap((weight) =>
  SCRIPTS.map((script) => ({
    family: familyName(script, weight),
    fileName: `noto-sans-${script}-${weight}-normal.woff2`,
    weight,
  })),
);

/** The default face of a text as a list of font families, as a canvas takes it. */
export function defaultFamilies(isBold = false, text = ""): string {
  const weight = isBold ? WEIGHTS.bold : WEIGHTS.normal;
  const packaged = SCRIPTS.map((script) => familyName(script, weight));
  const eastAsian = KANA.test(text) ? JAPANESE : CHINESE;
  const named = [...packaged, ...eastAsian, ...OTHER_SYSTEM_FONTS].map((family) => `"${family}"`);
  return [...named, "sans-serif"].join(", ");
}

/** A family holds one file, since not every canvas chooses among several. */
function familyName(script: string, weight: number): string {
  return `Lumora ${script} ${weight}`;
}
