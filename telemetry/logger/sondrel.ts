/*
 * Takes event reports from page code, turns each into a log record and hands it to an HTTP
 * transport that batches and sends it. Both `collect` and `sendImmediately` normalise their
 * arguments and meet in `send`, which tells the "event" listeners and then decides whether the
 * record may leave. The base class tracks the current and the referring page, which `generateLog`
 * writes into records; a PV report moves the current page first. Session id, sampling draw and
 * unload flag live in `pageState`, outside the single logger. Loading the module also publishes
 * the class.
 */
import { type PageMap, pageAddress } from "../shared/address.ts";
import { getCookie, parseCookieString, setCookie } from "../shared/cookies.ts";
import { LoggerEmitter } from "../shared/emitter.ts";
import { getDefaultQpn, isHostApp } from "../shared/environment.ts";
import { getDeviceId, newId, resolveSessionId } from "../shared/identity.ts";
import { pageState } from "../shared/page-state.ts";
import { pageWindow } from "../shared/page-window.ts";
import { type Fields, isRecord } from "../shared/records.ts";
import { parseUserAgent } from "../shared/user-agent.ts";
import { askHost, hasBridge, PirelTools } from "./bridge.ts";
import { LOGGER_VERSION, WebCommonPackage } from "./common-package.ts";
import { normalizeCollectArgs, type ReportOptions } from "./events.ts";
import { HttpLogTransport } from "./http-transport.ts";
import type { LogConfig } from "./log-config.ts";
import type { Completion, LogPackage } from "./log-package.ts";
import { type PageInput, PageUrlPackage, type UrlPackageJson } from "./page.ts";
import { buildLogRecord, type LogRecord, type RecordInput } from "./record.ts";
import { publishLogger, registry } from "./registry.ts";
import { sendLogData } from "./send.ts";

/** Common fields of every log, by the names of the common package. */
export type CommonFields = Fields;

/** Given to the listeners of "event". */
export interface LoggedEvent {
  type: string;
  action?: string;
  /**
   * The same object that `send` afterwards passes to the transport, not a copy.
   */
  log: LogRecord;
}

/** Something that a logger carries along. Its key stands on it or on its class. */
export interface SondrelPlugin {
  key?: string;
  /**
   * The logger that the plugin already belongs to; `addPluginInstance` then leaves out `apply`.
   */
  sondrel?: Sondrel;
  apply?(logger: Sondrel): void;
  destroy?(): void;
  /**
   * Runs after the transport has drained, so a record reported here leaves at once instead of
   * waiting for a batch.
   */
  beforeUnload?(event: Event): void;
}

/**
 * The static key lets `plug` refuse a duplicate before it constructs anything. Options are typed
 * `never` so that constructors with any options type fit; `plug` takes the real type from the
 * class.
 */
export interface SondrelPluginClass {
  key: string;
  new (logger: Sondrel, options?: never): SondrelPlugin;
}

export interface SondrelConfig extends LogConfig {
  /**
   * Entries without an `apply` method are skipped by `addPlugins`.
   */
  plugins?: readonly SondrelPlugin[];
}

/** Their elements belong to no page, so none can be the wrong one. */
const LogEventType = new Set([
  "PV",
  "CUSTOM",
  "VANTREL",
  "CUSTOM_EVENT",
  "VIDEO",
  "LAUNCH_EVENT",
  "HEART_BEAT_EVENT",
  "APP_USAGE_STAT_EVENT",
  "EXCEPTION_EVENT",
  "DEVICE_STAT_EVENT",
]);

/** One leaving of the page fires "pagehide" and "beforeunload"; both lie within this time. */
const UNLOAD_TIME = 2000;

interface CurrentPage extends PageInput {
  /** Begins a new visit also of the same page. */
  force?: boolean;
}

/** The members that every kind of event logger has. */
export class BaseEventLogger extends LoggerEmitter<[LoggedEvent]> {
  /** The first of the page. */
  static __instance?: BaseEventLogger;
  static _classId?: number;

  readonly version = LOGGER_VERSION;
  readonly plugins = new Map<string, SondrelPlugin>();
  readonly baseOption: CommonFields;
  readonly logConfig: SondrelConfig;
  /**
   * Replaced by a new object when another page begins, but changed in place when the same page
   * only gains parameters.
   */
  currentUrlPackage: PageUrlPackage;
  referUrlPackage?: PageUrlPackage;

