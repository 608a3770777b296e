import type { Sondrel } from "./logger/sondrel.ts";

/** The performance monitor. So far it only notes errors, in its event logger. */
export class Vantrel {
  readonly #logger: Sondrel;

  constructor(logger: Sondrel) {
    this.#logger = logger;
  }

  captureException(error: unknown): void {
    const { name, message, stack } = error instanceof Error ? error : new Error(String(error));
    this.#logger.collect("CUSTOM", "ERROR", { name, message, stack });
  }
}
