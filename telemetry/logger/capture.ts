import { telemetrySettings } from "../settings.ts";
import { getCookie } from "../shared/cookies.ts";
import { attempt, pageWindow } from "../shared/page-window.ts";
import { isRecord, parseJson } from "../shared/records.ts";
import { resolveCollectorUrl } from "./addresses.ts";

const SWITCH_KEY = "sondrel_switch";

interface CaptureSwitch {
  /** Becomes one part of a path. */
  loggerSessionId: string;
  reportHost: string;
  loggerHost?: string;
  handshakeApi?: string;
}

/** Where to send instead, when somebody has switched the capture of this window's logs on. */
export function resolveDebugCaptureUrl(isV2: boolean): string | undefined {
  const found = findSwitch();
  return found && resolveCollectorUrl(startCapture(found), false, isV2);
}

function findSwitch(): CaptureSwitch | undefined {
  const stored =
    getCookie(SWITCH_KEY) || attempt(() => pageWindow().sessionStorage.getItem(SWITCH_KEY));
  const kept = readSwitch(stored);
  if (kept) return kept;

  const text = readAddressSwitch();
  const asked = readSwitch(text);
  if (!text || !asked) return undefined;
  // For the rest of the window's life.
  attempt(() => pageWindow().sessionStorage.setItem(SWITCH_KEY, text));
  return asked;
}

function readAddressSwitch(): string | undefined {
  const [, value] = /[?&]sondrelSwitch=([^&#]*)/.exec(pageWindow().location.href) ?? [];
  return value && attempt(() => decodeURIComponent(value));
}

/** Anybody can write a link with a switch in it, so only hosts that are known count. */
function readSwitch(text: string | null | undefined): CaptureSwitch | undefined {
  const found = text ? parseJson(text) : undefined;
  if (!isRecord(found)) return undefined;
  const { loggerSessionId, reportHost, loggerHost, handshakeApi } = found;
  if (typeof loggerSessionId !== "string" && typeof loggerSessionId !== "number") return undefined;
  // Half a character of two can't be written into an address.
  const id = attempt(() => encodeURIComponent(loggerSessionId)) ?? "";
  if (/^\.{0,2}$/.test(id) || !isCaptureHost(reportHost)) return undefined;
  if (handshakeApi && !isCaptureHost(handshakeApi)) return undefined;
  return {
    loggerSessionId: id,
    reportHost,
    loggerHost: typeof loggerHost === "string" ? loggerHost : undefined,
    handshakeApi: handshakeApi ? String(handshakeApi) : undefined,
  };
}

function isCaptureHost(address: unknown): address is string {
  const { captureServer, overseaCaptureServer, captureHosts } = telemetrySettings;
  const allowed = captureHosts ?? [captureServer, overseaCaptureServer];
  const origin = originOf(address);
  return origin !== undefined && allowed.some((host) => originOf(host) === origin);
}

function originOf(address: unknown): string | undefined {
  if (typeof address !== "string" || !URL.canParse(address)) return undefined;
  const { protocol, origin } = new URL(address);
  return /^https?:$/.test(protocol) ? origin : undefined;
}

function startCapture({ loggerSessionId, reportHost, loggerHost, handshakeApi }: CaptureSwitch) {
  sendCaptureHandshake(handshakeApi ?? `${reportHost}/${loggerSessionId}`);
  const link = loggerHost || telemetrySettings.captureServer || "";
  return announceCaptureLink(link, reportHost, loggerSessionId);
}

/** Announces a capture to its server. */
export function sendCaptureHandshake(address: string): void {
  const report = (error: unknown) =>
    console.error("[error 401]", `GET 请求出错 url: ${address}`, error);
  try {
    const request = new XMLHttpRequest();
    request.open("GET", address);
    request.setRequestHeader("Content-Type", "text/plain;charset=UTF-8");
    request.onerror = report;
    request.send();
  } catch (error) {
    report(error);
  }
}

/** Prints where the captured logs can be seen, and answers the base of the capture's addresses. */
export function announceCaptureLink(linkHost: string, reportHost: string, id: string): string {
  console.log(
    `%c埋点抓包校验: %c${linkHost}/#/logger/index?sessionId=${id}`,
    "font-weight: bold",
    "color: dodgerblue",
  );
  return `${reportHost}/${id}/`;
}
