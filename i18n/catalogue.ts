import { EventEmitter } from "eventemitter3";
import {
  type CommonParams,
  sendFallbackLog,
  sendInitialTimeLog,
  sendMissingLog,
  sendTransformTimeLog,
  setMeta,
} from "./diagnostics.ts";
import { asList, keepPack, type Messages, withKeptPack } from "./kept-pack.ts";
import { DEFAULT_FALLBACL_LOCALE, DEFAULT_RTL_CODES, getDefaultLocale } from "./locale.ts";
import {
  entryHash,
  type MessageTable,
  mergeTables,
  packToTable,
  type TextPack,
} from "./messages.ts";

/** What one lookup asks for. */
export interface LookupRequest {
  /** An entry key. */
  id?: string;
  /** The source text as the screen writes it, or a dotted key. */
  text?: string;
  /** Tells apart equal source texts that need different translations. */
  desc?: string;
  /** Fill the text's {name} placeholders. */
  params?: Readonly<Record<string, string | number>>;
  locale?: string;
  fallbackLocale?: string;
}

interface CatalogueEvents {
  MESSAGES_CHANGED: [messages: MessageTable];
  LOCALE_CHANGED: [locale: string];
  FALLBACK_LOCALE_CHANGED: [locale: string];
}

/** Runs over every text that was found. */
interface PostFormatter {
  name?: string;
  interpolate?(text: string): string | undefined;
}

export interface CataloguePlugin {
  key?: string;
  name?: string;
  /** The catalogue that the plugin was applied to. */
  q18n?: Q18nUtils | undefined;
  apply?(catalogue: Q18nUtils): void | Promise<void>;
  initLanguage?(options: { message: Messages }): Promise<readonly TextPack[]>;
}

interface CatalogueOptions {
  locale?: string;
  fallbackLocale?: string;
  /** A missing text raises no warning. */
  ignoreMissing?: boolean;
  /** In a list, later packs override earlier ones. */
  messages?: Messages;
  plugins?: readonly CataloguePlugin[];
  formatter?: readonly PostFormatter[];
  events?: {
    [Name in keyof CatalogueEvents]?: ((...payload: CatalogueEvents[Name]) => void) | undefined;
  };
  rtl?: {
    handler?(locale: string): boolean;
    codes?: readonly string[];
    watcher?: { on?(): void; off?(): void };
  };
}

const UPDATER_NAME = "cdnHotUpdate";

/** Source texts that arrive from the service go through lookups too, so the memory has a bound. */
const MAX_KEPT_HASHES = 5000;

let givenPluginKeys = 0;

/** The texts of every language of the loaded packs, and the locale that is shown. */
export class Q18nUtils extends EventEmitter<CatalogueEvents> {
  readonly options: CatalogueOptions;
  locale: string;
  fallbackLocale: string;
  ignoreMissing: boolean;
  messagesMeta: Pick<TextPack, "config" | "timestamp"> = {};
  formatter: readonly PostFormatter[];
  readonly plugins: Record<string, CataloguePlugin> = {};
  hasHotupdate = false;
  readonly sdkInfo = { name: "q18n", version: "1.0.0" };

  static #storageKey = "";
  #messages: MessageTable;
  readonly #hashes = new Map<string, string>();

  constructor(options: CatalogueOptions = {}) {
    super();
    const start = Date.now();
    const messages = options.messages ?? {};
    this.options = { ...options, messages };
    this.locale = options.locale ?? getDefaultLocale();
    this.fallbackLocale = options.fallbackLocale ?? DEFAULT_FALLBACL_LOCALE;
    this.ignoreMissing = options.ignoreMissing ?? false;

    for (const plugin of options.plugins ?? []) {
      if (plugin.name === UPDATER_NAME) void this.#takeKeptPack(plugin, messages);
    }
    this.#messages = this.processMessages(messages);
    this.extractMeta(messages);
    this.formatter = options.formatter ?? [];
    for (const plugin of options.plugins ?? []) if (plugin.apply) this.use(plugin);

    const { MESSAGES_CHANGED, LOCALE_CHANGED, FALLBACK_LOCALE_CHANGED } = options.events ?? {};
    if (MESSAGES_CHANGED) this.on("MESSAGES_CHANGED", MESSAGES_CHANGED);
    if (LOCALE_CHANGED) this.on("LOCALE_CHANGED", LOCALE_CHANGED);
    if (FALLBACK_LOCALE_CHANGED) this.on("FALLBACK_LOCALE_CHANGED", FALLBACK_LOCALE_CHANGED);

    this.handleRtl();
    setMeta({
      sdkInfo: this.sdkInfo,
      locale: this.locale,
      fallbackLocale: this.fallbackLocale,
    });
    sendInitialTimeLog(Date.now() - start);
  }

