import { attempt } from "../../shared/page-window.ts";
import { isRecord } from "../../shared/records.ts";

export interface ErrorFields {
  error_type: "script";
  /** Name of the error's class, or what was thrown in its place. */
  error_cons_type: string;
  msg: string;
  stack?: string;
  file?: unknown;
  line?: unknown;
  col?: unknown;
}

/** The browser's word for an error of another origin's script. */
const CROSS_ORIGIN = "Script error.";

/** @param prefix says how the error was met */
export function normalizeError(
  prefix: string,
  error: unknown,
  event?: { message?: string; stack?: unknown },
): ErrorFields {
  const stack = stackOf(error) ?? stackOf(event);
  return { error_type: "script", ...describe(prefix, error, event?.message), stack };
}

/** Anything can be thrown, and some of it has a stack without being an error. */
function stackOf(thrown: unknown): string | undefined {
  const stack = isRecord(thrown) ? attempt(() => thrown.stack) : undefined;
  return typeof stack === "string" ? stack : undefined;
}

function describe(prefix: string, error: unknown, message = "") {
  if (error instanceof Error)
    return { error_cons_type: error.name || "Error", msg: messageOfError(error) };
  const isMissing = error === undefined || error === null;
  const isUseful = message && message !== "Uncaught undefined" && message !== "Uncaught null";
  if (isMissing && isUseful) {
    const error_cons_type = message === CROSS_ORIGIN ? "CrossOriginError" : "Error";
    return { error_cons_type, msg: `${prefix} - message: ${message}` };
  }
  const error_cons_type = error === null ? "null" : typeof error;
  return { error_cons_type, msg: `${prefix} - value: ${describeValue(error)}` };
}

/** A host application's errors tell more than their message. */
function messageOfError(error: Error): string {
  const toJSON: unknown = Reflect.get(error, "toJSON");
  if (error.name !== "BridgeError" || typeof toJSON !== "function") return error.message;
  const details = attempt(() => {
    const members: unknown = toJSON.call(error);
    const { name, message, ...rest } = isRecord(members) ? members : {};
    return JSON.stringify(rest);
  });
  return details === undefined ? error.message : `${error.message} (${details})`;
}

function describeValue(value: unknown): string {
  if (value === null) return "<NULL>";
  if (value === undefined) return "<UNDEFINED>";
  if (value === "") return "<EMPTY>";
  const json = typeof value === "object" ? attempt(() => JSON.stringify(value)) : undefined;
  return json || attempt(() => String(value)) || "<UNKNOWN>";
}
