import type { Logger } from "#logging";
import { AbstractDestroyable, type ErrorRecord } from "#player/base";
import type { KernelContext } from "../context/kernel-context.ts";
import type { RetryEvent } from "../context/retry-record.ts";
import type { FallbackRule } from "./fallback-registry.ts";

/** Starts playback again with what the rule has changed. Answers false when it could not. */
type RetryFunction = (error?: ErrorRecord) => unknown;

/** A way of getting over an error that is tried once. Whoever makes it gives it the reload. */
export abstract class Fallback extends AbstractDestroyable implements FallbackRule {
  protected readonly logger: Logger;
  protected hasFired = false;
  protected retry: RetryFunction | undefined;

  constructor(
    protected readonly context: KernelContext,
    protected readonly tag: string,
  ) {
    super();
    this.logger = context.logger;
  }

  abstract run(error: ErrorRecord): RetryEvent | undefined;

  setRetryFunc(retry: RetryFunction): this {
    this.retry = retry;
    return this;
  }

  getAvailable(): boolean {
    return this.retry !== undefined && !this.hasFired;
  }

  reset(): this {
    this.logger.i(this.tag, "reset");
    this.hasFired = false;
    return this;
  }

  stop(): this {
    return this;
  }

  override destroy(): void {
    this.logger.i(this.tag, "fallback destroy.");
    this.retry = undefined;
    super.destroy();
  }

  /** Starts the reload, so that the event tells about something that has happened. */
  protected fire(event: RetryEvent, error?: ErrorRecord): RetryEvent | undefined {
    if (!this.retry || this.retry(error) === false) return undefined;
    this.hasFired = true;
    return event;
  }
}
