import { KEvents } from "#player/base";
import { type BusHandlers, EventBusConsumer } from "../bus/consumer-manager.ts";
import type { KernelEvents } from "../bus/kernel-events.ts";
import type { MediaInfo } from "../bus/media-info.ts";
import { ReportTypes } from "../bus/report-types.ts";
import type { KernelContext } from "../context/kernel-context.ts";

/** Stands for the reports until they are here: passes on what needs no counting. */
export class PlaybackMonitor extends EventBusConsumer implements BusHandlers {
  /** ms of the page's clock; 0 before the first load. */
  readonly data = { startTime: 0 };
  /** The summary of the session, under the names that reports use. */
  readonly audienceStat: Record<string, unknown> = {};
  readonly snapshot: Record<string, unknown> = {};

  constructor(private readonly context: KernelContext) {
    super();
  }

  getName(): string {
    return "monitor";
  }

  onRefresh(): void {}

  onLoad(): void {
    this.data.startTime = performance.now();
  }

  onNewSource({ sync }: KernelEvents["newSource"]): void {
    const { current } = this.context.lctx;
    const { bitrate = 0, qualityType = "unknown", currentUrl = "" } = current ?? {};
    this.context.loadRec.onStreamOpen(sync, currentUrl, bitrate, qualityType);
  }

  onLoaderChunkArrival(chunk: KernelEvents["loaderChunkArrival"]): void {
    this.context.loadRec.onDataReceive(chunk);
  }

  onMediaInfo(info: MediaInfo): void {
    this.context.loadRec.onMediaInfo(info);
    this.emit(KEvents.REPORT, { type: ReportTypes.MEDIA_INFO, value: { ...info } });
  }

  onRetry(event: KernelEvents["retry"]): void {
    this.context.stat.retryInfo.append(event);
  }
}
