import { absFloor } from "../shared/environment.ts";
import { isRecord, ownMember } from "../shared/records.ts";
import type { UrlPackageJson } from "./page.ts";

// Codes of the collectors.
type Codes = Readonly<Record<string, number>>;

export const ActionStatus: Codes = { UNKNOWN_STATUS: 0, SUCCESS: 1, FAIL: 2 };
export const ActionType: Codes = {
  UNKNOWN_ACTION_TYPE: 0,
  CLICK: 1,
  LEFT_PULL: 2,
  RIGHT_PULL: 3,
  UP_PULL: 4,
  DOWN_PULL: 5,
};
export const LogDirection: Codes = { UNKNOWN2: 0, UP: 1, DOWN: 2, LEFT: 3, RIGHT: 4 };
export const LogTaskStatus: Codes = {
  UNKNOWN_STATUS: 0,
  START: 1,
  RETRY: 2,
  PAUSE: 3,
  RESUME: 4,
  PENDING: 5,
  PROCESSING: 6,
  SUCCESS: 7,
  FAIL: 8,
  CANCEL: 9,
  FINISH: 10,
};
export const OperationType: Codes = {
  UNKNOWN_OPERATION: 0,
  CLICK: 1,
  DOUBLE_CLICK: 2,
  TRIPLE_CLICK: 3,
  LONG_PRESS: 4,
  PULL: 5,
  DRAG: 6,
  SCALE: 7,
  PULL_DOWN: 8,
  PULL_UP: 9,
  RIGHT_CLICK: 10,
  AUTO: 11,
};
export const TaskEventType: Codes = {
  UNKNOWN_TYPE: 0,
  USER_OPERATION: 1,
  STAY_LENGTH_STAT_EVENT: 2,
  BACKGROUND_TASK_EVENT: 3,
};

const PageShowAction = { ENTER: 1, LEAVE: 2, RESUME: 3 } as const;
const SubAction = { PAGE_ENTER: 1, PAGE_LEAVE: 2, PAGE_RESUME: 3, PAGE_PAUSE: 4 } as const;
const ShowType = { PAGE_AUTO: 10, PAGE_CUSTOM: 11, ELEMENT: 12 } as const;
/** Protocol 2 knows pages only. */
const ShowTypeV2 = { UNKNOWN2: 0, PAGE: 1 } as const;

const codeOf = (codes: Codes, name = "") => ownMember(codes, name) ?? 0;

/** What a report says about itself, beside fields of the caller's own. */
export interface ReportOptions {
  /** Name of the element or task. */
  action?: string;
  /** Name and content of a custom event. */
  key?: string;
  value?: unknown;
  params?: unknown;
  /** Page of a page view, or the page that an element belongs to. */
  page?: string;
  /** A page of the event's own, in place of the current one. */
  urlPage?: { page?: string; identity?: string; params?: unknown };
  /** "enter", "leave", "visible" or "hidden" of a page view; the kind of a task. */
  type?: string;
  status?: string;
  actionType?: string;
  operationDirection?: string;
  /** Time at which the page was entered. */
  beginTime?: number;
  /** Sent by the plugin for page views. */
  auto?: boolean;
  eventId?: string;
  contentPackage?: unknown;
  /** Hears of the outcome; the event then leaves alone and at once. */
  callback?: (error?: unknown) => void;
  /** Of the monitor's reports. */
  serviceName?: string;
  [field: string]: unknown;
}

export interface EventInput {
  /** Of the record, or of the operation in a task event. */
  type?: string;
  /** Of a page view. */
  action?: string;
  name?: string;
  params?: unknown;
  status?: string;
  actionType?: string;
  taskType?: string;
  operationDirection?: string;
  beginTime?: number;
  auto?: boolean;
  sessionId?: string;
  contentPackage?: unknown;
  currentUrlPackage?: UrlPackageJson;
  referUrlPackage?: UrlPackageJson;
}

/** How long the user has stayed on the page; shared by all loggers of the page. */
const stay: { isFirstLoad: boolean; enteredAt?: number } = {
  isFirstLoad: true,
  enteredAt: Date.now(),
};

function stayLength(beginTime = stay.enteredAt): number {
  return beginTime ? absFloor(Date.now() - beginTime) : 0;
}

