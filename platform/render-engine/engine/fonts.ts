import { defaultFaceFiles, defaultFamilies } from "#draft";
import type { FontInfo } from "#editor-kernel/contract";
import type { FileSystem } from "./file-system.ts";

const FONT_FILE = /\.(ttf|otf|ttc|woff2?)$/i;

const packagedFiles = import.meta.glob<string>(
  "/node_modules/@fontsource/noto-sans/files/noto-sans-*-{400,700}-normal.woff2",
  { query: "?url", import: "default", eager: true },
);

/** The font faces that texts of the draft name by their id. */
export class Fonts {
  /** Changes whenever a text may look different with the fonts there are now. */
  version = 0;
  private readonly faces = new Map<string, FontFace>();

  constructor(private readonly files: FileSystem) {}

  /** Registers a stored font file, perhaps in an unpacked archive; rejects when there is none or it is no font. */
  async add({ fontId, fontPath }: FontInfo): Promise<void> {
    const family = `draft-font-${crypto.randomUUID()}`;
    const face = new FontFace(family, this.files.findFile(fontPath, FONT_FILE));
    try {
      await face.load();
    } catch (error) {
      throw new Error(`${fontPath} is no font that can be read`, { cause: error });
    }
    this.drop(fontId);
    this.faces.set(fontId, face);
    loadedFaces().add(face);
    this.version++;
  }

  /** Registers these fonts and forgets all others. */
  async replace(fonts: FontInfo[]): Promise<void> {
    const kept = new Set(fonts.map(({ fontId }) => fontId));
    for (const fontId of this.faces.keys()) if (!kept.has(fontId)) this.drop(fontId);
    await Promise.all(fonts.map((font) => this.add(font)));
  }

  /** The font families to draw with, for an id that may be unknown. */
  familyOf(fontId = "", isBold = false, text = ""): string {
    const face = this.faces.get(fontId);
    const families = defaultFamilies(isBold, text);
    return face ? `"${face.family}", ${families}` : families;
  }

  private drop(fontId: string): void {
    const face = this.faces.get(fontId);
    if (!face) return;
    loadedFaces().delete(face);
    this.faces.delete(fontId);
    this.version++;
  }
}

let defaultFace: Promise<void> | undefined;

/** Makes the default face ready for every canvas of the page or worker; without it the system's serves. */
export function loadDefaultFace(): Promise<void> {
  defaultFace ??= Promise.all(
    defaultFaceFiles.map(async ({ family, fileName, weight }) => {
      const address = packagedFiles[`/node_modules/@fontsource/noto-sans/files/${fileName}`];
      const face = new FontFace(family, `url("${address}")`, { weight: String(weight) });
      loadedFaces().add(await face.load());
    }),
  ).then(
    () => undefined,
    (error) => console.error("The default face of texts can't be loaded:", error),
  );
  return defaultFace;
}

/** A worker has its own set of faces. */
function loadedFaces(): FontFaceSet {
  const scope: object = globalThis;
  return "fonts" in scope && scope.fonts instanceof FontFaceSet ? scope.fonts : document.fonts;
}
