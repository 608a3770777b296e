import type { BridgeInvoke } from "./native-bridge.ts";

interface PageState {
  sessionId: string;
  /** Loggers with equal rates decide alike. */
  samplingDraw: number;
  /** One leaving of the page fires two events. */
  hasDrained: boolean;
  autoPluginKeys: number;
  invokeBridge?: BridgeInvoke;
}

/** What all loggers of a page share. */
export const pageState: PageState = {
  sessionId: "",
  samplingDraw: Math.random(),
  hasDrained: false,
  autoPluginKeys: 0,
};
