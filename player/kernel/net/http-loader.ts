import type { Logger } from "#logging";
import {
  type Destroyable,
  FETCH_READ_ERROR_NAME,
  failureMessage,
  HttpRangeType,
  hostOf,
  isConnectTimeout,
  isTransTimeout,
  LoaderErrorReason,
  MonkeyPatched,
  UserAgentInfo,
} from "#player/base";
import type { KernelTimer } from "../time/kernel-timer.ts";
import { FetchLoader } from "./fetch-loader.ts";
import { numberInHeader } from "./headers.ts";
import { Patience, takesDetour } from "./patience.ts";
import { setQuery } from "./query.ts";
import {
  type LoaderCallbacks,
  type LoaderConfig,
  type LoaderContext,
  LoaderStats,
  type ResponseBody,
} from "./request.ts";
import type { Transport, TransportClass } from "./transport.ts";
import { XhrLoader } from "./xhr-loader.ts";

const TAG = "loader";
const TRANSMISSION_CHECK_MS = 1000;

type Failure =
  /** Of the network: it may be over soon. */
  | "passing"
  /** The host said nothing, for as long as it may take. Another try may cost as much time. */
  | "silence"
  /** Not of the network: there are no more than the counted tries. */
  | "lasting";

let loaderCount = 0;
let chosenTransport: TransportClass | undefined;

/**
 * Fetches one resource, or a part of it: with time-outs, with retries at growing distances, and in a
 * way that hands on each byte once, however often the connection breaks.
 */
export class HttpLoader implements Destroyable {
  context: LoaderContext | undefined;
  config: LoaderConfig = {
    connectionTimeout: 0,
    transmissionTimeout: 0,
    maxRetry: 0,
    retryDelay: 0,
  };
  private readonly number = ++loaderCount;
  private callbacks: LoaderCallbacks | undefined;
  private stats = new LoaderStats();
  private transport: Transport | undefined;
  private timers: number[] = [];
  private retryDelay = 0;
  private patience = new Patience();
  /** While the next attempt is waited for: it comes at once when the browser is online again. */
  private waiting: AbortController | undefined;
  /** `rangeStart` as the caller gave it. */
  private firstByte = 0;
  /** An attempt is in flight. */
  private isLoading = false;
  private lastActivity = 0;
  /** The answer is not the part that was asked for: its bytes belong elsewhere. */
  private isWrongPart = false;

  constructor(
    private readonly logger: Logger,
    private readonly timer: KernelTimer,
  ) {
    this.log("constructor");
  }

  load(context: LoaderContext, callbacks: LoaderCallbacks, config = this.config): void {
    this.stop();
    this.context = context;
    this.callbacks = callbacks;
    this.config = config;
    this.firstByte = context.rangeStart ?? 0;
    context.breakpointContinuation = false;
    this.stats = new LoaderStats();
    this.stats.trequest = performance.now();
    this.retryDelay = config.retryDelay;
    this.patience = new Patience();
    this.start(context);
  }

  /** Between two attempts this only cancels the next one. */
  abort(): void {
    this.log("abort");
    const { context, callbacks, isLoading, stats } = this;
    this.stop();
    if (isLoading && context) callbacks?.onAbort?.(context, stats);
  }

  /** Nothing is called afterwards. */
  destroy(): void {
    if (this.transport) this.log("destroy.");
    this.stop();
    this.callbacks = undefined;
  }

  private stop(): void {
    this.cancelTimers();
    this.isLoading = false;
    this.transport?.destroy();
    this.transport = undefined;
  }

  private start(context: LoaderContext): void {
    const { callbacks, config, stats } = this;
    this.cancelTimers();
    this.isLoading = true;
    this.isWrongPart = false;
    // It still finds there why the attempt before has failed.
    callbacks?.onLoad?.(context, stats);
    if (!this.isLoading || stats !== this.stats) return;
    stats.code = 0;
    stats.tfirst = 0;
    stats.loaded = 0;
    const Transport = chooseTransport();
    const transport = new Transport(this.logger);
    this.transport = transport;
    stats.type = Transport.type;
    stats.id = `${Transport.type}-${this.number}`;
    if (config.connectionTimeout > 0)
      this.addTimeout(
        () => this.fail(context, new Error(LoaderErrorReason.LOADER_CONNECT_TIMEOUT), "silence"),
        config.connectionTimeout,
      );
    applyRange(context);
    stats.tsload = Date.now();
    stats.tstart = performance.now();
    const { url, progress, type, responseType, range } = context;
    this.log("load: ", Transport.type, url, { progress, type, responseType, range });
    transport.load(context, {
      onConnect: (status) => this.onConnect(context, status),
      onProgress: (chunk) => this.onProgress(context, chunk),
      onEnd: (data) => {
        if (!this.isWrongPart) this.end(context, data);
      },
      onError: (error) => this.fail(context, error),
    });
  }

