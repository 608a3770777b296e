import { useSyncExternalStore } from "react";
import type { LookupRequest, Q18nUtils } from "./catalogue.ts";
import { type RichHandlers, type RichText, renderSpans } from "./rich.ts";
import type { SourceText } from "./source-text.ts";

/** The catalogue's lookup. `global.getText` is for texts that come from the service. */
interface BoundLookup {
  (text: SourceText | (LookupRequest & { text: SourceText })): string;
  global: Q18nUtils;
}

interface Translation {
  /** The translation of a source text or dotted key; `params` fill its {name} placeholders. */
  t: BoundLookup;
  /** The translation with its tagged spans shown by the handlers of their names. */
  rich(text: SourceText, handlers?: RichHandlers): RichText;
}

interface Binding {
  catalogue: Q18nUtils;
  subscribe(listener: () => void): () => void;
  /** The same object until the locale or the texts change, so it serves as a dependency. */
  current(): Translation;
}

let registered: Binding | undefined;

/** Registers the page's one catalogue; before the first render. */
export function setQ18n(catalogue: Q18nUtils): void {
  registered = bind(catalogue);
}

export function getQ18n(): Q18nUtils | undefined {
  return registered?.catalogue;
}

/** One subscription serves every component, and none can miss a change before it subscribes. */
function bind(catalogue: Q18nUtils): Binding {
  const listeners = new Set<() => void>();
  let translation = translate(catalogue);
  const renew = () => {
    translation = translate(catalogue);
    for (const listener of listeners) listener();
  };
  catalogue.on("LOCALE_CHANGED", renew);
  catalogue.on("MESSAGES_CHANGED", renew);
  return {
    catalogue,
    subscribe(listener) {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
    current: () => translation,
  };
}

function translate(catalogue: Q18nUtils): Translation {
  const t: BoundLookup = Object.assign(catalogue.getText.bind(catalogue), { global: catalogue });
  return { t, rich: (text, handlers) => renderSpans(t(text), handlers) };
}

/** `t` and `rich`; the component renders again when the locale or the texts change. */
export function useTranslation(): Translation {
  if (!registered) throw new Error("请先使用 setQ18n 方法设置 q18n 实例");
  return useSyncExternalStore(registered.subscribe, registered.current);
}

export function useQ18n(): { $q18n: BoundLookup } {
  return { $q18n: useTranslation().t };
}
