import type { Logger } from "#logging";
import type { ParsingDataPayload, SamplePrivNal } from "#player/pipeline";
import type { KernelTimer } from "./kernel-timer.ts";

/** The clock of the streaming service, and how far playback lags behind it. */
export declare class LiveTime {
  constructor(logger: Logger, timer: KernelTimer);
  /** ms since 1970; null until the clock is synchronised. */
  readonly serverNowMs: number | null;
  /** The same, or else the computer's own clock. */
  readonly now: number;
  /** The page's clock when the mux worker was made; 0 while the pipeline runs on the page. */
  workerTimeOffset: number;
  ntpSync(preferNative: boolean | undefined): void;
  onPrivNal(payload: SamplePrivNal): void;
  onParsing(payload: Pick<ParsingDataPayload, "segments">): void;
  /** ms. */
  getDisplayDelay(currentTime: number): number;
  getAudioRenderDelay(currentTime: number): number;
  getRecDelay(): number;
  destroy(): void;
}
