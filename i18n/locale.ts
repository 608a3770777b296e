/** Shown where the current locale has no text. */
export const DEFAULT_FALLBACL_LOCALE = "en";

/** Compared as whole codes: "pa-PK" is written left to right. */
export const DEFAULT_RTL_CODES: readonly string[] = ["ar", "ur", "pa", "ps", "sd"];

/** The cookie that keeps the user's choice of language. */
export const LOCALE_TAG = "lumora_locale";

/** The languages to choose from, each in its own words, in menu order. */
export const LanguageMap: ReadonlyMap<string, string> = new Map([
  ["en", "English"],
  ["zh", "简体中文"],
  ["pt-BR", "Português (Brasil)"],
]);

const aliases: ReadonlyMap<string, string> = new Map([
  ["zh-HK", "zh-TW"],
  ["zh-tw", "zh-TW"],
  ["ko-kr", "ko"],
  ["tr-TR", "tr"],
  ["it-CH", "it"],
  ["it-IT", "it"],
  ["vi-vn", "vi"],
  ["pt", "pt-BR"],
  ["pt-PT", "pt-BR"],
  ["pt-br", "pt-BR"],
  ["pt-HK", "pt-BR"],
  ["fil-PH", "en-PH"],
]);

const supported: ReadonlySet<string> = new Set(
  (
    "zh-TW pt-BR en-PH pa-PK zh en es tr it fr ar th ru ja ko id hi ms vi bn te mr ta ur kn gu " +
    "pa ml bh raj ps sd"
  ).split(" "),
);

/** The locale of a catalogue that is given none. */
export function getDefaultLocale(preferred?: string): string {
  const asked = preferred || browserLanguage() || "en";
  const candidate = aliases.get(asked) ?? asked;
  if (supported.has(candidate)) return candidate;
  const [language = ""] = candidate.split("-");
  return supported.has(language) ? language : "en";
}

function browserLanguage(): string {
  return typeof navigator === "undefined" ? "" : (navigator.language ?? "");
}

/** The user's locale: the kept choice, else the browser's language. */
export function getLocale(): string {
  if (typeof document === "undefined") return "en";
  const parts = `; ${document.cookie}`.split(`; ${LOCALE_TAG}=`);
  // Two cookies of the name come from two paths; neither is surely the user's choice.
  if (parts.length === 2) return parts[1]?.split(";")[0] || "en";
  const language = browserLanguage();
  if (language.startsWith("en")) return "en";
  if (language.startsWith("zh")) return "zh";
  return language || "en";
}

/** Keeps the user's choice for a year. */
export function setLocale(code: string): void {
  if (typeof document === "undefined") return;
  const expires = new Date();
  expires.setFullYear(expires.getFullYear() + 1);
  // biome-ignore lint/suspicious/noDocumentCookie: the choice must be readable again at once.
  document.cookie = `${LOCALE_TAG}=${code}; expires=${expires.toUTCString()}; path=/; SameSite=Lax`;
}
