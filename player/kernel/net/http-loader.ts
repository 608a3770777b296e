import type { Logger } from "#logging";
import { failureMessage, LoaderType } from "#player/base";
import type { KernelTimer } from "../time/kernel-timer.ts";
import {
  type LoaderCallbacks,
  type LoaderConfig,
  type LoaderContext,
  LoaderStats,
} from "./request.ts";

/**
 * Stands for the loader until that is here: fetches a whole body, once. It knows no ranges, chunks,
 * retries or replaced functions yet.
 */
export class HttpLoader {
  context: LoaderContext | undefined;
  private readonly request = new AbortController();
  private isOver = false;

  constructor(
    private readonly logger: Logger,
    private readonly timer: KernelTimer,
  ) {}

  load(context: LoaderContext, callbacks: LoaderCallbacks, config?: LoaderConfig): void {
    this.context = context;
    const { signal } = this.request;
    const stats = Object.assign(new LoaderStats(), { type: LoaderType.FETCH });
    stats.trequest = performance.now();
    const { connectionTimeout = 0 } = config ?? {};
    const deadline = connectionTimeout
      ? this.timer.addTimeout(() => this.request.abort(), connectionTimeout)
      : undefined;
    const read = async () => {
      const answer = await fetch(context.url, { signal });
      stats.code = answer.status;
      if (!answer.ok) throw new Error(`res not ok. ${answer.status} ${answer.statusText}`);
      return context.responseType === "text" ? answer.text() : answer.arrayBuffer();
    };
    read()
      .then((data) => callbacks.onEnd(context, data, stats))
      .catch((failure) => {
        if (this.isOver) return;
        this.logger.i("loader", "error", failure);
        Object.assign(stats, { fatal: true, errMessage: failureMessage(failure) });
        callbacks.onError?.(context, stats);
      })
      .finally(() => this.timer.removeTimeout(deadline));
  }

  abort(): void {
    this.destroy();
  }

  destroy(): void {
    this.isOver = true;
    this.request.abort();
  }
}
