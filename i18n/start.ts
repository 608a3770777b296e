import { Q18nUtils } from "./catalogue.ts";
import { getLocale, setLocale } from "./locale.ts";
import { builtInPack } from "./pack.ts";
import { DESCRIPTOR_GLOBAL, HotUpdate, type PackDescriptor } from "./updater.ts";
import { getQ18n, setQ18n } from "./use-translation.ts";

interface TextSources {
  /** Address of the folder that serves newer packs, with a "/" at its end. */
  packFolder: string;
  /** Hosts that serve the same folder when the first one fails. */
  fallbackHosts?: readonly string[];
}

/**
 * Makes the page's catalogue in the user's language; before the first render. Without sources, as
 * in tests, only the built-in texts are shown.
 */
export function startTexts(sources?: TextSources): Q18nUtils {
  if (sources) {
    const descriptor: PackDescriptor = { prefix: sources.packFolder, exists: true };
    Reflect.set(globalThis, DESCRIPTOR_GLOBAL, descriptor);
  }
  const catalogue = new Q18nUtils({
    locale: getLocale(),
    messages: builtInPack,
    plugins: sources ? [new HotUpdate({ fallbackCdnDomains: sources.fallbackHosts })] : [],
  });
  setQ18n(catalogue);
  return catalogue;
}

/** Shows every text in another language at once, and in later starts. */
export function switchLocale(code: string): void {
  getQ18n()?.changeLocale(code);
  setLocale(code);
}
