import type { ServiceErrorCode } from "#app/contract";
import { isDiskFull } from "../records/disk-full.ts";

/** Thrown by a handler to answer `{"detail": {"code", "msg"}}` with its status. */
export class Refusal extends Error {
  constructor(
    readonly code: ServiceErrorCode,
    message: string,
    readonly status = 400,
  ) {
    super(message);
    this.name = "Refusal";
  }
}

/** What to answer when a handler failed for a reason of the service's own. */
export function refusalFor(failure: unknown): Refusal {
  return isDiskFull(failure)
    ? new Refusal("STORAGE_FULL", "The disk is full", 507)
    : new Refusal("SERVICE_FAILED", "The service failed. Please try again later.", 500);
}
