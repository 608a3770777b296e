import { md5 } from "js-md5";

/** One text in every language of its pack; an empty text counts as not translated. */
export interface TextEntry {
  key?: string;
  hash?: string;
  text: readonly string[];
  tags?: readonly string[];
}

/** Texts as they ship with the application and as the static-content network serves them. */
export interface TextPack {
  /** The pack's version: milliseconds since 1970. */
  timestamp?: number;
  config?: Readonly<Record<string, unknown>>;
  /** Position i of a locale code is the position of its text in every entry. */
  language?: readonly string[];
  textList?: readonly TextEntry[];
}

/** Locale code to lookup key (entry key or entry hash) to text. */
export type MessageTable = ReadonlyMap<string, ReadonlyMap<string, string>>;

/** The hash under which a screen's source text finds its entry. */
export function entryHash(text: string, description = ""): string {
  return md5.base64(`<<text:>>${text}<<desc:>>${description}`);
}

export function packToTable({ language = [], textList = [] }: TextPack): MessageTable {
  return new Map(
    language.map((locale, position) => {
      const texts = new Map<string, string>();
      for (const { key = "", hash = "", text } of textList) {
        const translated = text[position] ?? "";
        texts.set(key, translated);
        texts.set(hash, translated);
      }
      return [locale, texts];
    }),
  );
}

/** Later tables win where two hold the same key. */
export function mergeTables(tables: readonly MessageTable[]): MessageTable {
  const merged = new Map<string, Map<string, string>>();
  for (const table of tables) {
    for (const [locale, texts] of table) {
      const target = merged.get(locale);
      if (!target) merged.set(locale, new Map(texts));
      else for (const [key, text] of texts) target.set(key, text);
    }
  }
  return merged;
}

/** The pack in a parsed JSON value from outside, or nothing when it has another form. */
export function readPack(value: unknown): TextPack | undefined {
  if (!isRecord(value)) return undefined;
  const { timestamp, config, language, textList } = value;
  const isPack =
    (timestamp === undefined || typeof timestamp === "number") &&
    (config === undefined || isRecord(config)) &&
    (language === undefined || isTextArray(language)) &&
    (textList === undefined || (Array.isArray(textList) && textList.every(isEntry)));
  return isPack ? { timestamp, config, language, textList } : undefined;
}

function isEntry(value: unknown): value is TextEntry {
  return (
    isRecord(value) &&
    (value.key === undefined || typeof value.key === "string") &&
    (value.hash === undefined || typeof value.hash === "string") &&
    isTextArray(value.text)
  );
}

function isTextArray(value: unknown): value is string[] {
  return Array.isArray(value) && value.every((item) => typeof item === "string");
}

export function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === "object" && value !== null && !Array.isArray(value);
}