  private onConnect(context: LoaderContext, status: number): void {
    const { callbacks, config, stats, timer } = this;
    this.cancelTimers();
    this.readLengths(context);
    this.lastActivity = performance.now();
    if (config.transmissionTimeout > 0)
      this.timers.push(timer.addInterval(() => this.checkArrival(context), TRANSMISSION_CHECK_MS));
    stats.code = status;
    if (status >= 200 && status < 300) config.patience?.knownHosts.add(hostOf(context.url));
    stats.tfirst = Math.max(stats.trequest, this.lastActivity);
    const { contentLength, contentTotalLength } = stats;
    this.log(
      "connect code: ",
      status,
      " len: ",
      contentLength,
      " totalLength: ",
      contentTotalLength,
    );
    const isPartMissing = (context.rangeStart ?? 0) > 0 && status !== 206;
    if (isPartMissing && callbacks?.onError) {
      this.isWrongPart = true;
      const message = `range error. ${context.range ?? ""} statu code:${status}`;
      this.addTimeout(() => this.fail(context, new Error(message), "lasting"), 0);
    }
    callbacks?.onConnect?.(context, stats);
  }

  /** Gives up a body that has stopped on the way. */
  private checkArrival(context: LoaderContext): void {
    const { connectionTimeout, isDead, transmissionTimeout } = this.config;
    const silentMs = performance.now() - this.lastActivity;
    // Of a body that comes whole nobody knows whether it is silent.
    const isStreamed = context.progress === true && this.transport instanceof FetchLoader;
    const isLate = connectionTimeout > 0 && silentMs > connectionTimeout;
    const isSilent =
      silentMs > transmissionTimeout || (isStreamed && isLate && this.hasDetour(silentMs));
    if (!isSilent && !(isStreamed && isDead?.(silentMs))) return;
    const error = new Error(LoaderErrorReason.LOADER_TRANS_TIMEOUT);
    this.fail(context, error, isSilent ? "silence" : "passing");
  }

  /** Something else is asked in place of a host that says nothing. */
  private hasDetour(silentMs: number): boolean {
    const { patience } = this.config;
    return patience !== undefined && takesDetour(0, silentMs, patience);
  }

  private onProgress(context: LoaderContext, chunk: Uint8Array<ArrayBuffer>): void {
    const { callbacks, stats } = this;
    if (this.isWrongPart) return;
    this.lastActivity = performance.now();
    // An attempt that begins anew brings bytes again that an earlier one has handed on.
    const known = context.breakpointContinuation ? 0 : Math.max(0, stats.output - stats.loaded);
    stats.loaded += chunk.byteLength;
    if (known >= chunk.byteLength) return;
    const fresh = known > 0 ? chunk.subarray(known) : chunk;
    stats.output += fresh.byteLength;
    try {
      callbacks?.onProgress?.(context, fresh, stats);
    } catch (failure) {
      this.log("handling data error. ", failure);
      const message = `${LoaderErrorReason.HANDLING_DATA_ERROR}. ${failureMessage(failure)}`;
      this.fail(context, new Error(message), "lasting");
    }
  }

  private end(context: LoaderContext, data: ResponseBody): void {
    const { callbacks, stats } = this;
    this.cancelTimers();
    this.readLengths(context);
    if (data !== undefined) stats.loaded = typeof data === "string" ? data.length : data.byteLength;
    stats.total = stats.loaded;
    stats.tload = Math.max(stats.tfirst, performance.now());
    stats.output = 0;
    this.isLoading = false;
    this.log("end size: ", stats.total, " duration: ", stats.tload - stats.trequest);
    callbacks?.onEnd(context, data, stats);
  }

  private fail(context: LoaderContext, error: Error, failure: Failure = "passing"): void {
    const { callbacks, config, stats } = this;
    const isPatched =
      this.transport instanceof FetchLoader &&
      context.monkeyPatched === MonkeyPatched.PROBABLY &&
      context.preferNative === undefined;
    this.stop();
    const { name, message } = error;
    const retries = `${stats.retry}/${config.maxRetry}`;
    this.log("error: ", name, message, " code: ", stats.code, " retry: ", retries, { isPatched });
    if (this.isComplete(context, isPatched)) {
      this.end(context, undefined);
      return;
    }
    const wait = this.nextWait(context, failure);
    stats.fatal = wait === undefined;
    stats.errName = name;
    stats.errMessage = `${name}: ${message}. status: ${stats.code}`;
    const hasNothing =
      stats.loaded === 0 && (name === FETCH_READ_ERROR_NAME || isTransTimeout(message));
    if (isPatched && (hasNothing || isConnectTimeout(message) || stats.code === 0)) {
      context.preferNative = true;
      this.log("monkey patched fetch error. switch to native fetch.");
    }
    callbacks?.onError?.(context, stats);
    // The caller may have ended it there, or begun something new.
    if (wait === undefined || !this.callbacks || stats !== this.stats) return;
    this.retry(context, wait);
  }