  constructor(logConfig: SondrelConfig = {}, baseOption: CommonFields = {}) {
    super();
    // A copy, because `presetBaseOption` later fills in and deletes fields that the caller's own
    // object should keep as they were.
    this.baseOption = { ...baseOption };
    // The caller's values are spread last and win, even an explicit undefined: `sampleRate:
    // undefined` removes the default of 1 and leaves `sampled` undefined, which counts as sampled
    // in.
    this.logConfig = {
      env: "production",
      proto: "v3",
      timeout: 30_000,
      wait: 1000,
      maxBatchLength: 50,
      sampleRate: 1,
      pirel: pageWindow().pirel,
      forbidV2HttpUrlPage: true,
      ...logConfig,
    };
    this.currentUrlPackage = this.#buildPage(pageAddress());
    const { referer } = this.logConfig;
    const { referrer } = pageWindow().document;
    // A configured referer goes before the one that the browser reports.
    if (referer) this.updateReferUrlPackage(referer.value, referer.type);
    else if (referrer) this.updateReferUrlPackage(referrer);
    BaseEventLogger.__instance ??= this;
  }

  #buildPage(page: string | PageInput, type?: string): PageUrlPackage {
    const { urlMap, attachUrl }: { urlMap?: PageMap; attachUrl?: boolean } = this.logConfig;
    const built = new PageUrlPackage(page, type, urlMap);
    if (attachUrl) built.attachUrl();
    return built;
  }

  /** An address begins a new visit; a record of the same page only adds its parameters. */
  updateCurrentUrlPackage(page: string | CurrentPage = pageAddress(), type?: string): void {
    // With "HOME" as current page, `{ page: "HOME", params: { tab: 1 } }` updates the existing
    // package, while `{ page: "LIST" }` falls through and builds a new one. A record without a
    // page name means the current page.
    if (typeof page !== "string" && !page.force) {
      const { page: name = this.currentUrlPackage.page, params = {} } = page;
      if (name === this.currentUrlPackage.page) {
        this.currentUrlPackage.update(name, params);
        return;
      }
    }
    this.currentUrlPackage = this.#buildPage(page, type);
  }

  /**
   * Without arguments the current page becomes the referring one. The package is kept by
   * reference, so call this before `updateCurrentUrlPackage`: that puts a new object in place for
   * a new page and leaves the old one here.
   */
  updateReferUrlPackage(
    page: string | PageInput | PageUrlPackage = this.currentUrlPackage,
    type?: string,
  ): void {
    this.referUrlPackage =
      page instanceof PageUrlPackage ? page : new PageUrlPackage(page, type, this.logConfig.urlMap);
  }
}

/** The page's event logger: turns reports into records and hands them to its transport. */
export class Sondrel extends BaseEventLogger {
  static readonly Logger = HttpLogTransport;

  readonly isBridge: boolean;
  readonly isV2: boolean;
  readonly sampled?: boolean;
  readonly commonPackage: WebCommonPackage;
  readonly logger: HttpLogTransport;
  _silenced = false;

  /**
   * The order matters: the common fields must be complete before the common package is built from
   * them, the transport needs that package, and plugins are applied last so that they get a logger
   * that can already send.
   */
  constructor(logConfig: SondrelConfig = {}, baseOption: CommonFields = {}) {
    super(logConfig, baseOption);
    // Looks at the `pirel` that the caller passed, not at the merged configuration, where the
    // page's own `pirel` is the default.
    this.isBridge = Boolean(this.logConfig.bridgeMode && logConfig.pirel && hasBridge());
    this.logConfig.isBridge = this.isBridge;
    pageState.sessionId = resolveSessionId(this.baseOption.session_id);
    this.isV2 = this.logConfig.proto === "v2";
    this.sampled = this.#drawSample();
    this.presetBaseOption();
    this.commonPackage = new WebCommonPackage(this.baseOption);
    this.logger = new HttpLogTransport(this.logConfig, this.commonPackage);
    this.initPirel();
    this.addPlugins();
    // `beforeUnload` is an arrow function held in a field, so `destroy` can remove the very same
    // reference.
    pageWindow().addEventListener("pagehide", this.beforeUnload);
    pageWindow().addEventListener("beforeunload", this.beforeUnload);
    if (!registry.instances?.includes(this)) registry.instances?.push(this);
    // A logger made after the whole registry was silenced starts silent too.
    if (registry._silenced) this.silence(true);
  }

