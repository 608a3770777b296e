import { maskAddresses } from "../shared/address.ts";
import { pageWindow } from "../shared/page-window.ts";
import { isRecord, messageOf, parseJson } from "../shared/records.ts";
import type { Completion, LogPackage } from "./log-package.ts";

/** The form of a text that needs no question to the collector before it. */
const TEXT_TYPE = "text/plain;charset=UTF-8";

interface Outcome {
  error?: unknown;
  /** The answer of a collector that took the package. */
  response?: string;
  /** The collector was there, but didn't deal with the request. */
  isRefused?: boolean;
}

/** Sends a package, by beacon while the page goes away. Answers the collector's text, if any. */
export async function sendLogData(
  logPackage: LogPackage,
  completion?: Completion,
): Promise<string | undefined> {
  return (await deliver(logPackage, completion)).response;
}

export function deliver(logPackage: LogPackage, completion?: Completion): Promise<Outcome> {
  const { url, data, timeout } = logPackage;
  const text = maskAddresses(JSON.stringify(data));
  if (sendByBeacon(logPackage, text)) {
    completion?.();
    return Promise.resolve({});
  }
  return postLogXhr({ url, data: text, timeout }, completion);
}

function sendByBeacon({ url, isDrained, forceSendBeacon }: LogPackage, text: string): boolean {
  const { navigator } = pageWindow();
  if (!isDrained || typeof navigator.sendBeacon !== "function") return false;
  if (!forceSendBeacon && !navigator.userAgent.includes("Chrome")) return false;
  try {
    return navigator.sendBeacon(url, text);
  } catch (error) {
    console.error("[error 403]", "navigator.sendBeacon 报错", error);
    return false;
  }
}

/** Posts a package and reads what the collector says of it. */
export function postLogXhr(logPackage: LogPackage, completion?: Completion): Promise<Outcome> {
  const { url, data, timeout } = logPackage;
  const body = bodyOf(data);
  return new Promise((resolve) => {
    const report = (error: unknown) => {
      const details = `\nurl:${url}\ndata${maskAddresses(String(body))}\nerror:`;
      const reason = error || "server decode log failed";
      console.error("[error 400]", `埋点上报接口请求报错${details}`, reason);
    };
    const finish = (outcome: Outcome) => {
      completion?.(outcome.error);
      resolve(outcome);
    };
    const onNoAnswer = (event: Event) => {
      report(event);
      finish({ error: "networkTimeout" });
    };

    if (typeof XMLHttpRequest === "undefined") return finish({ error: "networkTimeout" });
    const request = new XMLHttpRequest();
    request.open("POST", url);
    request.setRequestHeader("Content-Type", TEXT_TYPE);
    if (timeout) request.timeout = timeout;
    request.onload = () => {
      const outcome = judge(request.status, request.responseText);
      if (outcome.error !== undefined) report(outcome.error);
      finish(outcome);
    };
    request.onerror = onNoAnswer;
    request.ontimeout = onNoAnswer;
    request.send(body);
  });
}

function bodyOf(data: LogPackage["data"]) {
  if (typeof data === "string") return data;
  return data instanceof Uint8Array ? new Uint8Array(data) : JSON.stringify(data);
}

/** Taken means an answer whose `result` is 1. */
function judge(status: number, response: string): Outcome {
  if ((status < 200 || status > 299) && status !== 304)
    return { error: `status is ${status}`, isRefused: true };
  let answer: unknown;
  try {
    answer = JSON.parse(response);
  } catch (error) {
    return { error: messageOf(error) };
  }
  const { exception, result, error_msg } = isRecord(answer) ? answer : {};
  if (exception) return { error: exception };
  return result === 1 ? { response } : { error: error_msg || `result is ${result}` };
}

/** A package whose data may be seen by others than the collectors' own sender. */
export function maskPackage(logPackage: LogPackage): LogPackage {
  const data = parseJson(maskAddresses(JSON.stringify(logPackage.data)));
  return { ...logPackage, data: isRecord(data) ? data : {} };
}
