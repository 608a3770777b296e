import type { BridgeInvoke } from "./native-bridge.ts";

/** What all loggers of a page share. */
export const pageState = {
  sessionId: "",
  /** Loggers with equal rates decide alike. */
  samplingDraw: Math.random(),
  /** One leaving of the page fires two events. */
  hasDrained: false,
  autoPluginKeys: 0,
  invokeBridge: undefined as BridgeInvoke | undefined,
};
