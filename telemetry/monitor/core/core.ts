import type { PageUrlPackage } from "../../logger/page.ts";
import type { Sondrel } from "../../logger/sondrel.ts";
import { telemetrySettings } from "../../settings.ts";
import { maskAddresses, splitPageAddress } from "../../shared/address.ts";
import { readCookieFlag } from "../../shared/cookies.ts";
import { countStored } from "../../shared/counters.ts";
import { getNetworkInformation } from "../../shared/environment.ts";
import { oncePerTask } from "../../shared/once-per-task.ts";
import { attempt, pageWindow } from "../../shared/page-window.ts";
import { copyAsJson, type Fields, isRecord } from "../../shared/records.ts";
import { Broadcaster } from "./broadcaster.ts";
import { MiddlewarePipeline } from "./pipeline.ts";
import { releaseRecord } from "./release.ts";
import { report, VantrelError } from "./report.ts";
import { isValidRecord } from "./rules.ts";
import { monitorSessionId } from "./stores.ts";
import type { SentRecord, VantrelRecord, VantrelRecordKey } from "./vantrel-record.ts";
import { askWhiteUser, whiteUserAddress } from "./white-user.ts";

/** Milliseconds in which the white-user service has to answer. */
const WHITE_USER_TIME = 1000;

const customDimensionNames = new Set([
  "c_dimension1",
  "c_dimension2",
  "c_dimension3",
  "release_tag",
  "product_version",
  "sub_app",
]);

export const WhiteUserStatus = { undecided: 0, ordinary: 1, white: 2 } as const;
type WhiteUserStatus = (typeof WhiteUserStatus)[keyof typeof WhiteUserStatus];

/** Whether this page is sampled, the page's own rate, and a host application's rates by key. */
interface SampleData {
  isHit: boolean;
  core: number;
  [key: string]: unknown;
}

/** A logger of a host application may have a way of its own for the monitor's reports. */
export type MonitorLogger = Sondrel & { sendByHttp?: Sondrel["collect"] };

export interface CoreConfig {
  projectId: string;
  sondrel?: MonitorLogger;
  /** Rate at which pages are sampled, from 0 to 1. */
  sampling?: number;
  /** Never uses a host application's bridge. */
  httpReportFirst?: boolean;
  customDimensions?: Fields;
  /** Addresses of which nothing is recorded. */
  ignoreList?: readonly string[];
  queueConfig?: { wait?: number; maxBatchLength?: number };
}

const isTestReport = oncePerTask(() => readCookieFlag("vantrel_report_test") === true);

