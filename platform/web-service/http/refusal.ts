import type { ServiceErrorCode } from "#app/contract";

/** Thrown by a handler to answer `{"detail": {"code", "msg"}}` with its status. */
export class Refusal extends Error {
  readonly code: ServiceErrorCode;
  readonly status: number;

  constructor(code: ServiceErrorCode, message: string, status = 400) {
    super(message);
    this.name = "Refusal";
    this.code = code;
    this.status = status;
  }
}
