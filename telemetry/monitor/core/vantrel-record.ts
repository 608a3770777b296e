import type { Fields } from "../../shared/records.ts";

export const MONITOR_VERSION = "1.2.16";

export const VantrelRecordKey = {
  LOAD: "load",
  RES: "resource",
  API: "api",
  ERROR: "error",
  SDK_ERROR: "sdk_error",
  CUSTOM: "custom",
  BATCH: "batch",
  EVENT: "event",
  BLOOD: "blood",
  RUNTIME: "runtime",
} as const;
export type VantrelRecordKey = (typeof VantrelRecordKey)[keyof typeof VantrelRecordKey];

/** What a collector has seen: descriptions and measurements, apart. */
export interface VantrelRecord {
  key: VantrelRecordKey;
  dimension: Fields;
  /** Milliseconds, bytes, times since the epoch and counts. */
  value: Fields;
}

/** A record as it is sent, with what the core knows of page and application. */
export interface SentRecord extends VantrelRecord {
  h5_extra_attr?: string;
  url_package?: object;
  refer_url_package?: object;
  /** The address at which a record was held back. */
  base_href?: string;
  [field: string]: unknown;
}