  async #takeKeptPack(updater: CataloguePlugin, messages: Messages): Promise<void> {
    try {
      const packs = await updater.initLanguage?.({ message: messages });
      if (!packs) return;
      this.messages = this.processMessages(packs);
      setTimeout(() => {
        this.hasHotupdate = true;
      }, 0);
    } catch (error) {
      console.error("The kept text pack could not be read.", error);
    }
  }

  get messages(): MessageTable {
    return this.#messages;
  }

  set messages(table: MessageTable) {
    this.#messages = table;
    this.emit("MESSAGES_CHANGED", table);
  }

  get isRtl(): boolean {
    return this.getIsRtl();
  }

  /** The text for a source text, a dotted key or a whole request, with its parameters filled in. */
  getText(textOrRequest?: string | LookupRequest, request?: LookupRequest): string {
    const asked: LookupRequest =
      typeof textOrRequest === "string"
        ? { ...request, text: textOrRequest }
        : (textOrRequest ?? {});
    const { id = "", text = "", desc = "", params = {} } = asked;
    const found =
      this.getLangByKeyOrText(id, asked) ||
      this.getLangByKeyOrText(this.genHash(asked), asked) ||
      this.getLangByKeyOrText(text, asked);
    if (found) return this.postFormatter(found);

    if (!this.ignoreMissing) {
      console.warn(`通过 key: ${id}, text: ${text}, desc: ${desc} 无法查询到文案，请检查`);
      sendMissingLog(asked, this.genCommonParams());
    }
    return this.injectParams(id || text, params);
  }

  getLangByKeyOrText(key: string, request: LookupRequest = {}): string {
    if (!key) return "";
    const { locale = this.locale, fallbackLocale = this.fallbackLocale, params } = request;
    let text = this.#messages.get(locale)?.get(key);
    if (!text) {
      text = this.#messages.get(fallbackLocale)?.get(key);
      if (!text) return "";
      sendFallbackLog(request);
    }
    return params ? this.injectParams(text, params) : text;
  }

  /** Every text on the screen is looked up again at every render, so its hash is kept. */
  genHash({ text = "", desc = "" }: LookupRequest): string {
    if (desc) return entryHash(text, desc);
    const kept = this.#hashes.get(text);
    if (kept) return kept;
    const hash = entryHash(text);
    if (this.#hashes.size >= MAX_KEPT_HASHES) this.#hashes.clear();
    this.#hashes.set(text, hash);
    return hash;
  }

  injectParams(text: string, params: Readonly<Record<string, string | number>>): string {
    let filled = text;
    for (const [name, value] of Object.entries(params)) {
      // A function, because a plain replacement would read "$&" inside the value as a pattern.
      const insert = () => String(value);
      filled = filled
        .replaceAll(`\${${name}}`, insert)
        .replaceAll(`{${name}}$`, insert)
        .replaceAll(`{${name}}`, insert);
    }
    return filled;
  }

  postFormatter(text: string): string {
    let formatted = text;
    for (const formatter of this.formatter) {
      if (!formatter.interpolate) continue;
      formatted = formatter.interpolate(formatted) ?? "";
      if (!formatted) {
        const name = formatter.name ?? "unknown formatter";
        console.warn(`[q18n formatter warning]: ${name} formatter 的返回值为空， 请检查是否有错误`);
      }
    }
    return formatted;
  }

  addMessages(pack: TextPack): void {
    this.messages = mergeTables([this.#messages, packToTable(pack)]);
  }

  processMessages(messages: Messages): MessageTable {
    const start = Date.now();
    const packs = asList(messages);
    const tables = packs.map(packToTable);
    const count = packs.reduce((sum, { textList = [] }) => sum + textList.length, 0);
    try {
      sendTransformTimeLog(Date.now() - start, count);
    } catch (error) {
      console.warn("The text catalogue could not report its conversion time.", error);
    }
    return mergeTables(tables);
  }

  baseTransformMessages(pack: TextPack): MessageTable {
    return packToTable(pack);
  }

  baseMergeMessagesObj(tables: readonly MessageTable[]): MessageTable {
    return mergeTables(tables);
  }

  extractMeta(messages: Messages): void {
    const { config, timestamp } = asList(messages)[0] ?? {};
    this.messagesMeta = { config, timestamp };
  }

  changeLocale(code: string): void {
    this.locale = code;
    this.emit("LOCALE_CHANGED", code);
    this.handleRtl();
  }

  changeFallbackLocale(code: string): void {
    this.fallbackLocale = code;
    this.emit("FALLBACK_LOCALE_CHANGED", code);
  }

  use(plugin: CataloguePlugin | undefined): void {
    if (!plugin) return;
    const key = plugin.key ?? classKey(plugin) ?? `plugin_auto_key_${givenPluginKeys++}`;
    if (plugin.apply && plugin.q18n !== this) void plugin.apply(this);
    this.plugins[key] = plugin;
  }

  handleRtl(): void {
    const watcher = this.options.rtl?.watcher;
    if (!watcher) return;
    if (this.isRtl) watcher.on?.();
    else watcher.off?.();
  }

  getIsRtl(): boolean {
    const { handler, codes = [] } = this.options.rtl ?? {};
    if (handler) return handler(this.locale);
    return DEFAULT_RTL_CODES.includes(this.locale) || codes.includes(this.locale);
  }

  genCommonParams(): CommonParams {
    const { plugins } = this.options;
    return {
      ...(plugins && { pulgins: plugins.map(({ name }) => ({ name })) }),
      hasHotupdate: this.hasHotupdate,
    };
  }

  /** With `hotUpdateUtil`, for hosts that fetch and keep a pack themselves. */
  static initLanguage(
    { localStorageKey, message }: { localStorageKey: string; message: Messages } = {
      localStorageKey: "LOCALE_KEY",
      message: {},
    },
  ): TextPack[] {
    Q18nUtils.#storageKey = localStorageKey;
    return withKeptPack(message, localStorageKey);
  }

  static hotUpdateUtil(pack: TextPack): void {
    keepPack(pack, Q18nUtils.#storageKey);
  }
}

function classKey(plugin: CataloguePlugin): string | undefined {
  const key: unknown = Reflect.get(plugin.constructor, "key");
  return typeof key === "string" ? key : undefined;
}
