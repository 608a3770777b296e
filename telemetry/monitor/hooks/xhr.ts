import { attempt } from "../../shared/page-window.ts";
import { report } from "../core/report.ts";
import {
  type AfterHook,
  type BeforeHook,
  newRequestId,
  noteTrace,
  observe,
  type RequestRecord,
  type ResponseRecord,
  type TraceFunction,
} from "./request-record.ts";
import { TRACE_HEADER } from "./trace.ts";

interface XhrRecord extends RequestRecord {
  method: string;
  url: string;
  async?: unknown;
  user?: unknown;
  pass?: unknown;
  /** By the names as the page wrote them. */
  headers: Record<string, string>;
}

type Writable<Value> = { -readonly [Name in keyof Value]: Value[Name] };

const endings = ["abort", "load", "error", "timeout"] as const;

/**
 * Announces every request that is made with a request object from now on. Answers a function that ends
 * this, or false without such objects.
 */
export function hookXmlHttpRequest(
  before: BeforeHook,
  after: AfterHook,
  trace?: TraceFunction,
): (() => void) | false {
  const replaced = globalThis.XMLHttpRequest;
  if (typeof replaced !== "function") {
    report.error("118");
    return false;
  }
  // Keeps the class, its constants and the page's type tests.
  globalThis.XMLHttpRequest = new Proxy(replaced, {
    construct(target, values, newTarget) {
      const request: XMLHttpRequest = Reflect.construct(target, values, newTarget);
      prepare(request, before, after, trace);
      return request;
    },
  });
  return () => {
    globalThis.XMLHttpRequest = replaced;
  };
}

function prepare(
  xhr: XMLHttpRequest,
  before: BeforeHook,
  after: AfterHook,
  trace?: TraceFunction,
): void {
  const request: XhrRecord = { id: newRequestId(), method: "", url: "", headers: {} };
  /** An object that is used again is still its first request, the only one that it reports. */
  let isAnnounced = false;
  const response: Writable<ResponseRecord> = { status: 0, statusText: "" };
  Object.assign(xhr, { _vantrelResponse: response });
  const { abort, open, send, setRequestHeader } = xhr;

  xhr.abort = () => {
    response.aborted = true;
    abort.call(xhr);
  };
  xhr.setRequestHeader = (name, value) => {
    request.headers[name] = value;
    setRequestHeader.call(xhr, name, value);
  };
  // Exactly the page's own arguments: one more, even undefined, would make the request synchronous.
  xhr.open = (...call: [method: string, url: string | URL, ...more: unknown[]]) => {
    const [method, address, async, user, pass] = call;
    const url = attempt(() => new URL(address, document.baseURI).href) ?? String(address);
    if (!request.method) Object.assign(request, { method, url, async, user, pass });
    response.headers = {};
    Reflect.apply(open, xhr, call);
  };
  xhr.send = (body) => {
    observe(() => {
      if (trace) {
        const value = noteTrace(request, request.headers[TRACE_HEADER] ?? null, trace);
        if (value) xhr.setRequestHeader(TRACE_HEADER, value);
      }
      if (isAnnounced) return;
      isAnnounced = true;
      request._config = body;
      before(request);
    });
    send.call(xhr, body);
  };

  const onEnd = ({ type }: Event) => {
    for (const name of endings) xhr.removeEventListener(name, onEnd);
    observe(() => {
      Object.assign(response, readResponse(xhr));
      request.error_occurred = type === "error" || type === "timeout";
      after(request, response);
    });
  };
  for (const name of endings) xhr.addEventListener(name, onEnd);
}

function readResponse(xhr: XMLHttpRequest): ResponseRecord {
  const { status, statusText, responseURL } = xhr;
  const headers = parseHeaders(xhr.getAllResponseHeaders());
  return { status, statusText, headers, ...readBody(xhr), finalUrl: responseURL || undefined };
}

function readBody(xhr: XMLHttpRequest) {
  const { responseType } = xhr;
  if (responseType === "" || responseType === "text") {
    const text = xhr.responseText;
    return { text, data: text, xml: attempt(() => xhr.responseXML) };
  }
  if (responseType === "document") return { xml: xhr.responseXML, data: xhr.responseXML };
  return { data: xhr.response };
}

/** By names in lower case; of a name that comes twice, the first. */
function parseHeaders(text: string): Record<string, string> {
  const lines = [...text.matchAll(/^(.*?):[ \t]*(.*?)\r?$/gm)].reverse();
  return Object.fromEntries(lines.map(([, name = "", value = ""]) => [name.toLowerCase(), value]));
}
