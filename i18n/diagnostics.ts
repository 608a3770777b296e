import { isRecord } from "./messages.ts";

/** Receives what the catalogue and the updater report about themselves. */
interface DiagnosticLogger {
  reportData(data: unknown): void;
  sepDimension(record: DiagnosticRecord): unknown;
}

interface DiagnosticRecord {
  key: "custom";
  value: { name: string } & Record<string, unknown>;
}

export interface CommonParams {
  // Readers of the reports know the list under this spelling.
  pulgins?: { name: string | undefined }[];
  hasHotupdate: boolean;
}

/** What a lookup asked for. */
interface TextInfo {
  text?: string | undefined;
  desc?: string | undefined;
  id?: string | undefined;
}

/** A host page may carry a logger in the member `logger` of this global. */
const HOST_HOOK = "__Q18N_HOOK__";

let ownLogger: unknown;
let meta: Record<string, unknown> = {};

export function setLogger(logger: DiagnosticLogger | undefined): void {
  ownLogger = logger;
}

export function setMeta(record: unknown): void {
  if (isRecord(record)) meta = record;
}

export function baseSendLog({ key, value }: DiagnosticRecord): void {
  const hook: unknown = Reflect.get(globalThis, HOST_HOOK);
  const logger = (isRecord(hook) && hook.logger) || ownLogger;
  if (!isLogger(logger)) return;
  const { sdkInfo, locale, fallbackLocale } = meta;
  logger.reportData(
    logger.sepDimension({ key, value: { ...value, sdkInfo, locale, fallbackLocale } }),
  );
}

function isLogger(value: unknown): value is DiagnosticLogger {
  return (
    isRecord(value) &&
    typeof value.reportData === "function" &&
    typeof value.sepDimension === "function"
  );
}

function send(name: string, fields: Record<string, unknown>): void {
  baseSendLog({ key: "custom", value: { name, ...fields } });
}

export function sendInitialTimeLog(duration: number, commonParams?: CommonParams): void {
  send("[q18n]-初始化时间", { duration, commonParams });
}

export function sendTransformTimeLog(
  duration: number,
  count: number,
  commonParams?: CommonParams,
): void {
  send("[q18n]-格式转换时间", { duration, count, commonParams });
}

const reportedFallbacks = new Set<string>();
const reportedMissing = new Set<string>();

export function sendFallbackLog(info: TextInfo, commonParams?: CommonParams): void {
  if (!isFirst(reportedFallbacks, info)) return;
  const { text, desc, id } = info;
  send("[q18n]-文案兜底", { text, desc, id, commonParams });
}

export function sendMissingLog(info: TextInfo, commonParams?: CommonParams): void {
  if (!isFirst(reportedMissing, info)) return;
  const { text, id, desc } = info;
  send("[q18n]-文案缺失", { text, id, desc, commonParams });
}

/** Screens look the same text up at every render; one report per text and page life is enough. */
function isFirst(reported: Set<string>, { id = "", text = "", desc = "" }: TextInfo): boolean {
  if (!id && !text) return false;
  const combination = `<<id:>>${id}<<text:>>${text}<<desc:>>${desc}`;
  if (reported.has(combination)) return false;
  reported.add(combination);
  return true;
}

export function sendNoMatchedCdnLog(commonParams?: CommonParams): void {
  send("[q18n]-未注入cdn信息", { commonParams });
}

export function sendCdnRequestError(
  cdnUrl: string,
  statusCode: number,
  _ignored?: unknown,
  commonParams?: CommonParams,
): void {
  send("[q18n]-cdn请求错误", { cdnUrl, statusCode, commonParams });
}

export function sendCdnRequestTimeLog(cdnUrl: string, duration: number): void {
  send("[q18n]-cdn请求时间", { cdnUrl, duration });
}
