import { EventBusConsumer } from "../bus/consumer-manager.ts";
import type { KernelContext } from "../context/kernel-context.ts";

/** Turns what happens in a kernel into reports. */
export declare class PlaybackMonitor extends EventBusConsumer {
  constructor(context: KernelContext);
  /** What is counted for the session that runs; ms of the page's clock, 0 before the first load. */
  readonly data: { startTime: number };
  /** The summary of the session, under the names that reports use. */
  readonly audienceStat: Record<string, unknown>;
  readonly snapshot: Record<string, unknown>;
  getName(): string;
  onRefresh(): void;
}