  /** Milliseconds until the next attempt; nothing when there is none. */
  private nextWait({ url }: LoaderContext, failure: Failure): number | undefined {
    const { config, patience, stats, retryDelay } = this;
    if (config.isLive && stats.output > 0) return undefined;
    const time = performance.now();
    const hasBegun = this.firstByte + stats.output > 0;
    const isSpared = config.isWholeFilm && hasBegun && stats.retry === 0;
    if (failure === "silence" && !isSpared && this.hasDetour(time - stats.tstart)) return undefined;
    if (stats.retry < config.maxRetry) {
      this.retryDelay *= 2;
      return retryDelay;
    }
    if (failure === "lasting" || !config.patience) return undefined;
    return patience.next({ url, status: stats.code, time }, config.patience);
  }

  /** Whether the body is whole in spite of the failure. */
  private isComplete(context: LoaderContext, isPatched: boolean): boolean {
    const { code, loaded, output, contentLength } = this.stats;
    if (context.breakpointContinuation && code === 416) return true;
    return isPatched && loaded > 0 && output === loaded && loaded >= contentLength;
  }

  private retry(context: LoaderContext, wait: number): void {
    const { config, stats } = this;
    if (config.breakpointContinuation && stats.contentTotalLength > 0) {
      this.log("breakpointContinuation. ", stats.loaded, " / ", stats.contentTotalLength);
      // A host that has answered, but sent nothing of the rest, may not know how to.
      const canResume = stats.loaded > 0 || stats.code === 0;
      context.breakpointContinuation = stats.output > 0 && canResume;
      context.rangeStart = this.firstByte + (context.breakpointContinuation ? stats.output : 0);
    }
    stats.retry++;
    if (wait === 0) {
      this.start(context);
      return;
    }
    this.addTimeout(() => this.start(context), wait);
    this.waiting = new AbortController();
    const { signal } = this.waiting;
    globalThis.addEventListener("online", () => this.start(context), { signal });
  }

  /** Kept from the first answer: a resumed one tells only what is left. */
  private readLengths({ range, rangeStart, responseHeader }: LoaderContext): void {
    const { stats } = this;
    if (stats.contentLength > 0 && stats.contentTotalLength > 0) return;
    if (range || rangeStart !== undefined)
      stats.contentTotalLength = numberInHeader(responseHeader, "content-range", "/");
    stats.contentLength = numberInHeader(responseHeader, "content-length");
  }

  private addTimeout(callback: () => void, ms: number): void {
    this.timers.push(this.timer.addTimeout(callback, ms));
  }

  private cancelTimers(): void {
    for (const id of this.timers) this.timer.removeTimeout(id);
    this.timers = [];
    this.waiting?.abort();
    this.waiting = undefined;
  }

  private log(...values: unknown[]): void {
    this.logger.i(TAG, `[${this.number}]`, ...values);
  }
}

/** Browsers that know streams only by name do better with the older kind of request. */
function chooseTransport(): TransportClass {
  if (chosenTransport) return chosenTransport;
  const isOld = UserAgentInfo.msie === true || UserAgentInfo.msedge === true;
  const prefersXhr = isOld && XhrLoader.isSupportChunk() !== "";
  chosenTransport = !prefersXhr && FetchLoader.isSupported() ? FetchLoader : XhrLoader;
  return chosenTransport;
}

/** Asks for the part, in the way that the host understands. */
function applyRange(context: LoaderContext): void {
  const { rangeStart = 0, rangeEnd = 0, rangeType = HttpRangeType.STANDARD } = context;
  context.range = undefined;
  if (rangeStart === 0 && rangeEnd === 0) return;
  if (rangeType === HttpRangeType.STANDARD) {
    context.range = `bytes=${rangeStart}-${rangeEnd > 0 ? rangeEnd - 1 : ""}`;
    return;
  }
  context.url = setQuery(context.url, "start", rangeStart);
  if (rangeEnd > 0) context.url = setQuery(context.url, "end", rangeEnd - 1);
}