export const withoutProtocol = (address: string) => address.replace(/^(https?:)?\/\//, "");

/** Checks, completes and samples the records of all collectors, and sends them in batches. */
export class VantrelCore {
  readonly queueConfig = { wait: 1000, maxBatchLength: 200 };
  logQueue: SentRecord[] = [];
  /** Records that wait for the logger, or for the decision about the user. */
  preStoredLogQueue: SentRecord[] = [];
  batchTimer = 0;
  readonly customDimension: Fields = {};
  readonly commonDimension: Fields = {};
  readonly runtimeIdMap: Record<string, number> = {};
  /** One draw for the page, so that equal rates decide alike. */
  readonly randomSampling = Math.random();
  sampleData: SampleData = { isHit: true, core: 1 };
  isInPirel = false;
  /** Loaded where there is a native bridge only. */
  #bridge?: typeof import("./bridge.ts");
  readonly ignoreList: string[];
  readonly broadcastSample = new Broadcaster<SampleData>();
  didRate?: unknown;
  whiteUserStatus: WhiteUserStatus = WhiteUserStatus.undecided;
  readonly vantrelSessionId: string;
  readonly config: CoreConfig;
  readonly sampling: number;
  sondrel?: MonitorLogger;
  /** Set before `sondrel`, which waits for the answers of a native bridge. */
  #hasLogger = false;
  currentUrlPackage?: PageUrlPackage;
  referUrlPackage?: PageUrlPackage;

  constructor(config: CoreConfig) {
    if (!isRecord(config)) throw new VantrelError(108);
    if (typeof config.projectId !== "string") throw new VantrelError(109);
    this.config = config;
    this.vantrelSessionId = monitorSessionId();
    const { sampling = 1, sondrel, ignoreList, queueConfig, customDimensions } = config;
    const isRate = typeof sampling === "number" && sampling >= 0 && sampling <= 1;
    if (!isRate) report.error("110");
    this.sampling = isRate ? sampling : 1;
    const { traceCollector } = telemetrySettings;
    this.ignoreList = traceCollector ? [traceCollector] : [];

    if (sondrel !== undefined) void this.bindSondrel(sondrel);
    if (Array.isArray(ignoreList))
      this.ignoreList.push(...ignoreList.filter(Boolean).map(withoutProtocol));
    Object.assign(this.queueConfig, queueConfig);
    if (customDimensions) this.setDimensions(customDimensions);
    this.#followPage();
    pageWindow().pirelCollectErrorDataDestroy?.();
  }

  /** Nothing may wait while the page goes away or sleeps. */
  #followPage(): void {
    const page = pageWindow();
    for (const name of ["pagehide", "beforeunload", "resume"])
      if (`on${name}` in page) page.addEventListener(name, this.flush);
    globalThis.document?.addEventListener("visibilitychange", this.flush, true);
  }

  /**
   * Takes a record of a collector.
   * @param commonData fields over those of page and application
   * @param mustReport sends it whatever the sampling says
   */
  readonly collect = (
    key: VantrelRecordKey,
    dimension: Fields = {},
    value: Fields = {},
    commonData?: Fields,
    mustReport = false,
  ): void => {
    const { undecided, white } = WhiteUserStatus;
    if (!this.sampleData.isHit && this.whiteUserStatus !== undecided && !mustReport) return;
    const record: VantrelRecord = copyAsJson({ key, dimension, value });
    if (!isValidRecord(record)) {
      this.#collectFault(record);
      return;
    }
    for (const [name, measured] of Object.entries(record.value)) {
      if (measured === null) delete record.value[name];
      else record.value[name] = String(measured);
    }
    this.decorateLog(record);
    const next = this.#complete(record, dimension.sample_rate, commonData);
    announce(next);
    delete next.dimension.broadcast_info;

    const isSent = this.sondrel && (this.isHit(next) || mustReport);
    if (isSent || this.whiteUserStatus === white) this.logQueue.push(next);
    // Nobody would ever release what is held back after the decision.
    else if (!this.sondrel || this.whiteUserStatus === undecided)
      this.preStoredLogQueue.push({ ...next, base_href: pageWindow().location.href });
    this.#printForDebugging(next);
    this.#startBatch();
  };

  #collectFault(failed: VantrelRecord): void {
    report.error("107", `key: ${failed.key}`);
    const isWhite = this.whiteUserStatus === WhiteUserStatus.white;
    this.collect("event", {
      sample_rate: isWhite ? 1 : failed.dimension.sample_rate,
      message: "vantrel上报日志类型错误",
      name: "vantrel_log_error",
      extra_info: JSON.stringify(failed),
    });
  }

  /** Numbers the record and adds what the core knows. */
  #complete(record: VantrelRecord, sampleRate: unknown, commonData?: Fields): SentRecord {
    const { app_version_name, ...common } = { ...this.getCommonData(), ...commonData };
    const { dimension } = record;
    const finish = (): SentRecord => {
      dimension.sample_rate = sampleRate;
      dimension.app_version_name = app_version_name;
      dimension.did_rate = this.didRate;
      return {
        ...record,
        ...common,
        event_client_timestamp: dimension.event_client_timestamp || Date.now(),
        vantrel_session_id: dimension.vantrel_session_id || this.vantrelSessionId,
      };
    };
    let completed: SentRecord | undefined;
    const pipeline = new MiddlewarePipeline<VantrelRecord>(() => {
      completed = finish();
    }).use(({ key }, next) => {
      const kind = key === "load" ? "load" : "other";
      const counter = kind.toUpperCase();
      dimension[`${kind}_device_increase_id`] = countStored(`${counter}_DEVICE_INCREASE_ID`);
      dimension[`${kind}_session_increase_id`] = this.genSessionIncreaseId(
        `${counter}_SESSION_INCREASE_ID`,
      );
      return next();
    });
    const failure = pipeline.invoke(record);
    if (!completed) throw failure;
    return completed;
  }

  #printForDebugging(record: SentRecord): void {
    const { href } = pageWindow().location;
    if (!href.includes("debug=") || Number(splitPageAddress(href).params?.debug) !== 1) return;
    const shown: unknown = JSON.parse(maskAddresses(JSON.stringify(record)));
    console.warn("[vantrel] vantrelLogNext: ", shown);
  }

  #startBatch(): void {
    const { wait, maxBatchLength } = this.queueConfig;
    const page = pageWindow();
    if (this.logQueue.length >= maxBatchLength) {
      page.clearTimeout(this.batchTimer);
      this.batchTimer = 0;
      this.flush();
    } else if (!this.batchTimer) {
      this.batchTimer = page.setTimeout(() => {
        this.batchTimer = 0;
        this.flush();
      }, wait);
    }
  }

  /** Adds the custom and common dimensions, and sends first what belongs to the page before. */
  decorateLog(record: VantrelRecord): void {
    if (!this.currentUrlPackage) this.updateUrlPackage();
    const { dimension } = record;
    Object.assign(dimension, this.customDimension);
    const { happen_stage, ...common } = this.commonDimension;
    Object.assign(dimension, common);
    if (happen_stage) dimension.happen_stage ||= happen_stage;

    const page = this.sondrel?.currentUrlPackage?.page;
    if (!this.currentUrlPackage || this.currentUrlPackage.page === page) return;
    this.flush();
    this.updateUrlPackage();
  }

  getCommonData(): Fields {
    const { sondrel, currentUrlPackage, referUrlPackage, config } = this;
    const page = {
      url_package: currentUrlPackage?.toJSON(),
      refer_url_package: referUrlPackage?.toJSON(),
      project_id: config.projectId,
      event_trigger_source: "H5",
      ...(isTestReport() && { is_report_test: true }),
    };
    if (!sondrel) return page;
    const app_version_name = sondrel.commonPackage.app_package.version_name;
    return { h5_extra_attr: this.#describePage(app_version_name), app_version_name, ...page };
  }

  #describePage(app_version_name: unknown): string {
    const { href, hash } = pageWindow().location;
    const { downlink, rtt } = getNetworkInformation() ?? {};
    const online = globalThis.navigator?.onLine;
    const extra = { app_version_name, url: href, hash, online, downlink, rtt };
    return JSON.stringify(this.sondrel?.commonPackage.getH5ExtraAttr(extra));
  }

  genSessionIncreaseId(name: string): number {
    const current = this.runtimeIdMap[name] ?? 0;
    this.runtimeIdMap[name] = current + 1;
    return current;
  }

  isHit({ key, dimension }: Pick<VantrelRecord, "key" | "dimension">): boolean {
    const { isHit, core } = this.sampleData;
    if (key === "load") return isHit;
    return isHit && Number(dimension.sample_rate) / core >= this.randomSampling;
  }

  samplingControl(rate: unknown): boolean {
    return typeof rate === "number" && this.randomSampling < rate;
  }

  /** Releases or drops what was held back, by what is known now. */
  clearPreStoredLogQueue(): void {
    if (this.preStoredLogQueue.length === 0) return;
    const held = this.preStoredLogQueue;
    this.preStoredLogQueue = [];
    for (const record of held) {
      const { dimension, key } = record;
      const rate = this.sampleData[key === "load" ? "core" : key];
      if (this.whiteUserStatus === WhiteUserStatus.white) dimension.sample_rate = 1;
      else if (rate !== undefined) dimension.sample_rate = rate;
      if (this.sondrel && this.isHit(record))
        this.logQueue.push(releaseRecord(record, this.sondrel, this.referUrlPackage));
      else if (this.whiteUserStatus === WhiteUserStatus.undecided)
        this.preStoredLogQueue.push(record);
    }
    this.flush();
  }

  /** Sends what waits. Nothing is kept or sent again. */
  readonly flush = (): void => {
    if (this.logQueue.length === 0) return;
    try {
      const isSent = !this.config.httpReportFirst && this.reportByBridge();
      if (!isSent) this.reportByHttp();
    } finally {
      this.logQueue = [];
    }
  };

  /** Records of page loads go first, under a service name of their own. */
  reportByHttp(): void {
    const { project_id, h5_extra_attr } = this.getCommonData();
    const common = { project_id, vantrel_session_id: this.vantrelSessionId, h5_extra_attr };
    const loads = this.logQueue.filter(({ key }) => key === "load");
    const others = this.logQueue.filter(({ key }) => key !== "load");
    if (loads.length > 0) this.collectLog(common, loads, "vantrelSDK");
    if (others.length > 0) this.collectLog(common, others, "vantrelSDKSupplement");
  }

  collectLog(common: Fields, data: SentRecord[], serviceName: string): void {
    const { sondrel } = this;
    const options = { name: "vantrel_log", params: { ...common, data }, serviceName };
    if (typeof sondrel?.sendByHttp === "function") sondrel.sendByHttp("VANTREL", options);
    else if (typeof sondrel?.collect === "function") sondrel.collect("VANTREL", options);
    else report.error("114");
  }

  reportByBridge(): boolean {
    const tools = this.isInPirel ? this.sondrel?.Utils.pirel : undefined;
    return (tools && this.#bridge?.sendByBridge(tools, this.logQueue)) ?? false;
  }

  /** Without a native bridge the logger is bound when the call returns. */
  async bindSondrel(logger: MonitorLogger): Promise<void> {
    if (typeof logger !== "object" || logger === null) throw new VantrelError(106);
    if (this.#hasLogger) {
      report.warn("122");
      return;
    }
    this.#hasLogger = true;
    // Its uploads are requests too.
    const { vantrelUrl, url } = logger.logger ?? {};
    for (const address of [vantrelUrl, url])
      if (address) this.ignoreList.push(withoutProtocol(address));
    if (logger.Utils?.pirel) {
      this.#bridge = await import("./bridge.ts");
      this.isInPirel = await this.#bridge.canReportByBridge();
    }
    this.sondrel = logger;
    this.updateUrlPackage();
    this.getSampleData();
    void this.setIsWhiteUser();
    this.clearPreStoredLogQueue();
  }

  getSampleData(): void {
    const { sampling } = this;
    if (!this.isInPirel) {
      this.sampleData = { isHit: this.samplingControl(sampling), core: sampling };
      this.broadcastSample.emit(this.sampleData);
      return;
    }
    this.sampleData = { isHit: true, core: sampling, api: 1, resource: 0.1, error: 1, event: 1 };
    const onInjected = (rates: unknown) =>
      this.collect("event", {
        name: "客户端采样率注入成功",
        event_type: "vantrel_sample_inject_success",
        extra_info: rates,
        sample_rate: 1,
      });
    const update = (rates: unknown) => this.updatePirelSampleRate(rates);
    this.#bridge?.followHostRates(this.sondrel?.Utils.pirel, update, onInjected);
  }

  updatePirelSampleRate(rates: unknown): void {
    const read = this.#bridge?.readRates(rates);
    if (!read) return;
    const { load = this.sampleData.core, did_rate = this.didRate, ...byKey } = read;
    this.didRate = did_rate;
    this.sampleData = { ...this.sampleData, ...byKey, core: Number(load) };
    this.broadcastSample.emit(this.sampleData);
  }

  /** Of some users everything is kept. Their records wait until the service has said who they are. */
  async setIsWhiteUser(): Promise<void> {
    const user = this.sondrel?.commonPackage?.identity_package.user_id;
    const address = whiteUserAddress(this.sondrel?.logConfig?.env, user);
    if (!this.isInPirel && address) {
      pageWindow().setTimeout(() => {
        this.#settleAsOrdinary();
        this.clearPreStoredLogQueue();
      }, WHITE_USER_TIME);
      try {
        const isWhite = await askWhiteUser(address);
        if (isWhite && this.whiteUserStatus === WhiteUserStatus.undecided) {
          this.whiteUserStatus = WhiteUserStatus.white;
          this.sampleData = { isHit: true, core: 1 };
          this.broadcastSample.emit(this.sampleData);
        }
        this.clearPreStoredLogQueue();
      } catch {
        // Without an answer the user is an ordinary one.
      }
      this.preStoredLogQueue = [];
    }
    this.#settleAsOrdinary();
  }

  #settleAsOrdinary(): void {
    if (this.whiteUserStatus === WhiteUserStatus.undecided)
      this.whiteUserStatus = WhiteUserStatus.ordinary;
  }

  getWhiteUserStatus(): WhiteUserStatus {
    return this.whiteUserStatus;
  }

  updateUrlPackage(): void {
    if (!this.sondrel?.currentUrlPackage) return;
    this.currentUrlPackage = this.sondrel.currentUrlPackage;
    this.referUrlPackage = this.sondrel.referUrlPackage;
  }

  /** A null value takes a dimension away. Unknown names are told of, and applied all the same. */
  setDimensions(dimensions: Fields): void {
    const names = Object.keys(dimensions);
    if (names.some((name) => !customDimensionNames.has(name)))
      report.error("113", names.join("、"));
    for (const [name, value] of Object.entries(dimensions)) {
      if (value === null || value === undefined) delete this.customDimension[name];
      else this.customDimension[name] = value;
    }
  }

  setCommonDimension(name: string, value: unknown, overwrite = true): void {
    if (overwrite) this.commonDimension[name] = value;
    else this.commonDimension[name] ??= value;
  }
}

/** Lets others in the page see each record; copied only for those who look. */
function announce(record: SentRecord): void {
  let copy: SentRecord | undefined;
  const detail = {
    get kv() {
      copy ??= copyAsJson(record);
      return copy;
    },
  };
  attempt(() =>
    globalThis.window?.dispatchEvent(new CustomEvent("get-vantrel-next-data", { detail })),
  );
}
