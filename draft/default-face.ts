/**
 * The face of texts without a font of their own, and of letters that their font lacks. It comes with
 * the application, so that a text looks the same on every machine. Only scripts that it doesn't know,
 * such as Chinese and Arabic, are drawn with the system's fonts.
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

export interface DefaultFaceFile {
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

/** The default face as a list of font families, as a canvas takes it. */
export function defaultFamilies(isBold = false): string {
  const weight = isBold ? WEIGHTS.bold : WEIGHTS.normal;
  return [...SCRIPTS.map((script) => `"${familyName(script, weight)}"`), "sans-serif"].join(", ");
}

/** A family holds one file, since not every canvas chooses among several. */
function familyName(script: string, weight: number): string {
  return `Lumora ${script} ${weight}`;
}
