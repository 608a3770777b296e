import { buildErrorCode, CoreType, type ErrorRecord, RetryType } from "#player/base";
import type { FallbackType } from "../fallback/fallback-type.ts";

/** One attempt of the kernel to get over a failure. */
export interface RetryEvent {
  type: RetryType;
  message: string;
  fallback?: FallbackType;
  code?: number;
  /** The error that a fallback took over. */
  errorData?: ErrorRecord;
  /** The core that failed. */
  core?: CoreType;
  /** Position in whole seconds, and the page's clock in ms; the kernel adds what is missing. */
  pos?: number;
  ts?: number;
  /** How many attempts a merged record stands for. */
  count?: number;
}

/** An attempt as reports carry it. */
type RetryBeacon = Pick<
  RetryEvent,
  "message" | "pos" | "ts" | "code" | "core" | "count" | "fallback"
>;

const BEACON_LENGTH = 10;

/** What has been retried, oldest first. */
export class RetryRecord {
  private events: RetryEvent[] = [];

  append(event: RetryEvent): void {
    this.events.push(event);
  }

  clear(): void {
    this.events = [];
  }

  get hasData(): boolean {
    return this.events.length > 0;
  }

  get retryCount(): number {
    return this.events.reduce((sum, { count = 1 }) => sum + (count > 0 ? count : 1), 0);
  }

  /** The failure that led away from playback through media-source buffers. */
  getLastMseError(): ErrorRecord | undefined {
    const error = this.events.findLast(({ core }) => core === CoreType.mse)?.errorData;
    if (error) error.code = buildErrorCode(error.details, error.reason, error.statusCode);
    return error;
  }

  get beacon(): RetryBeacon[] {
    return toBeacon(this.events);
  }

  /** Counts runs of repeated requests as one entry each. */
  get mergedBeacon(): RetryBeacon[] {
    const merged: RetryEvent[] = [];
    let before: RetryEvent | undefined;
    for (const event of this.events) {
      const run = merged.at(-1);
      if (run && event.type === RetryType.LOADER && before?.type === RetryType.LOADER)
        run.count = (run.count ?? 1) + 1;
      else merged.push({ ...event });
      before = event;
    }
    return toBeacon(merged);
  }
}

function toBeacon(events: RetryEvent[]): RetryBeacon[] {
  return events.slice(-BEACON_LENGTH).map(({ message, pos, ts, code, core, count, fallback }) => ({
    message,
    pos,
    ts,
    ...(code !== undefined && { code }),
    ...(core !== undefined && { core }),
    ...(count !== undefined && { count }),
    ...(fallback !== undefined && { fallback }),
  }));
}
