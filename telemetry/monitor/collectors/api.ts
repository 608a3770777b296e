import type { BridgeFetchCall } from "../../shared/native-bridge.ts";
import { pageWindow } from "../../shared/page-window.ts";
import { copyAsJson, type Fields, isRecord, messageOf } from "../../shared/records.ts";
import { Broadcaster } from "../core/broadcaster.ts";
import type { VantrelCore } from "../core/core.ts";
import { report, VantrelError } from "../core/report.ts";
import { hookFetch } from "../hooks/fetch.ts";
import type { RequestRecord, ResponseRecord } from "../hooks/request-record.ts";
import { parseServerTiming } from "../hooks/server-timing.ts";
import { buildTracemarkId } from "../hooks/trace.ts";
import { hookXmlHttpRequest } from "../hooks/xhr.ts";
import { type ApiHook, customHook } from "./api-hook.ts";
import {
  ApiPairing,
  type FinishedRequest,
  pairingAddress,
  type TimedRequest,
} from "./api-pairing.ts";
import { VantrelCollector } from "./collector.ts";
import {
  API_ABSOLUTE_TIME_FIELDS,
  computeTimingFields,
  defaultIgnoreList,
  getEntryKind,
  isIgnoredUrl,
  isScriptOrStyle,
  RESOURCE_TIMING_FIELDS,
} from "./timing-fields.ts";

export interface ApiCollectorOptions {
  core: VantrelCore;
  sampling?: number;
  /** Addresses of which nothing is recorded. */
  ignoreList?: readonly string[];
  ignoreXHR?: boolean;
  ignoreFetch?: boolean;
  /** The application's judgement of a response. */
  APIHook?: ApiHook;
  /** The status to record for a response. */
  customizeVantrelStatus?: (response: ResponseRecord) => number;
  ignoreAborted?: boolean;
  /** Whether a request of status 0 is left out. */
  isIgnoreInvalidStatusCode?: (data: Fields) => unknown;
  /** Adds the trace header; needs both names. */
  enableTracemark?: boolean;
  tracemarkServiceName?: string;
  tracemarkBizName?: string;
  tracemarkWhitelist?: readonly string[];
}

interface PendingRequest {
  api: string;
  method: string;
  request: RequestRecord;
  startTime: number;
  /** The same moment in the time of the browser's entries, which the system's clock doesn't move. */
  begin: number;
}

/** Numbers that describe a request. Every other number measures it. */
const describingNumbers = new Set([
  "before_hook_time",
  "after_hook_time",
  "status",
  "response_code",
  "sequence_number",
]);

/** Milliseconds in which the application has to say whether a record is left out. */
const DECISION_TIME = 2000;

/** Records every request of the page to its services. */
export class VantrelAPICollect extends VantrelCollector {
  readonly ignoreList: string[];
  queue: PendingRequest[] = [];
  /** Data of each recorded request. */
  readonly broadcastApi = new Broadcaster<Fields>();
  /** The same right after the request, before its timing is there. */
  readonly broadcastApiHook = new Broadcaster<Fields>();
  readonly option: ApiCollectorOptions;
  readonly enableTracemark: boolean;
  readonly sequenceNumber = Date.now() % 10_000;
  readonly #pairing = new ApiPairing((request, timing) => this.mergeAPIPerf(request, timing));
  #observer?: PerformanceObserver;
  #unhook: ((() => void) | false)[] = [];

  constructor(options: ApiCollectorOptions) {
    const { core, sampling, ignoreList = [] } = options ?? {};
    super({ core, sampling, key: "api", name: "VantrelAPICollect" });
    if (!core) throw new VantrelError(310);
    if (!Array.isArray(ignoreList) || ignoreList.some((entry) => typeof entry !== "string"))
      throw new VantrelError(309);
    this.ignoreList = [...defaultIgnoreList(), ...ignoreList];
    this.option = options;
    const { enableTracemark = false, tracemarkServiceName, tracemarkBizName } = options;
    this.enableTracemark = Boolean(enableTracemark && tracemarkServiceName && tracemarkBizName);
    if (enableTracemark && !this.enableTracemark) report.error("312", options);
    this.init();
  }

