import type { Fields } from "./records.ts";

/** A class of loggers, where the code of other teams in the page finds it. */
export interface PublishedLogger {
  /** Its place in the registry. */
  _classId?: number;
}

export interface Silenceable {
  silence(flag: boolean): void;
}

/** All loggers of the page. The object may have been made by somebody else, without the lists. */
export interface LoggerRegistry {
  _silenced?: boolean;
  constructors?: PublishedLogger[];
  instances?: Silenceable[];
  /** Silences every logger of the page, and those of later pages in this window. */
  silence?(flag: boolean): void;
}

/** Prepared by a page that hosts others: takes the class, and gives plugins their logger. */
export interface HostLogger {
  Factory?: PublishedLogger;
  sondrel?: { addPluginInstance(plugin: object): void };
  config?: unknown;
}

/** Something that happened before the monitor was there. */
export interface SeedLog {
  key: string;
  /** An error, or the browser's event of it. */
  data?: unknown;
  value?: Fields;
  dimension?: Fields;
  commonData?: Fields;
}

export interface SeedStore {
  projectId?: string;
  vantrel_init_time?: number;
  queue?: SeedLog[];
  isCoreReady?: boolean;
}
