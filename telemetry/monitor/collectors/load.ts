/*
 * Sends records at milestones of a page load: the monitor's start, the load event, stages named by
 * the application and the first meaningful paint. These go through collect(), which adds the stage
 * times and the lists of main calls and scripts gathered so far, and then flushes. Data on
 * requests and resources comes in through three hook functions, whose boolean answer says whether
 * more is wanted. Once fmp() has run, later requests no longer move apiStart or apiEnd.
 */
import { withoutQuery } from "../../shared/address.ts";
import { pageWindow } from "../../shared/page-window.ts";
import type { Fields } from "../../shared/records.ts";
import type { VantrelCore } from "../core/core.ts";
import { report, VantrelError } from "../core/report.ts";
import { seedStoreOf } from "../core/stores.ts";
import { VantrelCollector } from "./collector.ts";
import { type MonitorTiming, measureLoad } from "./load-timing.ts";

type Patterns = string | readonly string[];

export interface NavigationCollectorOptions {
  core: VantrelCore;
  /** Patterns of the addresses of up to three main service calls. */
  mainApi?: Patterns;
  /** The same for main scripts. */
  mainJs?: Patterns;
}

export interface StageOptions {
  /** Milliseconds since the epoch; now when left out. */
  timestamp?: number;
  /** False lets the stage travel with later records only. */
  sendTimeline?: boolean;
}

const MOST_PATTERNS = 3;
/**
 * Sent and silent stages are limited separately, so up to nine names fit.
 */
const MOST_SENT_STAGES = 3;
const MOST_SILENT_STAGES = 6;

const hasTiming = () => typeof performance === "object" && Boolean(performance.timing);
const callStack = () => new Error().stack;

/** Records how the page loads, up to the first meaningful paint that the application declares. */
export class VantrelNavigationCollect extends VantrelCollector {
  hasFMP = false;
  /**
   * Holds sent and silent names alike; its length minus syncMetricNum is the number of silent
   * ones.
   */
  readonly customKeys: string[] = [];
  /** How many of the stages were sent as their own record. */
  syncMetricNum = 0;
  /**
   * Keyed `${name}_time`, in milliseconds since the epoch; collect() adds it to its records as
   * JSON.
   */
  readonly custom_metric: Record<string, number> = {};
  readonly optionsMainAPI: readonly string[];
  /**
   * Slot i belongs to pattern i and stays {} until a matching call fills it. This list is filled
   * by dealAPI, the next one by dealAPIHook.
   */
  readonly mainAPIList: Fields[];
  readonly vantrelMainApiList: Fields[];
  readonly mainJSList: readonly string[];
  readonly vantrelMainJSList: Fields[];
  readonly vantrelTiming: MonitorTiming = {};
  #isDestroyed = false;

  constructor({ core, mainApi, mainJs }: NavigationCollectorOptions) {
    super({ core, key: "load", name: "VantrelNavigationCollect" });
    if (!core) throw new VantrelError(212);
    this.optionsMainAPI = readPatterns(mainApi, "207");
    this.mainAPIList = this.optionsMainAPI.map(() => ({}));
    this.vantrelMainApiList = this.optionsMainAPI.map(() => ({}));
    this.mainJSList = readPatterns(mainJs, "211");
    this.vantrelMainJSList = this.mainJSList.map(() => ({}));
    // The slot lists must exist by now, because #init may collect at once.
    if (hasTiming()) {
      this.#init(core);
      return;
    }
    const message = "performance.timing 不存在无法收集数据";
    this.collectFailure({ message, category: "load" });
    report.error("208");
  }

