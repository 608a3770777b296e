import { telemetrySettings } from "../settings.ts";
import { ownMember } from "../shared/records.ts";

export const V3_PATH = "rest/wd/common/log/collect/misc2";
const V2_PATH = "rest/kd/log/collect?_json=1&biz=";
export const MONITOR_PATH = "rest/wd/common/log/collect/vantrel";

const pathOf = (isV2: boolean) => (isV2 ? V2_PATH : V3_PATH);

const half = Math.random();

/** One of protocol 2's collectors, the same for the whole page. */
function protocol2Collector(): string | undefined {
  const { protocol2Collectors: all } = telemetrySettings;
  return all[Math.floor(half * all.length)];
}

function baseOf(environment: string, isV2: boolean): string | undefined {
  const { productionCollector, overseaCollector, captureServer } = telemetrySettings;
  const capture = captureServer && `${captureServer}/`;
  const bases = {
    production: isV2 ? protocol2Collector() : productionCollector,
    test: capture,
    development: capture,
    oversea: overseaCollector,
  };
  return environment in bases ? (ownMember(bases, environment) ?? "") : undefined;
}

/** Empty where the collector isn't set: a relative address would lead to the page's own server. */
export function resolveCollectorUrl(environment: string, isMonitor = false, isV2 = false): string {
  const path = isMonitor ? MONITOR_PATH : pathOf(isV2);
  const known = baseOf(environment, isV2 && !isMonitor);
  if (known !== undefined) return known && known + path;
  if (environment !== "logger") return environment + pathOf(isV2);
  const { productionCollector } = telemetrySettings;
  return productionCollector ? productionCollector + V3_PATH : "";
}

/** The monitor's path beside that of the logs. Protocol 2's collectors don't take its records. */
export function monitorUrlBeside(url: string): string {
  const address = url.includes(V2_PATH)
    ? url.replace(V2_PATH, MONITOR_PATH)
    : url.replace(V3_PATH, MONITOR_PATH);
  const ofProtocol2 = protocol2Collector();
  if (!ofProtocol2 || !address.startsWith(ofProtocol2)) return address;
  const { productionCollector } = telemetrySettings;
  return productionCollector ? address.replace(ofProtocol2, productionCollector) : "";
}

/** The logger's query stands before the address's own. */
export function prependLogQuery(url: string, query: string): string {
  if (url === "") return "";
  const end = url.indexOf("?") + 1;
  const hasQuery = end > 0 && end < url.length;
  return hasQuery ? `${url.slice(0, end)}${query}&${url.slice(end)}` : `${url}?${query}`;
}
