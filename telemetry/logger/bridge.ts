import type { BridgeInvoke } from "../shared/native-bridge.ts";
import { pageState } from "../shared/page-state.ts";
import { pageWindow } from "../shared/page-window.ts";
import { type Fields, isRecord, messageOf } from "../shared/records.ts";

export const hasBridge = () => typeof pageWindow().__pirelBridge__?.invoke === "function";

const invoke: BridgeInvoke = (...call) => {
  if (!pageState.invokeBridge) throw new Error("The page has no native bridge.");
  return pageState.invokeBridge(...call);
};

function report(code: number, method: string, error: unknown): void {
  console.error(`[error ${code}]`, `pirel.${method}() 报错: ${messageOf(error)}`);
}

/** The answer, or nothing after a failure that was told on the console. */
async function ask(code: number, ...call: Parameters<BridgeInvoke>): Promise<unknown> {
  try {
    return await invoke(...call);
  } catch (error) {
    report(code, call[0], error);
    return undefined;
  }
}

/** Whether the host application offers a call. */
export async function isSupportBridge(name: string, namespace = "tool"): Promise<boolean> {
  if (!pageState.invokeBridge) return false;
  const answer = await invoke("tool.canIUse", { namespace, name });
  return isRecord(answer) && Boolean(answer.canUse);
}

/** The log tools of a host application. */
export const PirelTools = {
  setClientLog: (type: unknown, data: unknown) => ask(206, "tool.setClientLog", { type, data }),
  sendVantrelLog: (data: unknown) => ask(207, "tool.sendVantrelLog", data),
  sendSummarizedLog: (data: unknown) => ask(208, "tool.sendSummarizedLog", data),
  sendSondrel(data: unknown): Promise<unknown> | undefined {
    try {
      return invoke("tool.sendSondrel", data);
    } catch (error) {
      report(214, "tool.sendSondrel", error);
      return undefined;
    }
  },
  getWebviewLoadPerf: (params: unknown = {}, callback?: (answer: unknown) => void) =>
    ask(209, "webview.getPageLoadData", params, callback),
  getHostWebviewLoadPerf: (params: unknown = {}) => ask(209, "system.getPageLoadData", params),
  isSupportBridgeLog: () => isSupportBridge("setClientLog"),
  isSupportBridge,
  invoke,
};

/** What the host application knows of the device or of itself; empty after a failure. */
export async function askHost(method: string): Promise<Fields> {
  const answer = await ask(209, method);
  return isRecord(answer) ? answer : {};
}
