import { messageOf } from "../../shared/records.ts";
import {
  type AfterHook,
  type BeforeHook,
  newRequestId,
  noteTrace,
  observe,
  type RequestNotes,
  type RequestRecord,
  type ResponseRecord,
  type TraceFunction,
} from "./request-record.ts";
import { TRACE_HEADER } from "./trace.ts";

/** Says that a request's body can't be read. */
const UNREADABLE = "Vantrel: Request.text()失败";

const isText = (type: string | null) => /application\/json|text\/(html|plain)/.test(type ?? "");

type Fetch = typeof globalThis.fetch;
type Input = Parameters<Fetch>[0];

/**
 * Announces every request of the fetch function from now on. Answers a function that ends this.
 * @param copiesAnswer gives the after hook an answer of its own to read, at the cost of a copy
 */
export function hookFetch(
  before: BeforeHook,
  after: AfterHook,
  trace?: TraceFunction,
  copiesAnswer = false,
): () => void {
  const replaced = globalThis.fetch;

  globalThis.fetch = async (input: Input, options?: RequestInit) => {
    const request = describeRequest(input, options);
    // The page hears from the function itself what is wrong with it.
    if (!request) return replaced(input, options);
    const sent = trace ? addTrace(request, input, options, trace) : options;
    const body = readRequestBody(input, options);
    observe(() => before(request));

    try {
      const response = await replaced(input, sent);
      const text = isText(response.headers.get("content-type"))
        ? await response.clone().text()
        : undefined;
      request._config = await body;
      request.error_occurred = false;
      observe(() => after(request, describeResponse(response, text, copiesAnswer)));
      return response;
    } catch (error) {
      const { name, stack } = error instanceof Error ? error : new Error();
      request.error_occurred = true;
      request.log_entity = [
        { timestamp: Date.now(), data: { name, message: messageOf(error), stack } },
      ];
      observe(() => after(request, { status: 0, statusText: error }, error));
      throw error;
    }
  };
  return () => {
    globalThis.fetch = replaced;
  };
}

/** Without the body: a stream that is put into a second request is lost to the first. */
function describeRequest(input: Input, options?: RequestInit): RequestRecord | undefined {
  const notes: RequestNotes = { id: newRequestId() };
  if (input instanceof Request) return Object.assign(input, notes);
  try {
    const { method, headers } = options ?? {};
    return Object.assign(new Request(input, { method, headers }), notes);
  } catch {
    return undefined;
  }
}

/** Only what is text anyway: an upload must not be read into memory, nor a stream be locked. */
async function readRequestBody(input: Input, options?: RequestInit): Promise<string> {
  const body = options?.body;
  if (typeof body === "string" || body instanceof URLSearchParams) return String(body);
  if (body) return UNREADABLE;
  if (!(input instanceof Request) || !input.body) return "";
  if (!isText(input.headers.get("content-type"))) return UNREADABLE;
  try {
    return await input.clone().text();
  } catch {
    return UNREADABLE;
  }
}

function addTrace(
  request: RequestRecord,
  input: Input,
  options: RequestInit | undefined,
  trace: TraceFunction,
): RequestInit | undefined {
  // Headers in the options take the place of the request's own.
  const isInRequest = input instanceof Request && !options?.headers;
  const headers = isInRequest ? input.headers : new Headers(options?.headers);
  const value = noteTrace(request, headers.get(TRACE_HEADER), trace);
  if (!value) return options;
  headers.set(TRACE_HEADER, value);
  return isInRequest ? options : { ...options, headers };
}

function describeResponse(
  response: Response,
  data: string | undefined,
  isCopied: boolean,
): ResponseRecord {
  if (data === undefined) return response;
  if (isCopied) return Object.assign(response.clone(), { data });
  const { status, statusText, headers } = response;
  return { status, statusText, headers, data };
}
