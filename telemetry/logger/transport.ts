import { pageWindow } from "../shared/page-window.ts";
import { copyAsJson, isRecord, parseJson } from "../shared/records.ts";
import type { WebCommonPackage } from "./common-package.ts";
import type { LogConfig } from "./log-config.ts";
import type { Completion, LogPackage, Protocol2Data, Protocol3Data } from "./log-package.ts";
import type { LogRecord } from "./record.ts";
import { maskPackage } from "./send.ts";

const MOST_RECORDS = 50;
/** What a user misses after long work without a collector, against what is kept in memory. */
const MOST_FAILED_PACKAGES = 5;
const MOST_FAILED_RECORDS = 100;
/** After the page has begun to go away, each record leaves at once for this long. */
const DRAIN_TIME = 1000;

interface FailedPackage {
  url: string;
  data: Protocol3Data | Protocol2Data;
}

/** Collects records into packages, and keeps those that failed for one more attempt. */
export abstract class LogTransport {
  /** Records that leave in a microtask after the current task. */
  asyncQueue: LogRecord[] = [];
  /** Records that wait until no other has come for a while. */
  throttleQueue: LogRecord[] = [];
  /** Newest first. */
  errorQueue: FailedPackage[] = [];
  /** Empty where no collector is set. */
  url = "";
  vantrelUrl = "";
  isDebug = false;
  /** The page is going away. */
  drained = false;
  readonly isV2: boolean;
  readonly batchCount: number;
  readonly config: LogConfig;
  readonly commonPackage: WebCommonPackage;
  #waitTimer: number | undefined;

  constructor(config: LogConfig, commonPackage: WebCommonPackage) {
    const { maxBatchLength = 0, proto } = config;
    this.config = config;
    this.commonPackage = commonPackage;
    this.isV2 = proto === "v2";
    this.batchCount = maxBatchLength > 1 ? Math.min(maxBatchLength, MOST_RECORDS) : MOST_RECORDS;
  }

  /** Hands a package to the collector. */
  protected abstract sendLog(logPackage: LogPackage, completion?: Completion): void;

  send(record: LogRecord, immediate = false, callback?: Completion): void {
    if (this.isV2) {
      this.commonPackage.setAdditionalSeqIdPackage(record.getEventType());
      record.common_package = this.commonPackage.toJSON();
    }
    if (callback || this.drained) this.#sendLogs([record], callback);
    else if (immediate) this.#queueAtOnce(record);
    else this.#queueInBatch(record);
  }

  #queueAtOnce(record: LogRecord): void {
    this.asyncQueue.push(record);
    if (this.asyncQueue.length >= this.batchCount) this.flush();
    else
      queueMicrotask(() => {
        if (this.asyncQueue.length > 0) this.flush();
      });
  }

  #queueInBatch(record: LogRecord): void {
    this.throttleQueue.push(record);
    if (this.throttleQueue.length >= this.batchCount) {
      this.flush();
      return;
    }
    pageWindow().clearTimeout(this.#waitTimer);
    this.#waitTimer = pageWindow().setTimeout(() => this.flush(), this.config.wait);
  }

  /** Sends all that waits, as one package. */
  flush(callback?: Completion): void {
    const records = [...this.throttleQueue, ...this.asyncQueue];
    this.throttleQueue = [];
    this.asyncQueue = [];
    this.#sendLogs(records, callback);
  }

  /** The page is going away: what waits leaves now, and what still comes leaves at once. */
  drain(): void {
    this.drained = true;
    this.flush();
    this.#flushErrorLogs();
    pageWindow().setTimeout(() => {
      this.drained = false;
    }, DRAIN_TIME);
  }

  #sendLogs(records: LogRecord[], callback?: Completion): void {
    if (records.length === 0) {
      callback?.();
      return;
    }
    const failable: FailedPackage = { url: this.url, data: this.#buildData(records) };
    this.sendPackage(failable, (error) => {
      if (error) this.#keepFailed(failable);
      else this.#flushErrorLogs();
      callback?.(error);
    });
  }

  /** As it is now: a package that fails must not leave later in the name of the next user. */
  #buildData(records: LogRecord[]): Protocol3Data | Protocol2Data {
    if (this.isV2) return copyAsJson({ log: { event: records } });
    return { common: copyAsJson(this.commonPackage.toJSON()), logs: records };
  }

  sendPackage(logPackage: LogPackage, completion?: Completion): void {
    const { timeout, sender } = this.config;
    const prepared = { ...logPackage, isDebug: this.isDebug, isDrained: this.drained, timeout };
    try {
      if (typeof sender === "function")
        sender(maskPackage(prepared), (error) => completion?.(error));
      else this.sendLog(prepared, completion);
    } catch (error) {
      completion?.(error);
    }
  }

  #keepFailed({ url, data }: FailedPackage): void {
    const queue = this.errorQueue;
    if ("common" in data) {
      const common = withoutTimes(data.common);
      const commonText = JSON.stringify(common);
      const joined = queue.find(
        (failed) =>
          failed.url === url &&
          "common" in failed.data &&
          failed.data.logs.length + data.logs.length <= MOST_FAILED_RECORDS &&
          JSON.stringify(failed.data.common) === commonText,
      );
      if (joined && "common" in joined.data) {
        joined.data.logs.push(...data.logs);
        return;
      }
      queue.unshift({ url, data: { common, logs: [...data.logs] } });
    } else {
      queue.unshift({ url, data });
    }
    if (queue.length > MOST_FAILED_PACKAGES) queue.pop();
  }

  /** One more attempt for each; a package that fails again is lost. */
  #flushErrorLogs(): void {
    const failed = this.errorQueue;
    this.errorQueue = [];
    for (const logPackage of failed) this.sendPackage(logPackage);
  }

  /** The monitor's own way: one package for one record, neither queued nor sent again. */
  sendVantrel(record: LogRecord, serviceName?: string): void {
    const common = {
      ...this.commonPackage.toJSON(),
      ...(serviceName && { service_name: serviceName }),
    };
    this.sendPackage({ url: this.vantrelUrl || this.url, data: { common, logs: [record] } });
  }

  /** Spelt as callers know it. */
  destory(): void {
    pageWindow().clearTimeout(this.#waitTimer);
  }
}

/** Packages that differ only in the time of their sending can be joined. */
function withoutTimes(common: object): object {
  const text: unknown = Reflect.get(common, "h5_extra_attr");
  const attributes = typeof text === "string" ? parseJson(text) : undefined;
  if (!isRecord(attributes)) return common;
  const { http_seq_id, client_timestamp, ...kept } = attributes;
  return { ...common, h5_extra_attr: JSON.stringify(kept) };
}