  init(): void {
    try {
      this.#observer = new PerformanceObserver((list) => this.observeAPI(list.getEntries()));
      this.#observer.observe({ entryTypes: ["resource"] });
      this.#hookRequests();
      const page = pageWindow();
      page.__pirelBridgeFetchHooks__ ??= [];
      page.__pirelBridgeFetchHooks__.push({ hook: (call) => this.#collectBridgeCall(call) });
    } catch {
      report.error("308");
      const message = "PerformanceObserver 不存在无法收集数据";
      this.collectFailure({ message, category: "api" });
    }
  }

  #hookRequests(): void {
    const { ignoreXHR, ignoreFetch, APIHook, customizeVantrelStatus } = this.option;
    const before = (request: RequestRecord) => this.beforeHook(request);
    const trace = this.enableTracemark
      ? (request: RequestRecord) => this.getTracemarkStr(request)
      : undefined;
    if (!ignoreXHR) {
      const after = (request: RequestRecord, response: ResponseRecord) =>
        this.afterHook("xmlhttprequest", request, response);
      this.#unhook.push(hookXmlHttpRequest(before, after, trace));
    }
    if (!ignoreFetch) {
      const after = (request: RequestRecord, response: ResponseRecord, error?: unknown) =>
        this.afterHook("fetch", request, response, error);
      const isRead = Boolean(APIHook || customizeVantrelStatus);
      this.#unhook.push(hookFetch(before, after, trace, isRead));
    }
  }

  #isIgnored(address: string): boolean {
    return (
      address.startsWith("data:") ||
      isIgnoredUrl(address, this.ignoreList) ||
      isIgnoredUrl(address, this.core?.ignoreList ?? [])
    );
  }

  beforeHook(request: RequestRecord): void {
    const { url: api, method } = request;
    if (this.#isIgnored(api) || isScriptOrStyle(api)) return;
    this.queue.push({ api, method, request, startTime: Date.now(), begin: performance.now() });
  }

  afterHook(type: string, request: RequestRecord, response: ResponseRecord, error?: unknown): void {
    const pending = this.queue.find((item) => item.request === request);
    if (!pending) return;
    this.queue = this.queue.filter((item) => item !== pending);
    const { api: address, method, startTime, begin } = pending;
    const endTime = Date.now();
    const duration = endTime - startTime;
    const judgement = customHook(this.option.APIHook, { type, duration, request, response, error });
    const data: Fields = {
      ...this.#describe(type, response, this.#statusOf(response), duration),
      api: address,
      method,
      ...judgement,
      before_hook_time: startTime,
      after_hook_time: endTime,
      trace_id: request.trace_id,
      tracemark_segment_id: request.tracemark_segment_id,
      tracemark_biz_name: request.tracemark_biz_name,
      tracemark_service_name: request.tracemark_service_name,
      sequence_number: request.sequence_number,
      has_tracemark_str: request.has_tracemark_str,
      error_occurred: request.error_occurred,
      log_entity: request.log_entity,
    };
    if (response.finalUrl) data.api = response.finalUrl;
    const text = response.text ?? response.data;
    if (typeof text === "string") data.responseData = text;

    const isAnswered = data.status !== 0 || data.intercept_report;
    if (isAnswered) this.#pairing.addRequest({ address: pairingAddress(address), begin, data });
    else this.collect(finishData(data));
    this.#announce(data);
  }

  /** Members that the hooks and a host application's requests have in common. */
  #describe(type: string, response: ResponseRecord, status: number, duration: number): Fields {
    const header = (name: string) => readHeader(response.headers, name);
    const data: Fields = {
      res_type: type,
      duration,
      logTime: Date.now(),
      status,
      size: Number(header("Content-Length")) || 0,
      content_type: header("Content-Type"),
      aborted: response.aborted,
      custom_failed: status < 200 || status > 299,
      server_timing: parseServerTiming(header("Server-Timing")),
      happen_stage: this.core?.commonDimension.happen_stage,
    };
    const intercepted = header("Intercept-Result")?.split(";");
    if (intercepted?.length === 2) {
      const [result, code] = intercepted;
      this.core?.setCommonDimension("intercept_result", result, false);
      this.core?.setCommonDimension("intercept_result_code", code, false);
      Object.assign(data, { api_intercept_result: result, api_intercept_result_code: code });
    }
    return data;
  }

