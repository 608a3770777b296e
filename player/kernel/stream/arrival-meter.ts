import { KEvents } from "#player/base";
import type { KernelBus } from "../bus/kernel-events.ts";
import type { ReceivedPart } from "./feeder.ts";

/** Tells how long received bytes took, from which speeds are worked out. */
export class ArrivalMeter {
  /** The page's clock in ms; 0 between fragments. */
  private last = 0;
  private lastRequest = 0;

  constructor(private readonly evt: KernelBus) {}

  /** The first bytes of a request are counted from its start, the others from those before. */
  note({ data, stats, progress }: ReceivedPart): void {
    if (!data?.byteLength) return;
    const ts = performance.now();
    const isFirst = stats.trequest !== this.lastRequest;
    const since = isFirst || this.last === 0 ? stats.trequest : this.last;
    this.lastRequest = stats.trequest;
    this.last = ts;
    this.evt.emit(KEvents.LOADER_CHUNK_ARRIVAL, {
      progress,
      byteLength: data.byteLength,
      timeCost: ts - since,
      ts,
    });
  }

  endFragment(): void {
    this.last = 0;
  }
}
