/*
 * Builds the numbers that describe one page load. measureLoad() lays the monitor's own times over
 * a plain copy of performance.timing, runs the table of rules over the result, then adds absolute
 * times and stored values. Where a rule gives undefined, computeTimingFields leaves the field out.
 * Nothing is kept between calls, so a later call sees the later state of the page.
 */
import type { Fields } from "../../shared/records.ts";
import { readTiming } from "../core/stores.ts";
import { between, computeTimingFields, type TimingTable } from "./timing-fields.ts";

/** What the monitor adds to the browser's timing of the page. */
export interface MonitorTiming {
  vantrel_init_time?: number;
  /**
   * Milliseconds since the epoch, while fmp is the distance from navigationStart.
   */
  fmp_time?: number;
  fmp?: number;
  /** Begin of the first and end of the last request before the first meaningful paint. */
  apiStart?: number;
  apiEnd?: number;
}

/**
 * toJSON is left out because the merged object is a plain copy without methods.
 */
type LoadTiming = Omit<PerformanceTiming, "toJSON"> & MonitorTiming;

/**
 * Makes a rule for the table: with navigationStart 1000 and responseStart 1180,
 * sinceStart("responseStart") gives 180.
 */
const sinceStart = (name: keyof LoadTiming) => (timing: LoadTiming) =>
  between(timing[name], timing.navigationStart);

const NAVIGATION_TIMING_FIELDS: TimingTable<LoadTiming> = {
  redirect: (timing) => between(timing.redirectEnd, timing.redirectStart),
  dns: (timing) => between(timing.domainLookupEnd, timing.domainLookupStart),
  dns_start: sinceStart("domainLookupEnd"),
  tcp: (timing) => between(timing.connectEnd, timing.connectStart),
  tcp_start: sinceStart("connectEnd"),
  // secureConnectionStart is 0 on a page without TLS; plain subtraction would then give an epoch
  // time instead of a duration.
  ssl: ({ connectEnd, secureConnectionStart: start }) =>
    connectEnd && start ? connectEnd - start : undefined,
  ssl_start: ({ secureConnectionStart: start, navigationStart }) =>
    start && navigationStart ? start - navigationStart : undefined,
  ttfb: (timing) => between(timing.responseStart, timing.requestStart),
  request_start: sinceStart("requestStart"),
  trans: (timing) => between(timing.responseEnd, timing.responseStart),
  dom_parse: (timing) => between(timing.domInteractive, timing.domLoading),
  dom_parse_start: sinceStart("domLoading"),
  blank: sinceStart("domLoading"),
  fb: sinceStart("responseStart"),
  dom_ready: sinceStart("domContentLoadedEventEnd"),
  total: sinceStart("loadEventStart"),
  resource: (timing) => between(timing.loadEventStart, timing.domInteractive),
  fp: firstPaint,
  js_cost: scriptCost,
  tti: sinceStart("domInteractive"),
  dom_num: () => document.all?.length,
  main_api: ({ apiStart, apiEnd }) => (apiStart && apiEnd ? apiEnd - apiStart : undefined),
  // Negative when the first request began before the document had fully arrived: 1400 - 1500 gives
  // -100.
  main_api_offset: ({ apiStart, apiEnd, responseEnd }) =>
    apiStart && apiEnd ? apiStart - responseEnd : undefined,
  // Worked out from fmp_time; the fmp member of the merged timing isn't read here.
  fmp: ({ fmp_time, navigationStart }) => (fmp_time ? fmp_time - navigationStart : undefined),
};

function firstPaint(): number | undefined {
  // Before the first paint there is no entry, and the result stays undefined.
  const [paint] = performance.getEntriesByName("first-paint");
  return paint && Math.ceil(paint.startTime + paint.duration);
}

function scriptCost(timing: LoadTiming): number | undefined {
  const script = performance
    .getEntriesByType("resource")
    .find(
      (entry) => entry instanceof PerformanceResourceTiming && entry.initiatorType === "script",
    );
  if (!(script instanceof PerformanceResourceTiming)) return undefined;
  const [navigation] = performance.getEntriesByType("navigation");
  // Both branches count from the start of navigation, as fetchStart does; the fallback has to
  // convert epoch times first.
  const completed =
    navigation instanceof PerformanceNavigationTiming
      ? navigation.domComplete
      : between(timing.domComplete, timing.navigationStart);
  return completed - script.fetchStart;
}

/**
 * The reported name is on the left, the member of the merged timing on the right.
 */
const ABSOLUTE_TIMES: Readonly<Record<string, keyof LoadTiming>> = {
  navigation_start_time: "navigationStart",
  fetch_start_time: "fetchStart",
  dns_start_time: "domainLookupStart",
  dns_end_time: "domainLookupEnd",
  connect_start_time: "connectStart",
  ssl_start_time: "secureConnectionStart",
  request_start_time: "requestStart",
  response_start_time: "responseStart",
  response_end_time: "responseEnd",
  dom_interactive_time: "domInteractive",
  dom_loading_time: "domLoading",
  dom_ready_time: "domContentLoadedEventEnd",
  load_event_time: "loadEventStart",
  connect_end_time: "connectEnd",
  load_event_end: "loadEventEnd",
  dom_complete: "domComplete",
  dom_content_loaded_event_start: "domContentLoadedEventStart",
  redirect_start: "redirectStart",
  redirect_end: "redirectEnd",
  vantrel_init_time: "vantrel_init_time",
  fmp_time: "fmp_time",
};

const STORED_VALUES = ["vantrel_main_js_start", "lcp", "cls", "fid", "fcp"];

/** How the page has loaded so far. */
export function measureLoad(own: MonitorTiming): Fields {
  // The browser's record gives its members to `toJSON` only.
  const timing: LoadTiming = { ...performance.timing.toJSON(), ...own };
  const data = computeTimingFields(NAVIGATION_TIMING_FIELDS, timing);
  for (const [name, source] of Object.entries(ABSOLUTE_TIMES)) {
    const time = timing[source];
    // Zero passes, so a phase that hasn't happened is reported as 0, while the monitor's own times
    // are skipped until they are set.
    if (typeof time === "number" && time >= 0) data[name] = time;
  }
  // Unlike the table's fields, a value that isn't there yet keeps its key, set to undefined.
  for (const name of STORED_VALUES) data[name] = readTiming(name) ?? undefined;
  return data;
}
