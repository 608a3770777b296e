import type { Logger } from "#logging";
import {
  FETCH_ERROR_NAME,
  FETCH_READ_ERROR_NAME,
  failureMessage,
  LoaderType,
  UserAgentInfo,
} from "#player/base";
import { readHeaders } from "./headers.ts";
import { type FetchSource, isPatchedFetch, nativeFetch } from "./native-fetch.ts";
import type { LoaderContext, ResponseBody } from "./request.ts";
import { namedError, type Transport, type TransportCallbacks } from "./transport.ts";

/** As the page had it when the kernel was loaded: scripts that come later may replace it. */
const firstFetch: typeof fetch | undefined = globalThis.fetch;

/** Reads the body as a stream. */
export class FetchLoader implements Transport {
  static readonly type = LoaderType.FETCH;
  private readonly request = new AbortController();
  private callbacks: TransportCallbacks | undefined;
  private reader: ReadableStreamDefaultReader<Uint8Array<ArrayBuffer>> | undefined;

  constructor(private readonly logger: Logger) {}

  static isSupported(): boolean {
    return typeof fetch === "function" && typeof ReadableStream === "function";
  }

  async load(context: LoaderContext, callbacks: TransportCallbacks): Promise<void> {
    this.callbacks = callbacks;
    let body: ResponseBody;
    try {
      const response = await this.open(context);
      if (this.isAborted) {
        // A replaced function may not know the signal.
        response.body?.cancel().catch((failure) => this.logger.i("fetch", "cancel", failure));
        return;
      }
      body = await this.read(response, context);
    } catch (failure) {
      const error = failure instanceof Error ? failure : new Error(String(failure));
      if (!this.isAborted && error.name !== "AbortError") this.callbacks?.onError(error);
      return;
    }
    if (!this.isAborted) this.callbacks?.onEnd(body);
  }

  abort(): void {
    this.request.abort();
    this.reader?.cancel().catch(() => {}); // It is broken already.
    this.reader = undefined;
  }

  destroy(): void {
    this.abort();
    this.callbacks = undefined;
  }

  private get isAborted(): boolean {
    return this.request.signal.aborted;
  }

  private async open(context: LoaderContext): Promise<Response> {
    const source = this.choose(context.preferNative === true);
    context.monkeyPatched = source.patched;
    context.useResetNativeFetch = source.isReset;
    const { range, requestMethod = "GET", requestBody, credentials, url } = context;
    const headers = (context.headers ?? []).map(({ header, value }): [string, string] => [
      header,
      value,
    ]);
    if (range) headers.push(["Range", range]);
    const request = source.fetch;
    const response = await request(url, {
      method: requestMethod,
      body: requestBody,
      headers,
      signal: this.request.signal,
      mode: "cors",
      cache: "default",
      referrerPolicy: "no-referrer-when-downgrade",
      ...(credentials && { credentials: "include" }),
    });
    if (this.isAborted) return response;
    context.responseUrl = response.url;
    context.redirected = response.redirected;
    context.responseHeader = readHeaders(response.headers);
    this.callbacks?.onConnect(response.status);
    if (response.ok) return response;
    const { status, statusText } = response;
    throw namedError(FETCH_ERROR_NAME, `res not ok. ${status} ${statusText}`);
  }

  private choose(preferNative: boolean): FetchSource {
    if (preferNative) return nativeFetch(this.logger);
    const own = firstFetch ?? fetch;
    return { fetch: own, patched: isPatchedFetch(own), isReset: false };
  }

  private async read(response: Response, context: LoaderContext): Promise<ResponseBody> {
    const { responseType, progress, useResetNativeFetch } = context;
    if (responseType === "arraybuffer" && progress) {
      await this.readChunks(
        response,
        UserAgentInfo.safari === true && useResetNativeFetch === true,
      );
      return undefined;
    }
    const isBinary = responseType === "arraybuffer";
    try {
      return await (isBinary ? response.arrayBuffer() : response.text());
    } catch (failure) {
      const kind = isBinary ? "arraybuffer" : "text";
      const message = `${kind} error. ${response.status} ${failureMessage(failure)}`;
      throw namedError(FETCH_ERROR_NAME, message);
    }
  }

  /** Chunks that belong to a frame which is gone can't be sent to a worker by every browser. */
  private async readChunks(response: Response, mustCopy: boolean): Promise<void> {
    this.reader = response.body?.getReader();
    while (this.reader) {
      const { done, value } = await this.reader.read().catch((failure) => {
        throw namedError(FETCH_READ_ERROR_NAME, failureMessage(failure));
      });
      if (done || this.isAborted) break;
      this.callbacks?.onProgress(mustCopy ? value.slice() : value);
    }
    this.reader = undefined;
  }
}
