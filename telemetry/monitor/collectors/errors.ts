import type { SeedLog } from "../../shared/page-globals.ts";
import { pageWindow } from "../../shared/page-window.ts";
import type { Fields } from "../../shared/records.ts";
import type { VantrelCore } from "../core/core.ts";
import { report } from "../core/report.ts";
import { VantrelCollector } from "./collector.ts";
import { type ErrorFields, normalizeError } from "./describe-error.ts";

interface Correction {
  msg?: string;
  file?: unknown;
  line?: unknown;
  col?: unknown;
  /** Nothing is recorded. */
  intercept_report?: boolean;
}

export interface ErrorCollectorOptions {
  core: VantrelCore;
  /** The application's correction of a record. */
  errorHook?: (fields: ErrorFields) => Correction | undefined;
  ignoreGlobalError?: boolean;
  ignoreGlobalUnhandledRejection?: boolean;
  /** Errors from before the monitor was there. */
  seedLogs?: readonly SeedLog[];
}

type SeedExtra = Pick<SeedLog, "dimension" | "commonData">;

const MESSAGE_LENGTH = 7000;
/** An error that comes again within this time is the same. */
const REPEAT_TIME = 2000;
let recentErrors: ErrorFields[] = [];

const isEqual = (one: ErrorFields, other: ErrorFields) =>
  (["msg", "stack", "file", "line", "col"] as const).every((name) => one[name] === other[name]);

/** Records errors of scripts: uncaught ones, and those that the application hands over. */
export class VantrelErrorCollect extends VantrelCollector {
  readonly config: ErrorCollectorOptions;
  #isDestroyed = false;

  constructor(options: ErrorCollectorOptions) {
    super({ core: options.core, key: "error", name: "VantrelErrorCollect" });
    this.config = options;
    this.init();
    if (options.seedLogs) this.parseSeedLog(options.seedLogs);
  }

  init(): void {
    const { errorHook, ignoreGlobalError, ignoreGlobalUnhandledRejection } = this.config;
    if (typeof errorHook !== "function") report.warn("601");
    recentErrors = [];
    const page = pageWindow();
    if (!ignoreGlobalError) page.addEventListener("error", this.errorListener, true);
    if (!ignoreGlobalUnhandledRejection)
      page.addEventListener("unhandledrejection", this.promiseErrorListener);
  }

  parseSeedLog(seedLogs: readonly SeedLog[]): void {
    for (const { data, dimension, commonData } of seedLogs) {
      const extra = { dimension, commonData };
      if (!(data instanceof Event)) this.captureException(data);
      else if (data.type === "unhandledrejection") this.onPromiseError(data, extra);
      else this.onError(data, extra);
    }
  }

  readonly errorListener = (event: Event): void => this.onError(event);
  readonly promiseErrorListener = (event: Event): void => this.onPromiseError(event);

  readonly onError = (event: Event, extra?: SeedExtra): void => {
    // An element that failed to load fires the same event, and belongs to another collector.
    if (!(event instanceof ErrorEvent) || (!event.message && !event.lineno)) return;
    const { filename: file, lineno: line, colno: col } = event;
    const fields = normalizeError("Global Uncaught Exception", event.error, event);
    this.isSameErrorAndReport({ ...fields, file, line, col }, extra);
  };

  readonly onPromiseError = (event: Event, extra?: SeedExtra): void => {
    const reason: unknown = Reflect.get(event, "reason");
    this.isSameErrorAndReport(normalizeError("Unhandled Promise Rejection", reason), extra);
  };

  captureException(error: unknown): void {
    if (this.#isDestroyed) report.warn("600");
    else this.isSameErrorAndReport(normalizeError("Captured Exception", error));
  }

  isSameErrorAndReport(fields: ErrorFields, extra?: SeedExtra): void {
    if (recentErrors.some((recent) => isEqual(recent, fields))) return;
    recentErrors.push(fields);
    pageWindow().setTimeout(() => {
      recentErrors = recentErrors.filter((recent) => recent !== fields);
    }, REPEAT_TIME);
    this.collect(fields, extra);
  }

  collect(fields: ErrorFields, extra?: SeedExtra): void {
    const correction = this.#correct(fields);
    if (correction?.intercept_report) return;
    const { msg: corrected, file, line, col } = correction ?? {};
    const place = Object.entries({ file, line, col }).filter(([, value]) => value !== undefined);
    let msg = corrected ?? fields.msg;
    if (typeof msg === "string" && msg.length > MESSAGE_LENGTH) {
      report.warn("603");
      msg = `${msg.slice(0, MESSAGE_LENGTH)}<<< ……`;
    }
    const dimension: Fields = {
      ...fields,
      ...extra?.dimension,
      ...Object.fromEntries(place),
      msg,
    };
    this.baseCollect({ dimension, commonData: extra?.commonData });
  }

  #correct(fields: ErrorFields): Correction | undefined {
    try {
      return this.config.errorHook?.(fields);
    } catch (error) {
      report.error("602", error);
      return undefined;
    }
  }

  destroy(): void {
    this.#isDestroyed = true;
    pageWindow().removeEventListener("error", this.errorListener, true);
    pageWindow().removeEventListener("unhandledrejection", this.promiseErrorListener);
  }
}
