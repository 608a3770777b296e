import { entryHash, type TextEntry, type TextPack } from "./messages.ts";
import { type SourceText, texts } from "./texts/index.ts";

/**
 * The texts that ship with the application. Keys and hashes come from the source texts, so the
 * files in texts/ hold nothing but what people read.
 */
export const builtInPack: TextPack = buildPack(texts);

export function buildPack(sources: Iterable<readonly [source: string, text: SourceText]>) {
  const entries = new Map<string, TextEntry>();
  const keys = new Set<string>();
  for (const [source, { en = source, zh, "pt-BR": pt }] of sources) {
    if (entries.has(source)) continue;
    const hash = entryHash(source);
    const key = isDottedKey(source) ? source : numberedKey(hash, keys);
    keys.add(key);
    entries.set(source, { key, hash, text: [en, zh, pt], tags: [] });
  }
  return {
    // The static-content network may bring newer texts; raise this with every release of texts.
    timestamp: 1769426466853,
    config: { supportHMR: true },
    language: ["en", "zh", "pt-BR"],
    textList: [...entries.values()],
  };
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
