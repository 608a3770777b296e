/*
 * Records the page's resources from two sources: timing entries, past and to come, and error
 * events of elements that failed to load. Both paths build one flat object, which collect() splits
 * into dimension and value and broadcastJs hands to listeners. Timing entries of service calls,
 * data: addresses and ignored addresses are passed over. The constructor starts the observing
 * itself, so entries that already exist are handled before it returns.
 */
import type { SeedLog } from "../../shared/page-globals.ts";
import { pageWindow } from "../../shared/page-window.ts";
import type { Fields } from "../../shared/records.ts";
import { Broadcaster } from "../core/broadcaster.ts";
import type { VantrelCore } from "../core/core.ts";
import { report, VantrelError } from "../core/report.ts";
import { VantrelCollector } from "./collector.ts";
import {
  between,
  computeTimingFields,
  defaultIgnoreList,
  getEntryKind,
  ifAllowed,
  ifTransferred,
  isCached,
  isIgnoredUrl,
  RESOURCE_ABSOLUTE_TIME_FIELDS,
  RESOURCE_TIMING_FIELDS,
  serverTimingOf,
  type TimingTable,
} from "./timing-fields.ts";

export interface ResourceCollectorOptions {
  core: VantrelCore;
  sampling?: number;
  ignoreList?: readonly string[];
  /** Kept for callers; nothing calls it. */
  resourceHook?: unknown;
  /** Elements that failed to load before the monitor was there. */
  seedLogs?: readonly SeedLog[];
}

type SeedExtra = Pick<SeedLog, "dimension" | "commonData">;

type Timing = PerformanceResourceTiming;

/** Between the browser and the origin may stand the browser's cache and a content network's. */
function cachedType(entry: Timing): string | undefined {
  // The order decides: "hy" wins over the rest, and the browser's cache is tested before the
  // network's metrics. A transferred entry with "cdn" and "hit" gives "hit_cdn"; "cdn" with
  // neither "hit" nor "miss" gives "miss_browser".
  if (serverTimingOf(entry, "hy")) return "hit_hy";
  if (isCached(entry)) return "hit_browser";
  if (!serverTimingOf(entry, "cdn")) return "miss_browser";
  if (serverTimingOf(entry, "miss")) return "miss_cdn";
  return serverTimingOf(entry, "hit") ? "hit_cdn" : "miss_browser";
}

const RESOURCE_FIELDS_WITH_CACHE: TimingTable<Timing> = {
  ...RESOURCE_TIMING_FIELDS,
  // Equals total from the shared table; the record carries both.
  duration: (entry) => between(entry.responseEnd, entry.fetchStart),
  cached_type: ifAllowed(cachedType),
  cdn_duration: ifTransferred((entry) =>
    serverTimingOf(entry, "cdn") ? serverTimingOf(entry, "total-timing")?.duration : undefined,
  ),
  cdn_ip: ifTransferred((entry) =>
    serverTimingOf(entry, "cdn")
      ? entry.serverTiming.find(({ name }) => name === "miss" || name === "hit")?.description
      : undefined,
  ),
};

/** Records scripts, styles, pictures and media, with how they came or that they failed to. */
export class VantrelResourceCollect extends VantrelCollector {
  readonly ignoreList: string[];
  /** Data of each record. */
  readonly broadcastJs = new Broadcaster<Fields>();
  readonly resourceHook: unknown;
  /**
   * Stays unset when the browser can't create one, hence the optional call in destroy().
   */
  #observer?: PerformanceObserver;

  constructor(options: ResourceCollectorOptions) {
    const { core, sampling = 0.1, ignoreList = [], resourceHook, seedLogs } = options;
    super({ core, sampling, key: "resource", name: "VantrelResourceCollect" });
    if (!Array.isArray(ignoreList) || ignoreList.some((entry) => typeof entry !== "string"))
      throw new VantrelError(802);
    // Must be complete before init(), which filters the existing entries at once.
    this.ignoreList = [...defaultIgnoreList(), ...ignoreList];
    this.resourceHook = resourceHook;
    this.init();
    if (seedLogs) this.parseSeedLog(seedLogs);
  }

