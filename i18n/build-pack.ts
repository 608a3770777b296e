import { readdirSync, readFileSync } from "node:fs";
import { entryHash, type TextEntry, type TextPack } from "./messages.ts";

/** A text as translators write it. */
interface Translations {
  /** Where English shows something other than the source text. */
  en?: string;
  zh: string;
  "pt-BR": string;
}

/** Source text (what the screen passes to `t`) to its translations. */
type TextFile = Readonly<Record<string, Translations>>;

export const textFolder = new URL("texts/", import.meta.url);

/** The pack that ships with the application, from the files in texts/. */
export function buildShippedPack() {
  return buildPack(
    readdirSync(textFolder).map(
      (name): TextFile => JSON.parse(readFileSync(new URL(name, textFolder), "utf8")),
    ),
  );
}

/** Makes keys and hashes from the source texts, so nobody writes them by hand. */
export function buildPack(files: readonly TextFile[]) {
  const keys = new Set<string>();
  const textList = files.flatMap(Object.entries<Translations>).map(([source, text]): TextEntry => {
    const hash = entryHash(source);
    const key = isDottedKey(source) ? source : numberedKey(hash, keys);
    keys.add(key);
    return { key, hash, text: [text.en ?? source, text.zh, text["pt-BR"]], tags: [] };
  });
  return {
    // The static-content network may bring newer texts; raise this with every release of texts.
    timestamp: 1769426466853,
    config: { supportHMR: true },
    language: ["en", "zh", "pt-BR"],
    textList,
  } satisfies TextPack;
}

/** Some texts are addressed by a key such as "home.hero.slogan" instead of their English words. */
function isDottedKey(source: string): boolean {
  return /^\w+(\.\w+)+$/.test(source);
}

/** "q_" and seven digits that stay the same while the source text does. */
function numberedKey(hash: string, taken: ReadonlySet<string>): string {
  let number = 0;
  for (const character of hash) number = (number * 31 + character.charCodeAt(0)) % 10_000_000;
  for (;;) {
    const key = `q_${String(number).padStart(7, "0")}`;
    if (!taken.has(key)) return key;
    number = (number + 1) % 10_000_000;
  }
}
