import type { LogRecord } from "./record.ts";

export interface Protocol3Data {
  common: object;
  logs: LogRecord[];
}
export interface Protocol2Data {
  log: { event: LogRecord[] };
}

/** What one request carries. Callers of the sender may have data of their own. */
export interface LogPackage {
  url: string;
  data: object | string;
  /** How it is sent, added on the way. */
  isDebug?: boolean;
  isDrained?: boolean;
  timeout?: number;
  forceSendBeacon?: boolean;
}

/** Hears of an error, or of nothing when the package was taken. */
export type Completion = (error?: unknown) => void;

/** Takes the place of the requests, as in a host application. */
export type Sender = (logPackage: LogPackage, completion: Completion) => void;
