import common from "./common.json";

/**
 * The texts of every screen, one file per area, with the source text (what the screen passes to
 * `t`) before its translations.
 *
 * To add a text: write it in the screen as `t("Save draft")`, then put
 * `"Save draft": { "zh": "…", "pt-BR": "…" }` into the file of its area. `en` is needed only where
 * English shows something other than the source text, as for a key like "home.hero.slogan".
 * To add an area: make its file and name it here. `npm run lint` tells what is still missing.
 */
const areas: Readonly<Record<string, TextFile>> = { common };

export interface SourceText {
  en?: string;
  zh: string;
  "pt-BR": string;
}

export type TextFile = Readonly<Record<string, SourceText>>;

export const texts: readonly (readonly [source: string, text: SourceText])[] = Object.values(
  areas,
).flatMap(Object.entries<SourceText>);
