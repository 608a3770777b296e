export { Q18nUtils } from "./catalogue.ts";
export { setLogger } from "./diagnostics.ts";
export * from "./locale.ts";
export type { SourceText } from "./source-text.ts";
export { startTexts, switchLocale } from "./start.ts";
export { HotUpdate } from "./updater.ts";
export { getQ18n, setQ18n, useQ18n, useTranslation } from "./use-translation.ts";
