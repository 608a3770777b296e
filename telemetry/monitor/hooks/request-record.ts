import { messageOf } from "../../shared/records.ts";
import { report } from "../core/report.ts";
import { parseTracemarkString, type TraceFields } from "./trace.ts";

/** What failed in a request. */
interface RequestFailure {
  timestamp: number;
  data: { name: string; message: string; stack?: string };
}

/** What the hooks add to a request. */
export interface RequestNotes extends TraceFields {
  id: string;
  has_tracemark_str?: boolean;
  /** The body, for the judgement of the page's own hook. It never leaves the page. */
  _config?: unknown;
  error_occurred?: boolean;
  log_entity?: RequestFailure[];
}

export interface RequestRecord extends RequestNotes {
  readonly url: string;
  readonly method: string;
}

/** An answer, or what is known when none came. */
export interface ResponseRecord {
  readonly status: number;
  readonly statusText: unknown;
  readonly headers?: Headers | Readonly<Record<string, string>>;
  /** The body. */
  readonly data?: unknown;
  readonly text?: unknown;
  readonly finalUrl?: string;
  readonly aborted?: boolean;
}

/** Just before a request goes out. */
export type BeforeHook = (request: RequestRecord) => void;
/** Once, when it has ended. */
export type AfterHook = (request: RequestRecord, response: ResponseRecord, error?: unknown) => void;
/** The trace header to add, empty for none. */
export type TraceFunction = (request: RequestRecord) => string;

export const newRequestId = () => `__vantrel_${Math.random().toString(36).slice(2, 8)}`;

/** Notes the header that the page has set itself, or else the one that it gets. */
export function noteTrace(
  request: RequestRecord,
  own: string | null,
  trace: TraceFunction,
): string {
  if (own) request.has_tracemark_str = true;
  const value = own || trace(request);
  Object.assign(request, parseTracemarkString(value));
  return own ? "" : value;
}

/** A failure to observe a request must not become one of the request. */
export function observe(action: () => void): void {
  try {
    action();
  } catch (error) {
    report.warn(messageOf(error));
  }
}
