import { mapPage, type PageMap, pageAddress, splitPageAddress } from "../../shared/address.ts";
import { pageWindow } from "../../shared/page-window.ts";
import type { Sondrel, SondrelPlugin } from "../sondrel.ts";

type PageAction = "enter" | "leave" | "visible" | "hidden";

/** Whether a page view is reported. */
type AutoPVFilter = (address: string, page: string | null, action: PageAction) => unknown;

interface AutoPVOptions {
  autoPVFilter?: AutoPVFilter;
}

/** The page that is being left is hidden too, which is no page view of its own. */
let isUnloading = false;

/** The name and parameters by which a page is compared with the logger's current one. */
export function mapPageUrl({ url }: { url: string }, urlMap?: PageMap) {
  const split = splitPageAddress(url);
  const { page = split.page, params = split.params } = mapPage(urlMap, url, split);
  return { page, params };
}

/** Reports page views by itself: entering, leaving, hiding and showing again. */
export class AutoPV implements SondrelPlugin {
  static readonly key = "autoPV";
  sondrel?: Sondrel;
  /** When the page was entered or shown last. */
  beginTime = Date.now();
  readonly autoPVFilter: AutoPVFilter;
  readonly #pushState = globalThis.history?.pushState;
  readonly #replaceState = globalThis.history?.replaceState;
  #changeEvent = "hashchange";

  /** Takes the logger first, or a filter, or options; options may also come second. */
  constructor(first?: Sondrel | AutoPVFilter | AutoPVOptions, second?: AutoPVOptions) {
    const firstFilter = first && "autoPVFilter" in first ? first.autoPVFilter : first;
    const filter = second?.autoPVFilter ?? firstFilter;
    this.autoPVFilter = typeof filter === "function" ? filter : () => true;
    if (globalThis.history) {
      history.pushState = this.proxyPushState;
      history.replaceState = this.proxyReplaceState;
    }
    if (first && "collect" in first) this.apply(first);
  }

  apply(logger: Sondrel): void {
    if (!globalThis.window || typeof logger?.sendImmediately !== "function") return;
    this.sondrel = logger;
    if (this.#allows("enter", null)) this.#send("enter");
    this.#changeEvent = logger.Utils.ua.supportsPushState() ? "popstate" : "hashchange";
    window.addEventListener(this.#changeEvent, this.urlChange);
    document.addEventListener("visibilitychange", this.visibilityChange);
  }

  destroy(): void {
    if (!globalThis.window) return;
    window.removeEventListener(this.#changeEvent, this.urlChange);
    document.removeEventListener("visibilitychange", this.visibilityChange);
    history.pushState = this.#pushState;
    history.replaceState = this.#replaceState;
    this.sondrel = undefined;
  }

  #allows(action: PageAction, page: string | null): boolean {
    return Boolean(this.autoPVFilter(pageAddress(), page, action));
  }

  #send(type: PageAction, beginTime?: number): void {
    this.sondrel?.sendImmediately("PV", { type, beginTime, auto: true });
  }

  readonly proxyPushState = (...entry: Parameters<History["pushState"]>): void => {
    this.urlChange();
    this.#pushState.apply(history, entry);
  };

  readonly proxyReplaceState = (...entry: Parameters<History["replaceState"]>): void => {
    this.urlChange();
    this.#replaceState.apply(history, entry);
  };

  /** By the time of the timer the history has its new address. */
  readonly urlChange = (): void => {
    if (this.sondrel) pageWindow().setTimeout(() => this.#followAddress(), 0);
  };

  #followAddress(): void {
    const { sondrel } = this;
    if (!sondrel) return;
    const { page, params } = mapPageUrl({ url: pageAddress() }, sondrel.logConfig.urlMap);
    const current = sondrel.currentUrlPackage;
    if (page && page === current.page) {
      current.update(page, params);
      return;
    }
    if (this.#allows("leave", current.page)) this.#send("leave", this.beginTime);
    if (!this.#allows("enter", current.page)) return;
    sondrel.updateReferUrlPackage();
    sondrel.updateCurrentUrlPackage();
    this.beginTime = Date.now();
    this.#send("enter");
  }

  readonly visibilityChange = (): void => {
    const state = document.visibilityState;
    if (state === "visible") isUnloading = false;
    if (!this.sondrel || isUnloading || !this.#allows(state, null)) return;
    if (state === "visible") this.beginTime = Date.now();
    this.#send(state, this.beginTime);
  };

  readonly beforeUnload = (): void => {
    isUnloading = true;
    if (this.sondrel && this.#allows("leave", null)) this.#send("leave", this.beginTime);
  };
}
