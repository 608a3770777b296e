import { LoaderType, XHR_ERROR_NAME } from "#player/base";
import { parseHeaderBlock } from "./headers.ts";
import type { LoaderContext } from "./request.ts";
import { namedError, type Transport, type TransportCallbacks } from "./transport.ts";

/** The response type by which some browsers hand on a body while it arrives. */
const CHUNKED = "moz-chunked-arraybuffer";

let chunkSupport: string | undefined;

/** For browsers that can't stream a body. */
export class XhrLoader implements Transport {
  static readonly type = LoaderType.XHR;
  private request: XMLHttpRequest | undefined;
  private callbacks: TransportCallbacks | undefined;
  private readonly listening = new AbortController();

  /** The response type for chunks, or nothing where there are none. */
  static isSupportChunk(): string {
    chunkSupport ??= findChunkSupport();
    return chunkSupport;
  }

  load(context: LoaderContext, callbacks: TransportCallbacks): void {
    this.callbacks = callbacks;
    const request = new XMLHttpRequest();
    this.request = request;
    const { requestMethod = "GET", requestBody, responseType, credentials, headers = [] } = context;
    const isChunked =
      context.progress && responseType === "arraybuffer" && XhrLoader.isSupportChunk() !== "";
    request.open(requestMethod, context.url, true);
    setResponseType(request, isChunked ? CHUNKED : responseType);
    request.withCredentials = credentials === true;
    if (context.range) request.setRequestHeader("Range", context.range);
    for (const { header, value } of headers) request.setRequestHeader(header, value);

    const { signal } = this.listening;
    const listen = (name: "readystatechange" | "progress" | "load" | "error", call: () => void) =>
      request.addEventListener(name, call, { signal });
    listen("readystatechange", () => {
      if (request.readyState === XMLHttpRequest.HEADERS_RECEIVED) this.onHeaders(context, request);
    });
    listen("load", () => this.callbacks?.onEnd(isChunked ? undefined : request.response));
    listen("error", () => this.fail());
    if (isChunked)
      listen("progress", () => {
        if (request.response) this.callbacks?.onProgress(new Uint8Array(request.response));
      });
    request.send(requestBody);
  }

  abort(): void {
    this.listening.abort();
    this.request?.abort();
    this.request = undefined;
  }

  destroy(): void {
    this.abort();
    this.callbacks = undefined;
  }

  private onHeaders(context: LoaderContext, request: XMLHttpRequest): void {
    context.responseUrl = request.responseURL;
    context.responseHeader = parseHeaderBlock(request.getAllResponseHeaders());
    this.callbacks?.onConnect(request.status);
    if (request.status < 200 || request.status > 299) this.fail();
  }

  private fail(): void {
    const { callbacks } = this;
    this.abort();
    callbacks?.onError(namedError(XHR_ERROR_NAME, "xhr load error."));
  }
}

function findChunkSupport(): string {
  try {
    const request = new XMLHttpRequest();
    // Never sent: the type can only be set on a request that is open.
    request.open("GET", "https://example.com", true);
    setResponseType(request, CHUNKED);
    return String(request.responseType) === CHUNKED ? CHUNKED : "";
  } catch {
    return "";
  }
}

/** Types know only the standard's own values; browsers ignore the others. */
function setResponseType(request: XMLHttpRequest, responseType: string): void {
  Object.assign(request, { responseType });
}
