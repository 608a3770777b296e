import type { CataloguePlugin, Q18nUtils } from "./catalogue.ts";
import { sendCdnRequestError, sendCdnRequestTimeLog, sendNoMatchedCdnLog } from "./diagnostics.ts";
import { keepPack, type Messages, withKeptPack } from "./kept-pack.ts";
import { isRecord, readPack, type TextPack } from "./messages.ts";

/** Tells where the packs live; the page publishes it in a global before the updater is made. */
export interface PackDescriptor {
  /** The packs' folder with a "/" at its end; its last two parts are project number and pack id. */
  prefix?: string;
  exists?: boolean;
  /** Together they name the kept pack in local storage. */
  tag?: string;
  id?: string;
  /** A locale code may lead to the complete address of its pack. */
  [locale: string]: unknown;
}

interface UpdaterBaseInfo {
  path: string;
  locale: string;
  url: string;
  prefix: string;
  cdnInfo: unknown;
}

interface UpdaterEvents {
  NO_MATCHED_CDN: UpdaterBaseInfo & { type: "NO_MATCHED_CDN" };
  CDN_REQUEST_ERROR: UpdaterBaseInfo & { type: "CDN_REQUEST_ERROR"; status: number };
  CDN_TIMESTAMP: UpdaterBaseInfo & {
    type: "CDN_TIMESTAMP";
    timestamp: number | undefined;
    localeTimestamp: number;
    isNew: boolean;
  };
  NETWORK_ERROR: UpdaterBaseInfo & { type: "NETWORK_ERROR"; err_msg: string };
}

export interface UpdaterOptions {
  /** Name of the global that holds the descriptor. */
  variable?: string;
  /** Hosts that are asked in turn when the first one fails. */
  fallbackCdnDomains?: readonly string[];
  events?: { [Name in keyof UpdaterEvents]?: (info: UpdaterEvents[Name]) => void };
  localStorageKey?: string;
  /** Goes past the browser's cache. */
  noCache?: boolean;
  /** Fetches even when the descriptor declares no packs. */
  forceFetch?: boolean;
  /** Seconds for which an address stays the same, so that the browser's cache can answer. */
  forceUpdateTime?: number;
  /** Receives every fetched pack instead of the catalogue. */
  customHandler?(pack: TextPack): void;
}

export const DESCRIPTOR_GLOBAL = "__HOT_UPDATE_CDN__";
const maxAge = 3600;

/** Fetches the current locale's texts at start and after every switch of language. */
export class HotUpdate implements CataloguePlugin {
  static readonly key = "cdnHotUpdate";
  readonly name = "cdnHotUpdate";
  readonly options: UpdaterOptions;
  readonly events: UpdaterOptions["events"];
  readonly fallbackCdnDomains: readonly string[];
  readonly defaultLocalStorageKey: string;
  hotupdateInfo: PackDescriptor;
  q18n: Q18nUtils | undefined;
  cdnUrl = "";
  remoteMessages: TextPack | undefined;

  constructor(options: UpdaterOptions = {}) {
    this.options = options;
    this.events = options.events;
    this.fallbackCdnDomains = options.fallbackCdnDomains ?? [];
    this.hotupdateInfo = this.#readDescriptor();
    const { tag, id } = this.hotupdateInfo;
    this.defaultLocalStorageKey = tag && id ? `${tag}-${id}` : "";
  }