  #statusOf(response: ResponseRecord): number {
    const { customizeVantrelStatus } = this.option;
    if (typeof customizeVantrelStatus !== "function") return response.status;
    try {
      return customizeVantrelStatus(response);
    } catch (error) {
      console.error(error);
      return response.status;
    }
  }

  #announce({ responseData, server_timing, ...data }: Fields): void {
    if (!data.intercept_report) this.broadcastApiHook.emit(data);
  }

  #collectBridgeCall(call: BridgeFetchCall): void {
    const { response, duration, performance } = call;
    const { url: api, method, status, ctContext, trace_id } = response;
    const data: Fields = {
      ...this.#describe("pirel-fetch", { ...response, statusText: "" }, status, duration),
      api,
      method,
      ...customHook(this.option.APIHook, call),
      ct_context: ctContext ?? trace_id,
      performance,
    };
    if (data.intercept_report) return;
    this.#announce(data);
    this.collect(finishData(data));
  }

  /** The value of the trace header, empty for an address that gets none. */
  getTracemarkStr({ url }: Pick<RequestRecord, "url">): string {
    const { tracemarkWhitelist = [], tracemarkServiceName = "", tracemarkBizName } = this.option;
    if (tracemarkWhitelist.length > 0 && !isIgnoredUrl(url, tracemarkWhitelist)) return "";
    const segment = buildTracemarkId(tracemarkServiceName);
    const trace = buildTracemarkId(tracemarkServiceName);
    const details = [
      "src:Js",
      `seqn:${this.sequenceNumber}`,
      `rsi:${this.core?.vantrelSessionId}`,
      `path:${pageWindow().location.pathname}`,
      `rpi:${this.core?.config.projectId}`,
    ].join(",");
    const parts = [
      "3",
      trace,
      segment,
      "0",
      tracemarkServiceName,
      tracemarkBizName,
      "true",
      details,
    ];
    return parts.join("|");
  }

  observeAPI(entries: readonly PerformanceEntry[]): void {
    for (const entry of entries) {
      if (!(entry instanceof PerformanceResourceTiming)) continue;
      if (getEntryKind(entry) !== "api" || this.#isIgnored(entry.name)) continue;
      const { file: api, ...timing } = computeTimingFields(RESOURCE_TIMING_FIELDS, entry);
      const server_timing = entry.serverTiming?.map(({ name, duration, description }) => ({
        name,
        duration,
        description: description || undefined,
      }));
      const data: Fields = {
        ...timing,
        ...computeTimingFields(API_ABSOLUTE_TIME_FIELDS, entry),
        encoded_body_size: entry.encodedBodySize,
        decoded_body_size: entry.decodedBodySize,
        api,
        perfTime: Date.now(),
        server_timing: server_timing?.length ? server_timing : undefined,
      };
      this.#pairing.addTiming({
        address: pairingAddress(entry.name),
        begin: entry.startTime,
        seen: performance.now(),
        data,
      });
    }
  }

  /** Records a request with what the browser has measured of it. */
  mergeAPIPerf({ data, address }: FinishedRequest, timing?: TimedRequest): void {
    if (data.intercept_report) return;
    const measured = timing?.data ?? {};
    const wasLedOn = pairingAddress(String(data.api)) !== address;
    const merged = {
      ...data,
      ...measured,
      api: wasLedOn ? data.api : (measured.api ?? data.api),
      size: measured.size || data.size,
      server_timing: data.server_timing ?? measured.server_timing,
    };
    this.collect(finishData(merged));
  }

  collect(data: Fields): void {
    const dimension: Fields = { is_official: 1 };
    const value: Fields = {};
    for (const [name, member] of Object.entries(data)) {
      const isMeasured = typeof member === "number" && !describingNumbers.has(name);
      (isMeasured ? value : dimension)[name] = member;
    }
    if (this.broadcastApi.isHeard) this.broadcastApi.emit(copyAsJson(data));
    const record = () => this.baseCollect({ dimension, value });
    if (data.status !== 0) record();
    else if (data.aborted && this.option.ignoreAborted) report.log("311");
    else void this.#decideOnFailure(data, record);
  }

  async #decideOnFailure(data: Fields, record: () => void): Promise<void> {
    const { isIgnoreInvalidStatusCode: isIgnored } = this.option;
    if (typeof isIgnored !== "function") {
      record();
      return;
    }
    try {
      const decision = isIgnored(data);
      const late = new Promise((resolve) =>
        pageWindow().setTimeout(() => resolve(false), DECISION_TIME),
      );
      const answer = decision instanceof Promise ? await Promise.race([decision, late]) : decision;
      if (answer === true) {
        report.warn("异步拦截日志");
        return;
      }
    } catch (error) {
      report.warn(messageOf(error));
    }
    record();
  }

  destroy(): void {
    for (const unhook of this.#unhook.splice(0)) if (unhook) unhook();
    this.#observer?.disconnect();
  }
}

function readHeader(headers: ResponseRecord["headers"], name: string): string | undefined {
  if (!headers) return undefined;
  const value =
    headers instanceof Headers ? headers.get(name) : Reflect.get(headers, name.toLowerCase());
  return typeof value === "string" ? value : undefined;
}

/** Replaces the body by its size, and the service's timings by their text. */
function finishData({ responseData, server_timing, intercept_report, ...data }: Fields): Fields {
  if (!data.size && responseData) data.size = getUtf8Size(responseData);
  if (!Array.isArray(server_timing)) return data;
  const total = server_timing.filter(isRecord).find(({ name }) => name === "total-timing");
  return {
    ...data,
    total_server_timing: total?.duration,
    server_data_list: JSON.stringify(server_timing),
  };
}

export function getUtf8Size(value: unknown): number {
  const text = typeof value === "string" ? value : (JSON.stringify(value) ?? String(value));
  let size = 0;
  for (let at = 0; at < text.length; at++) {
    const unit = text.charCodeAt(at);
    if (unit < 128) size += 1;
    else if (unit < 2048) size += 2;
    else size += 3;
  }
  return size;
}
