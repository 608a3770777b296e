import type { Fields } from "../../shared/records.ts";
import { report } from "../core/report.ts";

/** A response as the page's own hook may judge it. */
interface ApiCall {
  type: string;
  duration: number;
  request?: unknown;
  response: unknown;
  error?: unknown;
  performance?: unknown;
}

interface ApiJudgement {
  response_msg?: unknown;
  response_code?: unknown;
  status?: unknown;
  custom_failed?: unknown;
  /** Nothing is recorded of the request. */
  intercept_report?: unknown;
  broadcast_info?: unknown;
}

export type ApiHook = (call: ApiCall) => ApiJudgement | undefined;

const MESSAGE_LENGTH = 100;

/** What the page's hook says of a response, as far as it can be recorded. */
export function customHook(hook: ApiHook | undefined, call: ApiCall): Fields {
  if (hook === undefined) return {};
  if (typeof hook !== "function") {
    report.warn("300");
    return {};
  }
  let judgement: ApiJudgement | undefined;
  try {
    judgement = hook(call);
  } catch (error) {
    report.warn("301", error);
    return {};
  }
  if (!judgement) {
    report.warn("302");
    return {};
  }
  const { response_msg, response_code, status, custom_failed } = judgement;
  const fields: Fields = {
    ...(judgement.intercept_report === true && { intercept_report: true }),
    response_msg: response_msg === undefined ? undefined : shorten(response_msg),
    response_code: readNumber(response_code, "304"),
    status: readNumber(status, "305"),
    broadcast_info: judgement.broadcast_info,
  };
  if (typeof custom_failed === "boolean") fields.custom_failed = custom_failed;
  else if (custom_failed !== undefined) report.warn("306");
  // An absent judgement must not hide what is known of the response.
  return Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== undefined));
}

function shorten(message: unknown): string {
  let text: string | undefined;
  try {
    text = JSON.stringify(message);
  } catch {}
  if (text === undefined) {
    report.warn("303");
    return "response_msg返回结果异常";
  }
  if (text.length > MESSAGE_LENGTH) report.warn("307");
  return text.slice(0, MESSAGE_LENGTH);
}

function readNumber(value: unknown, code: string): number | undefined {
  if (value === undefined || value === null) return undefined;
  const number = Number(value);
  if (!Number.isNaN(number)) return number;
  report.warn(code);
  return undefined;
}