  /**
   * Runs once per logger, so its events are sampled in or out together. With a `sampleRate` of
   * 0.1, a draw of 0.07 is in and one of 0.25 is out; a rate that isn't a number compares as
   * false. A `sampleRateFn` overrides the rate.
   */
  #drawSample(): boolean | undefined {
    const { sampleRate, sampleRateFn } = this.logConfig;
    if (typeof sampleRateFn === "function") return Boolean(sampleRateFn());
    return sampleRate === undefined ? undefined : pageState.samplingDraw < Number(sampleRate);
  }

  /** Completes the common fields, and says what is missing. */
  presetBaseOption(): void {
    // In bridge mode the fields are neither checked nor filled in here.
    if (this.isBridge) return;
    const common = this.baseOption;
    if (this.isV2) {
      if (typeof common.product !== "number")
        console.error("[error 101]", "请设置有效的 product 值，值类型为 number!");
      // Runs whether or not the check above complained, since that `if` covers only the message.
      // Each protocol keeps just its own product field.
      delete common.product_name;
    } else {
      if (typeof common.product_name !== "string" || common.product_name === "")
        console.error("[error 100]", "请设置有效的 product_name 值，值类型为 string!");
      delete common.product;
    }
    // An empty string counts as missing here, so the cookies are asked for that too, `userId`
    // first.
    common.user_id ||= getCookie("userId") || getCookie("userName");
    if (!common.user_id)
      console.warn(
        "[warn 102]",
        "user_id 为空，请确定是否传入，如果是异步通过 updateCommonPackage 接口传入，可以忽略该提示!",
      );
    common.device_id ||= getDeviceId();
    if (!common.device_id) console.error("[error 103]", "device_id 为空，请设置有效的设备 id!");
    if (!common.global_id && isHostApp()) common.global_id = getCookie("egid") || "";
  }

  /** Starts the native bridge, where a host application has one. */
  initPirel(): void {
    const { pirel } = this;
    if (!pirel || !hasBridge()) return;
    // A function is used as it is. An object is wrapped so that its `invoke` runs with the object
    // as `this` and callers get a promise, even where `invoke` is absent.
    pageState.invokeBridge =
      typeof pirel === "function" ? pirel : (...call) => Promise.resolve(pirel.invoke?.(...call));
    const { device_package, identity_package, app_package } = this.commonPackage;
    // The answers come later and change the common package in place, so packages built before then
    // go out without them. The host's device id replaces the one known here, but its user id only
    // fills an empty one.
    void askHost("system.getDeviceInfo").then(({ mod }) => {
      if (mod) device_package.model = mod;
    });
    void askHost("system.getAppInfo").then(({ did, userId, appver }) => {
      if (did) identity_package.device_id = did;
      identity_package.user_id ||= userId;
      if (appver) app_package.version_name = appver;
    });
  }

  /**
   * Reports an event with the next batch: its kind, then name, parameters and content, or one record
   * with all of them.
   */
  collect(type: string, event?: string | ReportOptions, params?: unknown, content?: unknown): void {
    this.send(...normalizeCollectArgs(type, event, params, content), false);
  }

  /** For events that can't wait for the next batch. */
  sendImmediately(...event: Parameters<Sondrel["collect"]>): void {
    // The record goes to the transport's microtask queue, whose flush also takes along what waits
    // for the next batch.
    this.send(...normalizeCollectArgs(...event), true);
  }

  send(type: string, options: ReportOptions, immediate = false): void {
    // A silenced logger doesn't even tell its listeners.
    if (this._silenced) return;
    this.#warnOfWrongPage(type, options);
    const log = this.generateLog(type, options);
    // Comes before the checks below, so listeners also hear of events that sampling or the page
    // rule then keeps from being sent.
    this.emit("event", { type, action: options.action, log });
    // These records pass by the page rule, the sampling and the queues.
    if (type === "VANTREL") {
      this.logger.sendVantrel(log, options.serviceName);
      return;
    }
    const { page } = this.currentUrlPackage;
    if (this.isV2 && this.logConfig.forbidV2HttpUrlPage && /^(https?:)?\/\//.test(page)) {
      console.error("[error 108]", `请注意当前埋点页面信息为 ${page}，不符合规范，上报失败！`);
      return;
    }
    const callback = typeof options.callback === "function" ? options.callback : undefined;
    if (this.isSendSampled) this.logger.send(log, immediate, callback);
  }

  /**
   * Only warns; the event goes on. Nothing is said when either page is unknown.
   */
  #warnOfWrongPage(type: string, { page, action }: ReportOptions): void {
    const current = this.currentUrlPackage.page;
    if (LogEventType.has(type) || !page || !current || page === current) return;
    console.warn(
      `埋点警告：${type} 事件，${action} 元素的所属页面(${page})和运行时页面(${current})不匹配，可能导致埋点丢失！！`,
    );
  }

  /** @param type in upper case */
  generateLog(type: string, options: ReportOptions): LogRecord {
    const { isV2 } = this;
    const { contentPackage: content, action: name } = options;
    // Text and undefined pass unchanged; other content becomes JSON text, such as `{ a: 1 }` to
    // '{"a":1}'.
    const contentPackage =
      typeof content === "string" || content === undefined ? content : JSON.stringify(content);
    if (type === "VANTREL")
      return buildLogRecord(type, toInput({ ...options, contentPackage }), isV2);
    // Must come before `pages` is put together, or the record would carry the page that was left.
    if (type === "PV") this.#showPage(options);
    const pages = {
      currentUrlPackage: this.#ownPage(type, options) ?? this.currentUrlPackage.toJSON(),
      referUrlPackage: this.referUrlPackage?.toJSON(),
      contentPackage,
    };
    // Spread first in the cases below, so that the pages and the content as text win over fields
    // of the same name.
    const input = toInput(options);
    switch (type) {
      case "PV":
        return buildLogRecord(type, { ...input, ...pages }, isV2);
      case "SHOW":
        return buildLogRecord(type, { ...input, name, ...pages }, isV2);
      case "VIDEO":
        // The whole options object becomes the parameters, and the type serves as the name.
        return buildLogRecord(type, { params: options, name: type, ...pages }, isV2);
      case "CUSTOM":
      // Both kinds are written as "CUSTOM", with the option's key as the name and its value as the
      // parameters.
      case "CUSTOM_EVENT": {
        const event = { params: options.value, name: options.key };
        return buildLogRecord("CUSTOM", { ...input, ...event, ...pages }, isV2);
      }
      default:
        return buildLogRecord(type, { ...input, taskType: options.type, name, ...pages }, isV2);
    }
  }

  #showPage(options: ReportOptions): void {
    // Written into the caller's options on purpose of order: `generateLog` reads them again
    // afterwards, so the record shows "enter" too.
    options.type ??= "enter";
    const { type, page } = options;
    const params = isRecord(options.params) ? options.params : undefined;
    // Entering a named page may begin a new visit; any other type, or no page name, only adds to
    // the current package.
    if (type === "enter" && page) this.updateCurrentUrlPackage({ page, params });
    else this.currentUrlPackage.update(page, params);
  }

  /**
   * Lets an event name a page other than the current one, without moving the logger there. A
   * missing identity gets a new id, and the page type still comes from the current page.
   */
  #ownPage(type: string, { urlPage }: ReportOptions): UrlPackageJson | undefined {
    if (type === "PV" || !urlPage?.page) return undefined;
    const { page, identity = newId(), params } = urlPage;
    // An object such as `{ step: 2 }` becomes '{"step":2}'; values that are neither object nor
    // text end as an empty string.
    const asText = typeof params === "object" && params !== null ? JSON.stringify(params) : "";
    return {
      page,
      identity,
      params: typeof params === "string" ? params : asText,
      page_type: this.currentUrlPackage.page_type,
    };
  }

  /** Later events carry these fields too, and those that still wait. */
  updateCommonPackage(fields: unknown): void {
    this.commonPackage.update(fields);
  }

  updateBase(fields: unknown): void {
    this.updateCommonPackage(fields);
  }

  plug<Class extends SondrelPluginClass>(
    Plugin: Class,
    options?: ConstructorParameters<Class>[1],
  ): void {
    if (this.plugins.has(Plugin.key)) console.error("[code 301]", `${Plugin.key} 插件重复加载！`);
    else this.addPluginInstance(new Plugin(this, options));
  }

  /** A plugin of the same key is replaced and goes on by itself. */
  addPluginInstance(plugin?: SondrelPlugin): void {
    if (!plugin) return;
    const classKey: unknown = Reflect.get(plugin.constructor, "key");
    const key = plugin.key || (typeof classKey === "string" && classKey);
    // A plugin that already took this logger, for example in its constructor, isn't applied a
    // second time.
    if (typeof plugin.apply === "function" && plugin.sondrel !== this) plugin.apply(this);
    // Without any key the counter supplies one: at 4 the plugin is stored as "plugin_auto_key_4"
    // and the counter moves to 5.
    this.plugins.set(key || `plugin_auto_key_${pageState.autoPluginKeys++}`, plugin);
  }

  addPlugins(): void {
    for (const plugin of this.logConfig.plugins ?? [])
      if (typeof plugin?.apply === "function") this.addPluginInstance(plugin);
  }

  unplug(key: string): void {
    this.plugins.get(key)?.destroy?.();
    this.plugins.delete(key);
  }

  unplugAll(): void {
    // `unplug` deletes while the keys are being walked, which a Map's iterator allows.
    for (const key of this.plugins.keys()) this.unplug(key);
  }

  /**
   * Can be passed around without its logger. It drops its arguments, so an event object never
   * reaches the transport as a completion callback.
   */
  readonly flush = (): void => this.logger.flush();

  /**
   * Goes past the queues, the sampling and the silencing, and a package that fails here isn't kept
   * for another attempt.
   */
  sendPackage(logPackage: LogPackage, completion?: Completion): void {
    this.logger.sendPackage(logPackage, completion);
  }

  /**
   * Stops new events only; records already queued still leave.
   */
  silence(flag: boolean): void {
    this._silenced = flag;
  }

  /** What waits still leaves in its time. */
  destroy(): void {
    this.unplugAll();
    pageWindow().removeEventListener("pagehide", this.beforeUnload);
    pageWindow().removeEventListener("beforeunload", this.beforeUnload);
    const at = registry.instances?.indexOf(this) ?? -1;
    // The check is needed because `splice(-1, 1)` would remove the last logger of the list.
    if (at >= 0) registry.instances?.splice(at, 1);
  }

  readonly beforeUnload = (event: Event): void => {
    if (pageState.hasDrained) return;
    // Drains before the plugins run, so that what they report meanwhile finds the transport in its
    // send-at-once state.
    this.logger.drain();
    for (const plugin of this.plugins.values()) plugin.beforeUnload?.(event);
    pageState.hasDrained = true;
    // The page may live on after these events, so a later leaving must be able to drain again.
    pageWindow().setTimeout(() => {
      pageState.hasDrained = false;
    }, UNLOAD_TIME);
  };

  get sessionId(): string {
    return pageState.sessionId;
  }

  get isSendSampled(): boolean {
    // An undefined `sampled` counts as in, and debug mode sends everything.
    return this.sampled !== false || this.logger.isDebug;
  }

  get pirel() {
    // Read from the page at each call, so a bridge that appears after construction is found as
    // well.
    const { VQPirel, pirel } = pageWindow();
    return this.logConfig.pirel || VQPirel || pirel;
  }

  /** The logger's tools, for plugins and other callers. */
  get Utils() {
    return {
      pirel: hasBridge() && this.pirel ? PirelTools : null,
      cookie: { getCookie, setCookie, parseCookieString },
      ua: { supportsPushState, getUAInfo: parseUserAgent, getDefaultQpn },
      io: { sendData: sendLogData },
    };
  }
}

/** A content that isn't text yet is replaced by the caller. */
function toInput({ contentPackage, ...options }: ReportOptions): RecordInput {
  return typeof contentPackage === "string" ? { ...options, contentPackage } : options;
}

/** Old Android browsers have the function, and it does nothing. */
function supportsPushState(): boolean {
  const { userAgent } = pageWindow().navigator;
  // "Android 2.3" and "Android 4.0" match, "Android 4.4" doesn't; Chrome and Windows Phone are
  // excepted, as their user agents can contain the same words.
  const isOldAndroid =
    /Android (2\.|4\.0)/.test(userAgent) &&
    userAgent.includes("Mobile Safari") &&
    !/Chrome|Windows Phone/.test(userAgent);
  return typeof globalThis.history?.pushState === "function" && !isOldAndroid;
}

publishLogger(Sondrel);
