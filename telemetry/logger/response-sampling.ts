import { attempt, pageWindow } from "../shared/page-window.ts";
import { isRecord, parseJson } from "../shared/records.ts";
import type { CommonPackage } from "./common-package.ts";

/** A collector may pause a product on a device by its answer to the first package of a page. */
export class ResponseSampling {
  /** End of the pause. */
  sendEffectiveTime?: number;
  /** Only one answer counts. */
  #isSetSamplingResult = false;
  readonly #common: CommonPackage;

  constructor(common: CommonPackage) {
    this.#common = common;
    queueMicrotask(() => attempt(() => this.#readStored()));
  }

  get isPaused(): boolean {
    return this.sendEffectiveTime !== undefined && Date.now() < this.sendEffectiveTime;
  }

  get #key(): string {
    const { app_package: app, identity_package: identity } = this.#common;
    const product = app.product_name || app.product;
    return `RESPONSE_SAMPLING_STORAGE_KEY_${product}_${identity.device_id}`;
  }

  #readStored(): void {
    const store = pageWindow().localStorage;
    const until = Number(store.getItem(this.#key));
    if (until > Date.now()) this.sendEffectiveTime = until;
    else if (until) store.removeItem(this.#key);
  }

  /** Only the page's first answer counts; a package without an answer uses up its turn. */
  hear(answer?: string): void {
    if (this.#isSetSamplingResult) return;
    this.#isSetSamplingResult = true;
    const said = answer ? parseJson(answer) : undefined;
    const seconds = isRecord(said) ? Number(said.expireSeconds) : 0;
    if (!seconds) return;
    const until = Date.now() + seconds * 1000;
    this.sendEffectiveTime = until;
    attempt(() => pageWindow().localStorage.setItem(this.#key, String(until)));
  }
}