/** A page view, or an element that was shown. */
export function buildShowEvent(input: EventInput, isV2: boolean): { show_event: object } {
  const { status, actionType, currentUrlPackage, referUrlPackage, contentPackage } = input;
  const actionCode = actionType ? codeOf(ActionType, actionType) : ActionType.CLICK;
  const common = {
    status: status ? codeOf(ActionStatus, status) : ActionStatus.SUCCESS,
    [isV2 ? "show_type" : "action_type"]: actionCode,
    url_package: currentUrlPackage,
    refer_url_package: referUrlPackage,
    [isV2 ? "content_wrapper" : "content_package"]: contentPackage,
  };
  if (input.type === "PV") return { show_event: { ...describePageView(input, isV2), ...common } };
  return {
    show_event: {
      action: isV2 ? 0 : PageShowAction.ENTER,
      type: isV2 ? ShowTypeV2.UNKNOWN2 : ShowType.ELEMENT,
      sub_action: isV2 ? 0 : SubAction.PAGE_ENTER,
      element_package: describeElement(input.name ?? "", input.params, isV2),
      ...common,
    },
  };
}

function describePageView({ action, beginTime, auto }: EventInput, isV2: boolean) {
  const first_load = isV2 ? undefined : stay.isFirstLoad;
  stay.isFirstLoad = false;
  const isLeaving = action === "leave" || action === "hidden";
  const stay_length = isLeaving ? stayLength(beginTime) : 0;
  if (isLeaving) stay.enteredAt = undefined;
  if (action === "enter" || action === "visible") stay.enteredAt = Date.now();

  const autoType = auto ? ShowType.PAGE_AUTO : ShowType.PAGE_CUSTOM;
  return {
    ...pageActionCodes(action),
    type: isV2 ? ShowTypeV2.PAGE : autoType,
    first_load,
    time_cost: 0,
    stay_length,
  };
}

function pageActionCodes(action?: string) {
  switch (action) {
    case "leave":
      return { action: PageShowAction.LEAVE, sub_action: SubAction.PAGE_LEAVE };
    case "visible":
      return { action: PageShowAction.RESUME, sub_action: SubAction.PAGE_RESUME };
    case "hidden":
      return { action: PageShowAction.LEAVE, sub_action: SubAction.PAGE_PAUSE };
    default:
      return { action: PageShowAction.ENTER, sub_action: SubAction.PAGE_ENTER };
  }
}

const describeElement = (name: string | undefined, params: unknown, isV2: boolean) => ({
  [isV2 ? "action2" : "action"]: name,
  params: params === undefined ? undefined : JSON.stringify(params),
});

/** What the user did, or a task that went on by itself. */
export function buildTaskEvent(
  input: EventInput,
  isV2: boolean,
): { task_event: object } | { click_event: object } {
  const { type, taskType, name, params, sessionId } = input;
  const common = {
    url_package: input.currentUrlPackage,
    refer_url_package: input.referUrlPackage,
    element_package: describeElement(name, params, isV2),
    [isV2 ? "content_wrapper" : "content_package"]: input.contentPackage,
  };
  const status = codeOf(LogTaskStatus, input.status);
  const operation = codeOf(OperationType, type) || OperationType.CLICK;
  const direction = codeOf(LogDirection, input.operationDirection);
  if (!isV2) {
    return {
      task_event: {
        type: codeOf(TaskEventType, taskType) || TaskEventType.USER_OPERATION,
        status,
        operation_type: operation,
        operation_direction: direction,
        session_id: sessionId,
        ...common,
      },
    };
  }
  const isClick = taskType ? taskType === "USER_OPERATION" : type === "CLICK";
  return isClick
    ? { click_event: { type: operation, direction, ...common } }
    : { task_event: { action2: name, status, ...common } };
}

const isCustom = (type: string) => type === "CUSTOM" || type === "CUSTOM_EVENT";

/** The arguments of `collect`, which come as texts or as one record, which is then changed in place. */
export function normalizeCollectArgs(
  type: string,
  second: string | ReportOptions = {},
  params?: unknown,
  content?: unknown,
): [type: string, options: ReportOptions] {
  const eventType = type.toUpperCase();
  if (!isRecord(second)) {
    const contentPackage = content;
    if (isCustom(eventType)) return [eventType, { contentPackage, key: second, value: params }];
    const place = eventType === "PV" ? { page: second } : { action: second };
    return [eventType, { contentPackage, params, ...place }];
  }
  if (isCustom(eventType)) {
    if (second.action && !second.key) second.key = second.action;
    if (second.params && !second.value) second.value = second.params;
  }
  return [eventType, second];
}
