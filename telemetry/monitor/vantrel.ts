import type { SeedLog } from "../shared/page-globals.ts";
import { pageWindow } from "../shared/page-window.ts";
import { type Fields, isRecord } from "../shared/records.ts";
import { type ApiCollectorOptions, VantrelAPICollect } from "./collectors/api.ts";
import { type ErrorCollectorOptions, VantrelErrorCollect } from "./collectors/errors.ts";
import { type EventCollectorOptions, VantrelEventCollect } from "./collectors/events.ts";
import {
  type NavigationCollectorOptions,
  type StageOptions,
  VantrelNavigationCollect,
} from "./collectors/load.ts";
import { type ResourceCollectorOptions, VantrelResourceCollect } from "./collectors/resource.ts";
import { VantrelChromeMetricsCollect, type VitalOptions } from "./collectors/vitals.ts";
import { type CoreConfig, type MonitorLogger, VantrelCore } from "./core/core.ts";
import { seedStoreOf } from "./core/stores.ts";
import { MONITOR_VERSION } from "./core/vantrel-record.ts";

type Own<Options> = Omit<Options, "core" | "sampling" | "seedLogs" | "ignoreList">;

export interface VantrelOptions
  extends Omit<CoreConfig, "ignoreList" | "queueConfig">,
    Own<NavigationCollectorOptions>,
    Own<ApiCollectorOptions>,
    Own<ResourceCollectorOptions>,
    Own<EventCollectorOptions>,
    Own<ErrorCollectorOptions>,
    VitalOptions {
  /** Addresses of requests and resources that are not recorded. */
  ignoreList?: readonly string[];
  apiSampling?: number;
  resourceSampling?: number;
  // Each leaves a collector out.
  unuseAPIPlugin?: boolean;
  unuseResourcePlugin?: boolean;
  unuseErrorPlugin?: boolean;
}

interface SeedLogs {
  errorQueue?: SeedLog[];
  resourceQueue?: SeedLog[];
  eventQueue?: SeedLog[];
}

/** The performance monitor of a page. It sends through the event logger that it is bound to. */
export class Vantrel {
  static readonly key = "vantrel";
  static readonly version = MONITOR_VERSION;

  readonly core: VantrelCore;
  readonly navigationCollect: VantrelNavigationCollect;
  readonly apiCollect?: VantrelAPICollect;
  readonly resourceCollect?: VantrelResourceCollect;
  readonly chromeMetricsCollect: VantrelChromeMetricsCollect;
  readonly eventCollect: VantrelEventCollect;
  readonly action: VantrelEventCollect["action"];
  readonly errorCollect?: VantrelErrorCollect;
  sondrel?: MonitorLogger;

  constructor(options: VantrelOptions) {
    // The core refuses options that are none.
    const core = new VantrelCore(isRecord(options) ? coreConfig(options) : options);
    const { ignoreList, apiSampling, resourceSampling } = options;
    this.core = core;
    this.sondrel = options.sondrel;
    const navigation = new VantrelNavigationCollect({ ...options, core });
    this.navigationCollect = navigation;

    if (!options.unuseAPIPlugin) {
      this.apiCollect = new VantrelAPICollect({
        ...options,
        core,
        sampling: apiSampling,
        ignoreList,
      });
      this.apiCollect.broadcastApiHook.on(navigation.dealAPIHook);
      this.apiCollect.broadcastApi.on(navigation.dealAPI);
    }
    const { resourceQueue, eventQueue, errorQueue } = this.parseSeedLog(core.config.projectId);
    if (!options.unuseResourcePlugin) {
      const { resourceHook } = options;
      const sampling = resourceSampling;
      const own = { sampling, ignoreList, resourceHook, seedLogs: resourceQueue };
      this.resourceCollect = new VantrelResourceCollect({ core, ...own });
      this.resourceCollect.broadcastJs.on(navigation.addMainJSResult);
    }
    this.chromeMetricsCollect = new VantrelChromeMetricsCollect({ core, options });
    const { eventNameSample } = options;
    this.eventCollect = new VantrelEventCollect({ core, seedLogs: eventQueue, eventNameSample });
    this.action = this.eventCollect.action;
    if (!options.unuseErrorPlugin)
      this.errorCollect = new VantrelErrorCollect({ ...options, core, seedLogs: errorQueue });
    const seedStore = pageWindow().__vantrelSeedStore__;
    if (seedStore) seedStore.isCoreReady = true;
  }

  /** What an early script has kept for this project, which is then replayed once. */
  parseSeedLog(projectId: string): SeedLogs {
    const store = seedStoreOf(projectId);
    const queue = store?.queue ?? [];
    if (!store || queue.length === 0) return {};
    store.queue = [];
    const ofKind = (kind: string) => queue.filter(({ key }) => key === kind);
    return {
      errorQueue: ofKind("error"),
      resourceQueue: ofKind("resource"),
      eventQueue: ofKind("event"),
    };
  }

  /** For a logger that takes the monitor as its plugin. */
  apply(logger?: MonitorLogger): void {
    if (logger) this.bindSondrel(logger);
  }

  bindSondrel(logger: MonitorLogger): void {
    this.sondrel = logger;
    void this.core.bindSondrel(logger);
  }

  event(dimension: Fields, value?: Fields): void {
    this.eventCollect.event(dimension, value);
  }

  customStage(name: string, options?: StageOptions): void {
    this.navigationCollect.customStage(name, options);
  }

  setDimensions(dimensions: Fields): void {
    this.core.setDimensions(dimensions);
  }

  /** Marks the first meaningful paint; now, unless a time is given. */
  fmp(at?: number | { timestamp?: number } | null): void {
    if (typeof at === "number") this.navigationCollect.fmp(at);
    else this.navigationCollect.fmp(at?.timestamp || undefined);
  }

  captureException(error: unknown): void {
    if (this.errorCollect) this.errorCollect.captureException(error);
    else console.warn("902");
  }

  /** Ends the observation. What was collected is still sent. */
  destroy(): void {
    this.navigationCollect.destroy();
    this.apiCollect?.destroy();
    this.resourceCollect?.destroy();
    this.eventCollect.destroy();
    this.errorCollect?.destroy();
  }
}

function coreConfig(options: VantrelOptions): CoreConfig {
  const { sondrel, projectId, sampling, httpReportFirst = false, customDimensions } = options;
  return { sondrel, projectId, sampling, httpReportFirst, customDimensions };
}

const page = pageWindow();
if (typeof page.Vantrel !== "function") page.Vantrel = Vantrel;
