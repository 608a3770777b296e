import type { Logger } from "#logging";
import type { KernelTimer } from "../time/kernel-timer.ts";

const TIMEOUT_MS = 1000;

/** Media elements don't tell why an address failed: this asks for the HTTP status. */
export class HttpStatusProbe {
  private request: AbortController | undefined;

  constructor(
    private readonly logger: Logger,
    private readonly timer: KernelTimer,
  ) {}

  /** Calls back once, with 0 when there is no answer in time. A new start ends the one before. */
  start(url: string, onStatus: (status: number) => void): void {
    this.stop();
    const request = new AbortController();
    this.request = request;
    const finish = (status: number) => {
      if (request.signal.aborted) return;
      this.logger.i("http-status-probe", url, status);
      // The body is of no interest.
      request.abort();
      onStatus(status);
    };
    const deadline = this.timer.addTimeout(() => finish(0), TIMEOUT_MS);
    request.signal.addEventListener("abort", () => this.timer.removeTimeout(deadline));
    fetch(url, { signal: request.signal }).then(
      ({ status }) => finish(status),
      () => finish(0),
    );
  }

  stop(): void {
    this.request?.abort();
    this.request = undefined;
  }
}
