import type { BridgeFetchCall, BridgeInvoke, NativeBridge } from "./native-bridge.ts";
import type { HostLogger, LoggerRegistry, PublishedLogger, SeedStore } from "./page-globals.ts";
import type { Fields } from "./records.ts";

type TextStore = Pick<Storage, "getItem" | "setItem" | "removeItem">;

export interface NetworkInformation {
  type?: string;
  effectiveType?: string;
  downlink?: number;
  rtt?: number;
}

/** What telemetry uses of the page's window, with the members that a host application may add. */
export interface PageWindow {
  addEventListener(name: string, listener: (event: Event) => void, capture?: boolean): void;
  removeEventListener(name: string, listener: (event: Event) => void, capture?: boolean): void;
  setTimeout(run: () => void, milliseconds?: number): number;
  clearTimeout(timer?: number): void;
  readonly document: { cookie: string; readonly referrer: string };
  readonly navigator: {
    readonly userAgent: string;
    readonly language: string;
    readonly platform: string;
    readonly maxTouchPoints: number;
    sendBeacon(address: string, body: string): boolean;
    readonly connection?: NetworkInformation;
    readonly mozConnection?: NetworkInformation;
    readonly webkitConnection?: NetworkInformation;
  };
  readonly location: Pick<
    Location,
    "href" | "origin" | "protocol" | "host" | "hostname" | "pathname" | "hash"
  >;
  readonly screen: { readonly width: number; readonly height: number };
  readonly devicePixelRatio: number;
  readonly localStorage: TextStore;
  readonly sessionStorage: TextStore;

  readonly _SONDREL_MOCKED_WINDOW_?: true;
  __pirelBridge__?: NativeBridge;
  pirel?: NativeBridge | BridgeInvoke;
  VQPirel?: NativeBridge | BridgeInvoke;

  _SONDREL?: LoggerRegistry;
  _GLOBAL_VQ_SONDREL_?: HostLogger;
  Sondrel?: PublishedLogger;
  Vantrel?: unknown;

  /** What the monitors of a page share. */
  __VANTREL_PERFORMANCE_TIMING_?: Fields;
  /** What a script that ran before the monitor has kept for it. */
  __vantrelSeedStore__?: SeedStore;
  /** Ends a host application's own collection of early errors. */
  pirelCollectErrorDataDestroy?(): void;
  /** Pushes a host application's sampling rates. */
  updatePirelSampleRateWithParams?(rates: unknown): void;
  __pirelCommonDataObject__?: { sampleData?: unknown };
  __pirelBridgeFetchHooks__?: { hook(call: BridgeFetchCall): void }[];
}

const nothing = () => {};
const emptyStore: TextStore = { getItem: () => null, setItem: nothing, removeItem: nothing };

/** Stands in where there is no window, so that a program that imports a page's module can run. */
const substitute: PageWindow = {
  _SONDREL_MOCKED_WINDOW_: true,
  addEventListener: nothing,
  removeEventListener: nothing,
  setTimeout: () => 0,
  clearTimeout: nothing,
  document: { cookie: "", referrer: "" },
  navigator: {
    userAgent: "",
    language: "",
    platform: "",
    maxTouchPoints: 0,
    sendBeacon: () => false,
  },
  location: { href: "", origin: "", protocol: "", host: "", hostname: "", pathname: "", hash: "" },
  screen: { width: 0, height: 0 },
  devicePixelRatio: 1,
  localStorage: emptyStore,
  sessionStorage: emptyStore,
};

export function pageWindow(): PageWindow {
  return globalThis.window ?? substitute;
}

/** Its answer, or nothing where the browser forbids what it does, as with storage. */
export function attempt<Result>(action: () => Result): Result | undefined {
  try {
    return action();
  } catch {
    return undefined;
  }
}
