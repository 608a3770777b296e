/*
 * Holds the rules that turn a resource timing entry into record fields, and the tests that sort
 * entries and addresses. A table maps field names to rules; computeTimingFields() runs it over an
 * entry and drops what has no value. ifAllowed and ifTransferred wrap rules so that hidden or
 * cached entries don't yield misleading zeros. Relative and absolute tables use different names,
 * so their results can be merged into one record.
 */
import { MONITOR_PATH, V3_PATH } from "../../logger/addresses.ts";
import { telemetrySettings } from "../../settings.ts";
import type { Fields } from "../../shared/records.ts";
import { withoutProtocol } from "../core/core.ts";
import { WHITE_USER_PATH } from "../core/white-user.ts";

type Rule<Entry> = (entry: Entry) => unknown;
export type TimingTable<Entry> = Readonly<Record<string, Rule<Entry>>>;

/** The members of a table that have a value for the entry. */
export function computeTimingFields<Entry>(table: TimingTable<Entry>, entry: Entry): Fields {
  const fields: Fields = {};
  for (const [name, rule] of Object.entries(table)) {
    const value = rule(entry);
    // 0, false and "" are values and stay.
    if (value !== undefined && value !== null) fields[name] = value;
  }
  return fields;
}

/** From one time to a later one; a missing time counts as 0. */
export const between = (end?: number, start?: number) => (end || 0) - (start || 0);

type Timing = PerformanceResourceTiming;

/**
 * Copes with an entry that has no serverTiming; the first metric of that name wins.
 */
export const serverTimingOf = (entry: Timing, name: string) =>
  entry.serverTiming?.find((metric) => metric.name === name);

/** Another origin hides its times, unless it allows the page to see them. */
const timingAllowance = (entry: Timing) =>
  "nextHopProtocol" in entry
    ? entry.nextHopProtocol !== "" || serverTimingOf(entry, "hy") !== undefined
    : undefined;

export function isCached(entry: Timing): boolean {
  const { transferSize, duration, domainLookupStart, responseStart, fetchStart } = entry;
  // An entry with hidden times also reports transferSize 0, which is why ifTransferred asks for
  // allowance before it asks this.
  if (transferSize === 0 || duration === 0) return true;
  // For browsers that don't tell transferSize: no lookup, or a response at the very moment of
  // fetching, points to the cache.
  return transferSize === undefined && (domainLookupStart === 0 || responseStart === fetchStart);
}

/**
 * An entry whose times are hidden, or that has no nextHopProtocol member, gets undefined and so no
 * field.
 */
export const ifAllowed =
  (rule: Rule<Timing>): Rule<Timing> =>
  (entry) =>
    timingAllowance(entry) ? rule(entry) : undefined;

/** For what only a real transfer has. */
export const ifTransferred = (rule: Rule<Timing>) =>
  ifAllowed((entry) => (isCached(entry) ? undefined : rule(entry)));

export const RESOURCE_TIMING_FIELDS: TimingTable<Timing> = {
  start_time: ({ startTime }) => Math.round(startTime),
  fetch_start: ({ fetchStart }) => Math.round(fetchStart),
  dns: ifTransferred((entry) => between(entry.domainLookupEnd, entry.domainLookupStart)),
  tcp: ifTransferred((entry) => between(entry.connectEnd, entry.connectStart)),
  // Without this check an entry with secureConnectionStart 0, as over plain HTTP, would report the
  // whole of connectEnd.
  ssl: ({ connectEnd, secureConnectionStart }) =>
    connectEnd && secureConnectionStart ? connectEnd - secureConnectionStart : undefined,
  ttfb: ifTransferred((entry) => between(entry.responseStart, entry.requestStart)),
  trans: ifTransferred((entry) => between(entry.responseEnd, entry.responseStart)),
  fb: ifTransferred((entry) => between(entry.responseStart, entry.fetchStart)),
  // Needs no allowance, because fetchStart and responseEnd are visible for other origins too.
  total: (entry) => between(entry.responseEnd, entry.fetchStart),
  block: ifTransferred(({ connectEnd, fetchStart, requestStart, domainLookupStart }) => {
    // A connectEnd equal to fetchStart means a reused connection, and the wait runs until the
    // request: 58 - 50 gives 8. Otherwise it runs until the lookup: 57 - 50 gives 7. A lookup time
    // of 0 leaves the field out.
    if (connectEnd && connectEnd === fetchStart) return requestStart - connectEnd;
    return domainLookupStart ? domainLookupStart - fetchStart : undefined;
  }),
  size: ifTransferred(({ encodedBodySize }) => encodedBodySize),
  protocol: ({ nextHopProtocol }) => nextHopProtocol,
  file: ({ name }) => name,
  res_type: ({ initiatorType }) => initiatorType,
  cached: ifAllowed(isCached),
  has_timing_allow: timingAllowance,
};

