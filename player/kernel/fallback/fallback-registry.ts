import type { Destroyable, ErrorRecord } from "#player/base";
import type { RetryEvent } from "../context/retry-record.ts";
import type { FallbackType } from "./fallback-type.ts";

/** One way of getting over an error. */
export interface FallbackRule extends Destroyable {
  getAvailable(): boolean;
  /** Answers what it did; nothing when the error isn't one for it. */
  run(error: ErrorRecord): RetryEvent | undefined;
  /** It may run again. */
  reset(): this;
  /** Cancels what it has scheduled. */
  stop(): this;
}

/** Where the parts of a kernel leave the rules that use their machinery. */
export interface FallbackRegistry {
  /** Takes the rule over, in place of one of the same kind. Destroying the answer destroys the rule. */
  register(kind: FallbackType, rule: FallbackRule): Destroyable;
  unregisterAndDestroy(kind: FallbackType): this;
  hasFallback(kind: FallbackType): boolean;
  /** The rule is there, and can still run. */
  isAvailable(kind: FallbackType): boolean;
  /** For a new source: drops all rules. */
  reset(): void;
  stop(): void;
}
