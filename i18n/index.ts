export type {
  CatalogueEvents,
  CatalogueOptions,
  CataloguePlugin,
  LookupRequest,
  PostFormatter,
} from "./catalogue.ts";
export { Q18nUtils } from "./catalogue.ts";
export { type DiagnosticLogger, setLogger } from "./diagnostics.ts";
export * from "./locale.ts";
export type { TextPack } from "./messages.ts";
export { builtInPack } from "./pack.ts";
export type { RichHandlers, RichText } from "./rich.ts";
export { startTexts, switchLocale, type TextSources } from "./start.ts";
export { HotUpdate, type UpdaterOptions } from "./updater.ts";
export { getQ18n, setQ18n, type Translation, useQ18n, useTranslation } from "./use-translation.ts";