  init(): void {
    try {
      this.observeResource(performance.getEntriesByType("resource"));
      this.#observer = new PerformanceObserver((list) => this.observeResource(list.getEntries()));
      // Without the buffered ones, which were just taken.
      this.#observer.observe({ entryTypes: ["resource"] });
    } catch {
      report.error("801");
      const message = "PerformanceObserver 不存在无法收集数据";
      this.collectFailure({ message, category: "resource" });
    }
    // Outside the try, so failed elements are recorded even without an observer. Their error
    // events don't bubble; only the capture phase brings them to the window.
    pageWindow().addEventListener("error", this.resErrorListener, true);
  }

  parseSeedLog(seedLogs: readonly SeedLog[]): void {
    for (const { data, dimension, commonData } of seedLogs)
      if (data instanceof Event) this.onResError(data, { dimension, commonData });
  }

  observeResource(entries: readonly PerformanceEntry[]): void {
    for (const entry of entries) {
      if (!(entry instanceof PerformanceResourceTiming)) continue;
      const { name } = entry;
      const isIgnored =
        name.startsWith("data:") ||
        isIgnoredUrl(name, this.ignoreList) ||
        isIgnoredUrl(name, this.core?.ignoreList ?? []);
      // Service calls are left out here, while a script or style loaded by fetch stays in.
      if (isIgnored || getEntryKind(entry) !== "resource") continue;
      const data = {
        failed: false,
        ...computeTimingFields(RESOURCE_FIELDS_WITH_CACHE, entry),
        ...computeTimingFields(RESOURCE_ABSOLUTE_TIME_FIELDS, entry),
        encoded_body_size: entry.encodedBodySize,
        decoded_body_size: entry.decodedBodySize,
      };
      this.collect(data);
      // Put off because the first entries are handled inside the constructor, before anyone can
      // have subscribed; listeners added right after construction still get them.
      pageWindow().setTimeout(() => this.broadcastJs.emit(data), 0);
    }
  }

  readonly resErrorListener = (event: Event): void => this.onResError(event);

  readonly onResError = (event: Event, extra?: SeedExtra): void => {
    // A script's own error has them, and belongs to another collector.
    if (Reflect.get(event, "message") || Reflect.get(event, "lineno")) return;
    // Once its dispatch is over, an event has an empty composedPath(), so a replayed seed gets
    // res_path "" unless its own dimension brings one.
    const data = {
      failed: true,
      file: addressOf(event.target),
      res_path: getElementPath(event.composedPath()),
    };
    this.collect(data, extra);
    this.broadcastJs.emit(data);
  };

  /** Numbers are measurements, the rest describes. */
  collect(data: Fields, extra?: SeedExtra): void {
    // For example, {failed: false, file: "a.js", dns: 12} becomes dimension {failed, file} and
    // value {dns: 12}. Members of a seed's dimension win over those found here.
    const members = Object.entries(data);
    const isNumber = ([, member]: [string, unknown]) => typeof member === "number";
    this.baseCollect({
      dimension: {
        ...Object.fromEntries(members.filter((member) => !isNumber(member))),
        ...extra?.dimension,
      },
      value: Object.fromEntries(members.filter(isNumber)),
      commonData: extra?.commonData,
    });
  }

  destroy(): void {
    this.#observer?.disconnect();
    // The capture flag has to match the one used when adding, or nothing is removed.
    pageWindow().removeEventListener("error", this.resErrorListener, true);
  }
}

function addressOf(target: EventTarget | null): string {
  if (!(target instanceof Element)) return "";
  // An empty attribute would be read as the page's own address.
  if (target.getAttribute("src") === "" || target.getAttribute("href") === "") return "";
  // The properties give resolved addresses, where the attributes may hold relative ones.
  return String(Reflect.get(target, "src") || Reflect.get(target, "href") || "");
}

/** The element and all around it, as in "IMG#logo.avatar,BODY,HTML". */
export function getElementPath(path: readonly unknown[]): string {
  if (!Array.isArray(path)) return "";
  const names = path.map((element) => {
    if (!(element instanceof Element)) return "";
    // className is an object on SVG elements, so the attribute is read instead.
    const classes = element.getAttribute("class")?.split(/\s+/).filter(Boolean) ?? [];
    const id = element.id && `#${element.id}`;
    return [element.tagName + id, ...classes].join(".");
  });
  // The document and the window in an event's path aren't elements and drop out as empty names.
  return names.filter(Boolean).join(",");
}
