import type { Logger } from "#logging";
import type { KernelTimer } from "../time/kernel-timer.ts";
import type { LoaderCallbacks, LoaderConfig, LoaderContext } from "./request.ts";

/** Fetches bytes over HTTP: one loader for each request, with its retries. */
export declare class HttpLoader {
  constructor(logger: Logger, timer: KernelTimer);
  readonly context: LoaderContext | undefined;
  readonly config: LoaderConfig;
  load(context: LoaderContext, callbacks: LoaderCallbacks, config?: LoaderConfig): void;
  /** Ends in `onAbort` when an attempt was under way. */
  abort(): void;
  /** Nothing is called afterwards. */
  destroy(): void;
}
