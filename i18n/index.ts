export { getLocale, LanguageMap, setLocale } from "./locale.ts";
export type { SourceText } from "./source-text.ts";
export { startTexts, switchLocale } from "./start.ts";
export { getQ18n, useTranslation } from "./use-translation.ts";