/** From the time of the page to that since the epoch, for those who compare pages. */
const sinceEpoch = (time: number) => time + performance.timing.navigationStart;

/**
 * A time of 0, as for a redirect that didn't happen, comes out as navigationStart itself.
 */
const ABSOLUTE_TIME_FIELDS: TimingTable<Timing> = {
  redirect_start: ({ redirectStart }) => sinceEpoch(redirectStart),
  redirect_end: ({ redirectEnd }) => sinceEpoch(redirectEnd),
  dns_start: ({ domainLookupStart }) => sinceEpoch(domainLookupStart),
  dns_end: ({ domainLookupEnd }) => sinceEpoch(domainLookupEnd),
  connect_start: ({ connectStart }) => sinceEpoch(connectStart),
  connect_end: ({ connectEnd }) => sinceEpoch(connectEnd),
  ssl_start: ({ secureConnectionStart }) => sinceEpoch(secureConnectionStart),
  request_start: ({ requestStart }) => sinceEpoch(requestStart),
  response_start: ({ responseStart }) => sinceEpoch(responseStart),
  response_end: ({ responseEnd }) => sinceEpoch(responseEnd),
};

export const API_ABSOLUTE_TIME_FIELDS: TimingTable<Timing> = {
  // The start of the entry itself, not that of the page.
  navigation_start: ({ startTime }) => sinceEpoch(startTime),
  ...ABSOLUTE_TIME_FIELDS,
};

export const RESOURCE_ABSOLUTE_TIME_FIELDS: TimingTable<Timing> = {
  fetch_start_time: ({ fetchStart }) => sinceEpoch(fetchStart),
  ...ABSOLUTE_TIME_FIELDS,
};

/** The uploads of telemetry itself. Those that have no host here are left out. */
export function defaultIgnoreList(): string[] {
  // An entry built with an empty host would be a bare path and would match on any host.
  const { olderCollector, whiteUserService } = telemetrySettings;
  return [
    `/${V3_PATH}`,
    `/${MONITOR_PATH}`,
    "/rest/kd/log/collect",
    ...(olderCollector ? [`${olderCollector}/rest/n/log/web/collect`] : []),
    // With its path, because other services may share the host.
    ...(whiteUserService ? [whiteUserService + WHITE_USER_PATH] : []),
  ];
}

export function isIgnoredUrl(address: string, list: readonly string[]): boolean {
  // An entry may match anywhere in the address, not just at its start. Empty entries are skipped
  // because every string includes "".
  const plain = withoutProtocol(address);
  return (
    plain !== "" && list.some((entry) => entry !== "" && plain.includes(withoutProtocol(entry)))
  );
}

/**
 * Takes what follows the last dot: "app.js" gives "js", but "app.js?v=3" gives "js?v=3", which
 * isScriptOrStyle refuses. Without a dot the whole address comes back.
 */
const extensionOf = (address: string) => address.slice(address.lastIndexOf(".") + 1);
export const isScriptOrStyle = (address: string) => /^(js|css)$/.test(extensionOf(address));

/** Whether an entry is a call of a service or a part of the page. */
export function getEntryKind(entry: PerformanceEntry): "api" | "resource" | "other" {
  if (!(entry instanceof PerformanceResourceTiming)) return "other";
  // A fetch of "/main.css" is a "resource" by its extension, one of "/rest/list" is an "api".
  const isRequest = /^(fetch|xmlhttprequest)$/.test(entry.initiatorType);
  return isRequest && !isScriptOrStyle(entry.name) ? "api" : "resource";
}
