import type { PageMap } from "../shared/address.ts";
import type { BridgeInvoke, NativeBridge } from "../shared/native-bridge.ts";
import type { Sender } from "./log-package.ts";

export interface LogConfig {
  /** Name of an environment, or the address of a collector. */
  env?: string;
  proto?: "v2" | "v3";
  /** Milliseconds that a request may take. */
  timeout?: number;
  /** Milliseconds of quiet after which a batch leaves. */
  wait?: number;
  maxBatchLength?: number;
  /** Probability that this page sends its logs, or a function that decides. */
  sampleRate?: number;
  sampleRateFn?: () => unknown;
  pirel?: NativeBridge | BridgeInvoke;
  /** Under protocol 2 a page needs a name. */
  forbidV2HttpUrlPage?: boolean;
  bridgeMode?: boolean;
  urlMap?: PageMap;
  /** Adds the address to the parameters of each page. */
  attachUrl?: boolean;
  /** Takes the place of the document's referrer. */
  referer?: { value: string; type?: string };
  /** Sends to the capture server. */
  logger?: boolean;
  sender?: Sender;
  disableCompress?: boolean;
  /** Uses the beacon in any web view. */
  forceSendBeacon?: boolean;
  /** Written by the logger. */
  isBridge?: boolean;
}
