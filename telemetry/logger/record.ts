/*
 * Builds the record of one logged event from its type and the collected input. buildLogRecord
 * chooses the shape: statistic types become a stat_package under their lower-case name, while
 * other types go through buildContent, which puts a view, a custom event, a video or a task in the
 * member that the protocol expects. LogRecord then adds the time, the session and a number from a
 * stored counter. Under protocol 2 the page descriptors in the input may be changed in place, so a
 * caller can't count on getting them back as they were.
 */
import { nextStoredCounter } from "../shared/counters.ts";
import { absFloor, timeZoneLabel } from "../shared/environment.ts";
import { pageState } from "../shared/page-state.ts";
import { copyAsJson, isRecord } from "../shared/records.ts";
import { buildShowEvent, buildTaskEvent, type EventInput } from "./events.ts";
import type { UrlPackageJson } from "./page.ts";

interface RecordContent {
  event_id?: string;
  event_package?: object;
  stat_package?: object;
}

const has = (value: object | undefined, member: string) =>
  value !== undefined && Object.hasOwn(value, member);

/** One event, as a collector stores it. Its members are sent in this order. */
export class LogRecord {
  readonly client_timestamp = absFloor(Date.now());
  client_increment_id = 0;
  readonly session_id = pageState.sessionId;
  event_id?: string = "";
  time_zone?: string;
  event_package?: object;
  stat_package?: object;
  /** Protocol 2 has no common part of the package. */
  common_package?: object;

  constructor(content: RecordContent, isV2: boolean) {
    if (!isV2) this.time_zone = timeZoneLabel;
    // The content must be in place before the number is drawn, since genIncrementId picks its
    // counter by stat_package. An event_id of undefined in the content also replaces the empty
    // default, so JSON leaves the member out.
    Object.assign(this, content);
    this.genIncrementId();
  }

  /**
   * Custom statistics count apart from the rest: a click, a view, a custom event and another click
   * get 0, 1, 0 and 2 when both counters start at 0. Under protocol 2 a CUSTOM event sits in
   * event_package and so draws from the general counter.
   */
  genIncrementId(): void {
    const key = this.isCustomStatEvent()
      ? "SONDREL_CUSTOM_INCREAMENT_ID_KEY"
      : "SONDREL_INCREAMENT_ID_KEY";
    this.client_increment_id = nextStoredCounter(key);
  }

  isCustomStatEvent(): boolean {
    return has(this.stat_package, "custom_stat_event");
  }

  /** The kind by which protocol 2 counts. */
  getEventType(): "showEvent" | "clickEvent" | "taskEvent" | "customEvent" {
    if (has(this.event_package, "show_event")) return "showEvent";
    if (has(this.event_package, "click_event")) return "clickEvent";
    return has(this.event_package, "task_event") ? "taskEvent" : "customEvent";
  }
}

export interface RecordInput extends EventInput {
  eventId?: string;
  [field: string]: unknown;
}

const statisticTypes = new Set([
  "HEART_BEAT_EVENT",
  "LAUNCH_EVENT",
  "APP_USAGE_STAT_EVENT",
  "EXCEPTION_EVENT",
  "DEVICE_STAT_EVENT",
]);

/** @param type of the record, in upper case */
export function buildLogRecord(type: string, input: RecordInput, isV2: boolean): LogRecord {
  if (isV2 && type !== "VANTREL" && type !== "CUSTOM") {
    renamePage(input.currentUrlPackage);
    renamePage(input.referUrlPackage);
  }
  if (statisticTypes.has(type)) {
    const { currentUrlPackage, referUrlPackage, taskType, ...content } = input;
    // Copied: a value that can't be sent fails here, and not with the whole package.
    const stat_package = { [type.toLowerCase()]: copyAsJson(content) };
    return new LogRecord({ stat_package }, isV2);
  }
  return new LogRecord({ event_id: input.eventId, ...buildContent(type, input, isV2) }, isV2);
}

function buildContent(type: string, input: RecordInput, isV2: boolean): RecordContent {
  const sessionId = pageState.sessionId;
  switch (type) {
    case "PV":
    case "SHOW":
      // For a view the caller's type is what happened to the page, such as "leave", so it moves to
      // action and the record's own type takes its place.
      return { event_package: buildShowEvent({ ...input, type, action: input.type }, isV2) };
    case "CUSTOM":
    case "CUSTOM_STAT_EVENT": {
      const event = buildCustomStatEvent(input);
      return isV2
        ? { event_package: { custom_event: event } }
        : { stat_package: { custom_stat_event: event } };
    }
    case "VANTREL":
      return { stat_package: { custom_stat_event: buildCustomStatEvent(input) } };
    case "VIDEO": {
      const params = isRecord(input.params) ? input.params.params : undefined;
      if (!isV2)
        return { event_package: buildTaskEvent({ ...input, type, sessionId, params }, isV2) };
      const pages = {
        url_package: input.currentUrlPackage,
        refer_url_package: input.referUrlPackage,
      };
      // The pages come last, so a parameter named url_package can't replace them.
      return { stat_package: { video_stat_event: { ...asFields(params), ...pages } } };
    }
    default:
      return { event_package: buildTaskEvent({ ...input, type, sessionId }, isV2) };
  }
}

/** The page and the caller's parameters as one JSON text. */
export function buildCustomStatEvent(input: EventInput, further?: object) {
  // A parameter named url_package wins over the page here, and further wins over both.
  const { name, params, currentUrlPackage, referUrlPackage } = input;
  return {
    key: name,
    value: JSON.stringify({
      url_package: currentUrlPackage,
      refer_url_package: referUrlPackage,
      ...asFields(params),
      ...further,
    }),
  };
}

/** A single value stands under its own name, as a text would be taken apart into its letters. */
function asFields(params: unknown): object {
  if (isRecord(params)) return params;
  return params === undefined || params === null ? {} : { params };
}

/**
 * A descriptor without a page is left alone, so one that serves several records is renamed once.
 */
function renamePage(descriptor?: UrlPackageJson): void {
  if (!descriptor || descriptor.page === undefined) return;
  descriptor.page2 = descriptor.page;
  delete descriptor.page;
}
