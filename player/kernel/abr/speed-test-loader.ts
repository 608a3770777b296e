import type { Logger } from "#logging";
import { AbstractDestroyable } from "#player/base";
import { HttpLoader } from "../net/http-loader.ts";
import type { KernelTimer } from "../time/kernel-timer.ts";

const MAX_MS = 10_000;

interface SpeedTest {
  url: string;
  /** ms that it lasts. */
  timeout: number;
  preferNativeLoader?: boolean;
}

/** Whole ms. */
export interface SpeedTestResult {
  /** Bytes. */
  loaded: number;
  duration: number;
  /** From the request to the first data; 0 when none came. */
  firstPackageDuration: number;
  succeeded: boolean;
}

/** Downloads for a moment, to see how fast that is. */
export class SpeedTestLoader extends AbstractDestroyable {
  private loader: HttpLoader | undefined;
  private timeout: number | undefined;

  constructor(
    private readonly logger: Logger,
    private readonly timer: KernelTimer,
  ) {
    super();
  }

  start(
    { url, timeout, preferNativeLoader }: SpeedTest,
    onEnd: (result: SpeedTestResult) => void,
  ): void {
    this.cancel();
    const limit = Math.min(MAX_MS, timeout);
    const started = performance.now();
    const result = { loaded: 0, duration: 0, firstPackageDuration: 0, succeeded: true };
    const end = () => {
      this.cancel();
      result.duration = Math.round(performance.now() - started);
      onEnd(result);
    };
    const loader = new HttpLoader(this.logger, this.timer);
    this.loader = loader;
    this.timeout = this.timer.addTimeout(end, limit);
    loader.load(
      { url, progress: true, responseType: "arraybuffer", preferNative: preferNativeLoader },
      {
        onProgress: (_request, _chunk, { tfirst, trequest, loaded }) => {
          result.firstPackageDuration = Math.round(tfirst - trequest);
          result.loaded = loaded;
        },
        onEnd: end,
        onError: () => {
          result.succeeded = false;
          end();
        },
      },
      { connectionTimeout: limit, transmissionTimeout: 0, maxRetry: 0, retryDelay: 0 },
    );
  }

  /** Reports nothing. */
  cancel(): void {
    this.timer.removeTimeout(this.timeout);
    this.loader?.destroy();
    this.loader = undefined;
  }

  override destroy(): void {
    this.cancel();
    super.destroy();
  }
}
