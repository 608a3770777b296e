/*
 * Turns the browser's performance.timing into named durations in milliseconds and hands them to a
 * logger as CUSTOM events. A metric name picks its rule from one table and its reported key from
 * another, and both collect and mark go through calculate. A fixed set is reported after the
 * page's load event, while mark reports a single metric when the application calls it. Nothing
 * reaches a logger before apply has stored one. Loading the module also offers an instance to a
 * logger that the page already holds.
 */
import { pageWindow } from "../../shared/page-window.ts";
import { ownMember } from "../../shared/records.ts";
import type { Sondrel, SondrelPlugin } from "../sondrel.ts";

interface TimingOptions {
  /** When the screen was there, in milliseconds since the epoch; now when left out. */
  endPoint?: number;
}

type Metric = (timing: PerformanceTiming, options: TimingOptions) => number;

/**
 * Subtraction binds tighter than ||, so a result that is no number becomes 0.
 */
const untilScreen: Metric = ({ fetchStart }, { endPoint = Date.now() }) =>
  endPoint - fetchStart || 0;

/**
 * A moment that hasn't come yet is 0 in the browser's timing, so loadEventEnd - fetchStart is a
 * large negative number until the load event has ended. scriptCost may be named before its
 * definition because function declarations are hoisted.
 */
const PAGE_TIMING_METRICS: Readonly<Record<string, Metric>> = {
  dnsLookup: (timing) => timing.domainLookupEnd - timing.domainLookupStart,
  tcpConnection: (timing) => timing.connectEnd - timing.connectStart,
  resourceLoad: (timing) => timing.responseEnd - timing.requestStart,
  jsCost: scriptCost,
  documentContentLoaded: (timing) => timing.domComplete - timing.fetchStart,
  load: (timing) => timing.loadEventEnd - timing.fetchStart,
  timeToFirstByte: (timing) => timing.responseStart - timing.requestStart,
  firstScreen: untilScreen,
  whiteScreen: untilScreen,
};

/** Under which the metrics are reported. */
const PAGE_TIMING_NAMES: Readonly<Record<string, string>> = {
  load: "total_download_cost",
  documentContentLoaded: "operational_cost",
  dnsLookup: "dns_query_cost",
  tcpConnection: "tcp_cost",
  jsCost: "js_cost",
  whiteScreen: "white_screen_cost",
  firstScreen: "first_screen_cost",
  timeToFirstByte: "ttfb_cost",
};

/**
 * The two screen metrics are missing here because without an endPoint they would measure up to the
 * moment of the call.
 */
const REPORTED_ON_LOAD = [
  "load",
  "documentContentLoaded",
  "dnsLookup",
  "tcpConnection",
  "jsCost",
  "timeToFirstByte",
];

function scriptCost(): number {
  const entries = performance.getEntries?.() ?? [];
  const [page] = entries;
  const script = entries.find(
    (entry) => entry instanceof PerformanceResourceTiming && entry.initiatorType === "script",
  );
  // Needs the navigation entry at the front of the list. With a domComplete of 900 and the first
  // script's fetchStart at 300 the cost is 600; without either entry it is 0, which load skips.
  if (!(page instanceof PerformanceNavigationTiming)) return 0;
  return script instanceof PerformanceResourceTiming ? page.domComplete - script.fetchStart : 0;
}

/** Reports how the page has loaded, and marks that the application sets. */
export class TimingMonitor implements SondrelPlugin {
  static readonly key = "timingMonitor";
  sondrel?: Sondrel;

  constructor(logger?: Sondrel) {
    if (!this.#timing) console.error("The Timing Monitor need performance APIs to Support!");
    else if (logger) this.apply(logger);
  }

  get #timing(): PerformanceTiming | undefined {
    return globalThis.performance?.timing;
  }

  apply(logger: Sondrel): void {
    this.sondrel = logger;
    pageWindow().addEventListener("load", this.load);
  }

  destroy(): void {
    pageWindow().removeEventListener("load", this.load);
  }

  /** One metric, or all without a name. */
  collect(metric?: string, options?: TimingOptions): Record<string, number> | undefined {
    if (!this.#timing) return undefined;
    const names = metric === undefined ? Object.keys(PAGE_TIMING_METRICS) : [metric];
    return Object.fromEntries(names.map((name) => [name, this.calculate(name, options)]));
  }

  calculate(metric: string, options: TimingOptions = {}): number {
    const rule = ownMember(PAGE_TIMING_METRICS, metric);
    if (!rule) throw new Error("The perf key is not correct!");
    return this.#timing ? rule(this.#timing, options) : 0;
  }

  mark(metric: string, options?: TimingOptions): void {
    if (this.#timing) this.#report(metric, this.calculate(metric, options));
  }

  #report(metric: string, value: number): void {
    // resourceLoad has no name in the table and goes out under its own.
    const key = ownMember(PAGE_TIMING_NAMES, metric) ?? metric;
    this.sondrel?.collect("CUSTOM", { key, value: { [key]: value } });
  }

  /** The end of the event itself is known only after it. */
  readonly load = (): void => {
    pageWindow().setTimeout(() => {
      const metrics = this.collect() ?? {};
      for (const name of REPORTED_ON_LOAD) {
        const value = metrics[name];
        if (value !== undefined && !(name === "jsCost" && value === 0)) this.#report(name, value);
      }
    }, 0);
  };
}

// A page that hosts others may have its logger ready.
pageWindow()._GLOBAL_VQ_SONDREL_?.sondrel?.addPluginInstance(new TimingMonitor());