  get #storageKey(): string {
    return this.options.localStorageKey || this.defaultLocalStorageKey;
  }

  get #locale(): string {
    return this.q18n?.locale ?? "";
  }

  #readDescriptor(): PackDescriptor {
    const global: unknown = Reflect.get(globalThis, this.options.variable ?? DESCRIPTOR_GLOBAL);
    return isRecord(global) ? global : {};
  }

  async initLanguage({ message }: { message: Messages }): Promise<TextPack[]> {
    return withKeptPack(message, this.#storageKey);
  }

  apply(catalogue: Q18nUtils): void {
    this.q18n = catalogue;
    void this.#refresh(this.getUrl());
    catalogue.on("LOCALE_CHANGED", (locale) => {
      console.log("监听到locale更新", locale);
      const folder = this.getUrl().replace(/[^/]*$/, "");
      void this.#refresh(folder && `${folder}${locale}.json`);
    });
  }

  async #refresh(url: string): Promise<void> {
    this.cdnUrl = url;
    console.log("cdnUrl", url);
    if (!url) {
      this.execCallback("NO_MATCHED_CDN", { ...this.getBaseInfo(), type: "NO_MATCHED_CDN" });
      sendNoMatchedCdnLog();
      return;
    }
    const pack = await this.getFresh();
    if (!pack) return;
    this.remoteMessages = pack;
    if (this.options.customHandler) {
      this.options.customHandler(pack);
      return;
    }
    this.hotUpdateUtil(pack);
    if (this.shouldUseFresh()) this.q18n?.addMessages(pack);
  }

  /** The address of the current locale's pack, or the empty text when there is none. */
  getUrl(): string {
    const locale = this.#locale;
    this.hotupdateInfo = this.#readDescriptor();
    const { prefix, exists } = this.hotupdateInfo;
    if (!exists && !this.options.forceFetch) return "";
    const ownAddress = Object.hasOwn(this.hotupdateInfo, locale) && this.hotupdateInfo[locale];
    if (typeof ownAddress === "string") return ownAddress;
    return prefix ? `${prefix}${locale}.json?t=${this.#cacheStamp(prefix)}` : "";
  }

  /** A new stamp makes a new address, which no cache on the way can answer. */
  #cacheStamp(prefix: string): number {
    const [project = "", pack = ""] = prefix.split("/").filter(Boolean).slice(-2);
    const storageKey = `language-${project}`;
    const stamps = readStamps(storageKey);
    const { noCache, forceUpdateTime = maxAge } = this.options;
    const kept = stamps.get(pack) ?? 0;
    const now = Date.now();
    if (!noCache && now - kept <= forceUpdateTime * 1000) return kept;
    try {
      localStorage.setItem(storageKey, JSON.stringify(Object.fromEntries(stamps.set(pack, now))));
    } catch (error) {
      console.warn("The text packs' cache stamp could not be kept.", error);
    }
    return now;
  }

  async getFresh(): Promise<TextPack | undefined> {
    const { cdnUrl } = this;
    if (!cdnUrl) return undefined;
    const candidates = [
      cdnUrl,
      ...this.fallbackCdnDomains.map((host) => this.replaceDomain(cdnUrl, host)),
    ];
    for (const url of candidates) {
      const start = Date.now();
      let status = 0;
      try {
        const response = await fetch(url, {
          method: "GET",
          ...(this.options.noCache && { cache: "no-cache" }),
        });
        status = response.status;
        const pack = response.ok ? readPack(await response.json()) : undefined;
        if (response.ok && !pack) throw new Error(`${url} holds no text pack`);
        if (!pack) this.#reportRefusal(url, status);
        sendCdnRequestTimeLog(url, Date.now() - start);
        if (pack) {
          this.#reportPack(pack);
          return pack;
        }
      } catch (error) {
        const err_msg = error instanceof Error ? error.message : String(error);
        this.execCallback("NETWORK_ERROR", {
          ...this.getBaseInfo(),
          type: "NETWORK_ERROR",
          err_msg,
        });
        console.error("The text pack could not be fetched.", error);
      }
      // A missing pack is missing on every host, and an unreadable one was answered all the same.
      if (status === 200 || status === 404) return undefined;
    }
    return undefined;
  }

  #reportRefusal(url: string, status: number): void {
    const type = "CDN_REQUEST_ERROR";
    this.execCallback(type, { ...this.getBaseInfo(), type, status });
    console.error(`热更新 cdn 请求失败，status 为 ${status}, url 为 ${url}`);
    sendCdnRequestError(url, status);
  }

  #reportPack({ timestamp }: TextPack): void {
    const type = "CDN_TIMESTAMP";
    const localeTimestamp = this.q18n?.messagesMeta.timestamp ?? 0;
    const isNew = (timestamp ?? 0) >= localeTimestamp;
    this.execCallback(type, {
      ...this.getBaseInfo(),
      type,
      timestamp,
      localeTimestamp,
      isNew,
    });
  }

  /** Only a pack newer than the built-in one brings better texts. */
  shouldUseFresh(): boolean {
    const builtIn = this.q18n?.messagesMeta;
    return !builtIn || (this.remoteMessages?.timestamp ?? 0) > (builtIn.timestamp ?? 0);
  }

  hotUpdateUtil(pack: TextPack): void {
    keepPack(pack, this.#storageKey);
  }

  replaceDomain(address: string, host: string): string {
    return address.replace(/\/\/[^/]*\//, () => `//${host}/`);
  }

  getBaseInfo(): UpdaterBaseInfo {
    return {
      path: location.pathname,
      locale: this.#locale,
      url: location.href,
      prefix: this.hotupdateInfo.prefix ?? "",
      cdnInfo: this.hotupdateInfo,
    };
  }

  execCallback<Name extends keyof UpdaterEvents>(name: Name, info: UpdaterEvents[Name]): void {
    this.events?.[name]?.(info);
  }

  /** The updater lives as long as the page. */
  destroy(): void {}
}

/** Pack id to the time of its latest stamp; a broken record counts as empty. */
function readStamps(storageKey: string): Map<string, number> {
  const stamps = new Map<string, number>();
  try {
    const stored: unknown = JSON.parse(localStorage.getItem(storageKey) ?? "{}");
    for (const [pack, time] of Object.entries(isRecord(stored) ? stored : {})) {
      if (typeof time === "number") stamps.set(pack, time);
    }
  } catch (error) {
    console.warn("The text packs' cache stamps could not be read.", error);
  }
  return stamps;
}
