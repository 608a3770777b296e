import type { PirelTools } from "../../logger/bridge.ts";
import { attempt, pageWindow } from "../../shared/page-window.ts";
import { isRecord, parseJson } from "../../shared/records.ts";
import { report } from "./report.ts";
import type { SentRecord } from "./vantrel-record.ts";

type Tools = typeof PirelTools;

const CALLBACK_NAME = `vantrel_canuse_cb${String(Math.random()).slice(2, 8).padEnd(6, "0")}__`;
let probes = 0;

/** Whether the host application takes the monitor's records. */
export async function canReportByBridge(): Promise<boolean> {
  if (!(await canUse("sendVantrelLog"))) report.error("124");
  else if (!(await canUse("sendSummarizedLog"))) report.error("123");
  else return true;
  return false;
}

/** The bridge answers by calling a function of the window. */
function canUse(name = "sendVantrelLog"): Promise<boolean> {
  const callback = `${CALLBACK_NAME}${++probes}`;
  return new Promise((resolve) => {
    const onAnswer = (answer?: unknown) => {
      resolve(isRecord(answer) && answer.result === 1 && answer.canUse === true);
      Reflect.set(pageWindow(), callback, null);
    };
    Reflect.set(pageWindow(), callback, onAnswer);
    const bridge = pageWindow().__pirelBridge__;
    const request = JSON.stringify({ namespace: "tool", name });
    try {
      if (!bridge?.invokeCallback) throw new Error("No bridge");
      bridge.invokeCallback("tool", "canIUse", request, callback);
    } catch {
      onAnswer();
    }
  });
}

/** Answers whether the records were handed over. */
export function sendByBridge(tools: Tools, records: readonly SentRecord[]): boolean {
  const others = records.filter(({ key }) => key !== "load");
  return (
    attempt(() => {
      for (const data of records)
        if (data.key === "load") void tools.sendSummarizedLog({ key: "h5_load", data });
      if (others.length > 0) void tools.sendVantrelLog({ data: others });
      return true;
    }) ?? false
  );
}

/** Takes the sampling rates of the host application, now and whenever it has new ones. */
export function followHostRates(
  tools: Tools | null | undefined,
  update: (rates: unknown) => void,
  onInjected: (rates: unknown) => void,
): void {
  const page = pageWindow();
  const former = page.updatePirelSampleRateWithParams;
  page.updatePirelSampleRateWithParams = (rates) => {
    report.log("104", rates);
    update(rates);
    former?.(rates);
  };
  const injected = page.__pirelCommonDataObject__?.sampleData;
  if (injected) {
    update(injected);
    onInjected(injected);
    return;
  }
  void tools?.getWebviewLoadPerf().then((answer) => {
    if (isRecord(answer) && answer.sampleData) update(answer.sampleData);
  });
}

/** Rates by key, with those of a nested "extra" over them; nothing when they can't be read. */
export function readRates(rates: unknown): Record<string, unknown> | undefined {
  const read = typeof rates === "string" ? parseJson(rates) : rates;
  if (!isRecord(read)) {
    report.log("error: ", rates);
    return undefined;
  }
  const { extra, ...own } = read;
  const more = typeof extra === "string" ? parseJson(extra) : extra;
  if (extra !== undefined && !isRecord(more)) report.log("error: ", extra);
  return { ...own, ...(isRecord(more) && more) };
}