  #init(core: VantrelCore): void {
    const seedTime = seedStoreOf(core.config.projectId)?.vantrel_init_time;
    this.vantrelTiming.vantrel_init_time = seedTime ?? Date.now();
    core.setCommonDimension("happen_stage", "during_fmp");
    // A time found in the seed store means that no vantrel_init record is sent from here.
    if (!seedTime) this.collect({ ...this.getPerformanceData(), event_name: "vantrel_init" });
    // Once the load event has fired, a listener would never run, so the record is taken directly.
    if (performance.timing.loadEventStart > 0) this.h5Load();
    else pageWindow().addEventListener("load", this.h5Load);
  }

  /**
   * A field with one lasting function, so that destroy() can remove the very listener that was
   * added.
   */
  readonly h5Load = (): void => {
    this.collect({ ...this.getPerformanceData(), event_name: "h5_load" });
  };

  getPerformanceData(): Fields {
    return measureLoad(this.vantrelTiming);
  }

  /** Marks a stage of the application's own. */
  customStage(name: string, { timestamp, sendTimeline = true }: StageOptions = {}): void {
    if (this.#isDestroyed) {
      report.warn("213");
      return;
    }
    if (!this.isHit) {
      report.error("200");
      return;
    }
    if (typeof name !== "string" || name === "") throw new VantrelError(206);
    if (!this.isValidTimestamp(timestamp, `custom_stage ${name}`)) return;
    if (this.customKeys.includes(name)) {
      report.error("204", name);
      return;
    }
    // With five names of which three were sent, silent is 2: another sent stage is refused (3 >=
    // 3), a silent one still fits (2 < 6).
    const silent = this.customKeys.length - this.syncMetricNum;
    if (sendTimeline ? this.syncMetricNum >= MOST_SENT_STAGES : silent >= MOST_SILENT_STAGES) {
      report.error("205", name);
      return;
    }
    const time = timestamp ?? Date.now();
    // Stored before collect(), so the stage's own record already holds it. A silent stage goes no
    // further and waits for the next record.
    this.custom_metric[`${name}_time`] = time;
    this.customKeys.push(name);
    if (!sendTimeline) return;
    this.collect({
      ...this.getPerformanceData(),
      stack: callStack(),
      event_name: "h5_custom_metric",
      custom_metric_name: name,
      custom_metric_timestamp: time,
    });
    this.syncMetricNum++;
  }

  isValidTimestamp(timestamp?: number, label = "fmp"): boolean {
    if (timestamp === undefined) return true;
    if (typeof timestamp !== "number") throw new VantrelError(201);
    const { navigationStart } = performance.timing;
    // NaN fails this comparison and is refused like a time before navigation. A time left out has
    // already passed, since callers then take the current one.
    if (timestamp >= navigationStart) return true;
    report.warn("210", label);
    this.collectFailure({ message: `【210】${label}`, extra_info: { timestamp, navigationStart } });
    return false;
  }

  /** Marks the first meaningful paint, once. */
  fmp(timestamp?: number): void {
    if (this.#isDestroyed) {
      report.warn("213");
      return;
    }
    if (!this.isHit) {
      report.warn("200");
      return;
    }
    if (!this.isValidTimestamp(timestamp)) return;
    if (this.hasFMP) {
      report.warn("202");
      return;
    }
    if (!hasTiming()) return;
    this.hasFMP = true;
    // Must be set before the measurement, which derives the fmp field from it: 5200 with
    // navigationStart 4000 gives 1200.
    this.vantrelTiming.fmp_time = timestamp ?? Date.now();
    const data = this.getPerformanceData();
    // From here on recordApiPeriod() ignores requests and dealAPIHook answers false.
    this.vantrelTiming.fmp = Number(data.fmp);
    // For others in the page who read the browser's record.
    Object.assign(performance.timing, { vantrelFmp: this.vantrelTiming.fmp_time, fmp: data.fmp });
    this.collect({ ...data, event_name: "fmp", stack: callStack() });
    // Switched only after the paint's own record has been collected and flushed.
    this.core?.setCommonDimension("happen_stage", "after_fmp");
  }

  /** Takes a request right after it has ended. Answers whether more are wanted. */
  readonly dealAPIHook = (data: Fields): boolean => {
    this.recordApiPeriod(data);
    this.addVantrelMainApiResult(data);
    return this.vantrelTiming.fmp === undefined;
  };

  recordApiPeriod({ before_hook_time: start, after_hook_time: end }: Fields): void {
    const timing = this.vantrelTiming;
    if (timing.fmp !== undefined) return;
    // The period spans overlapping requests: 100 to 300 and 150 to 450 give apiStart 100 and
    // apiEnd 450.
    if (typeof start === "number") timing.apiStart = Math.min(timing.apiStart ?? start, start);
    if (typeof end === "number") timing.apiEnd = Math.max(timing.apiEnd ?? end, end);
  }

  addVantrelMainApiResult(data: Fields): void {
    const index = this.findApiIndex(data.api);
    const slot = this.vantrelMainApiList[index];
    const { before_hook_time: start } = data;
    // No match gives index -1 and so no slot. The first timed call for a pattern keeps its slot.
    if (!slot || slot.api || typeof start !== "number") return;
    const start_time = start - performance.timing.navigationStart;
    Object.assign(slot, data, { reg: this.optionsMainAPI[index], start_time });
  }

  findApiIndex(address: unknown): number {
    return findPattern(this.optionsMainAPI, address);
  }

  /** Takes the data of a recorded request. Answers whether more are wanted. */
  readonly dealAPI = (data: Fields): boolean => {
    this.addMainApiResult(data);
    // Without patterns the list is empty and the answer is false at once.
    return this.mainAPIList.some((slot) => !slot.url);
  };

  addMainApiResult({ api, size, ...data }: Fields): void {
    const slot = this.mainAPIList[this.findApiIndex(api)];
    if (!slot || slot.url) return;
    Object.assign(slot, { url: api, size_vantrel: size }, data);
    const { fmp_time } = this.vantrelTiming;
    // The fmp record went out with this slot still empty, so the lists have to be sent again. With
    // fmp_time 5000, an end of 4800 causes that and 5100 doesn't.
    const end = data.after_hook_time;
    // It ended before the paint, and its record comes only now.
    if (fmp_time && typeof end === "number" && end < fmp_time)
      this.collect({ ...this.getPerformanceData(), event_name: "main_api" });
  }

  /** Takes the data of a recorded resource. Answers whether more are wanted. */
  readonly addMainJSResult = (data: Fields): boolean => {
    const index = findPattern(this.mainJSList, data.file);
    const slot = this.vantrelMainJSList[index];
    // A later resource that matches the same pattern changes nothing.
    if (slot && !slot.file) {
      const { file, cached, size, failed, res_type, protocol, fb, dns, tcp, ssl, ttfb } = data;
      const { trans, total, fetch_start, duration, start_time } = data;
      const origin = { file, cached, size, failed, res_type, protocol };
      const times = { fb, dns, tcp, ssl, ttfb, trans, total, fetch_start, duration, start_time };
      Object.assign(slot, origin, times, { reg: this.mainJSList[index] });
    }
    return this.vantrelMainJSList.some((slot) => !slot.file);
  };

  /** Sends one record at once. */
  collect({ protocol, event_name, custom_metric_name, stack, ...value }: Fields): void {
    // Members not named in the parameters end up in value, custom_metric_timestamp among them.
    this.baseCollect({
      dimension: {
        protocol,
        event_name,
        custom_metric_name,
        custom_metric: JSON.stringify(this.custom_metric),
        main_api_list: this.mainAPIList,
        vantrel_main_api_list: this.vantrelMainApiList,
        vantrel_main_js_list: this.vantrelMainJSList,
        is_official: 1,
        stack,
      },
      value,
    });
    this.core?.flush();
  }

  destroy(): void {
    this.#isDestroyed = true;
    pageWindow().removeEventListener("load", this.h5Load);
  }
}

function readPatterns(patterns: Patterns = [], code: string): readonly string[] {
  const all = typeof patterns === "string" ? [patterns] : patterns;
  // Surplus patterns cost a warning, not an error; the first three stay.
  if (all.length > MOST_PATTERNS) report.warn(code);
  return all.slice(0, MOST_PATTERNS);
}

/** The last that matches counts. */
function findPattern(patterns: readonly string[], address: unknown): number {
  // Patterns are regular expressions, so a dot in one matches any character. With ["/api",
  // "/api/list"], the address "/api/list" matches both and gives 1; no match gives -1.
  const plain = withoutQuery(String(address ?? ""));
  return patterns.findLastIndex((pattern) => new RegExp(pattern).test(plain));
}
