import type { ServiceError } from "#app/contract";

/** No answer came: no connection, a refused address, or the time-out was over. */
export class NoAnswer extends Error {
  override readonly name = "NoAnswer";

  constructor(cause: unknown) {
    super(cause instanceof Error ? cause.message : "The service didn't answer", { cause });
  }
}

export function failWithoutAnswer(cause: unknown): never {
  throw new NoAnswer(cause);
}

/** The service answered and refused. */
export class ServiceRefusal extends Error implements ServiceError {
  override readonly name = "ServiceError";

  constructor(readonly detail: ServiceError["detail"]) {
    super(detail.msg ?? detail.code);
  }
}

export function isServiceError(error: unknown): error is ServiceError {
  return (
    typeof error === "object" &&
    error !== null &&
    "detail" in error &&
    typeof error.detail === "object" &&
    error.detail !== null &&
    "code" in error.detail
  );
}

/** What to throw for a response that isn't a success: something on the way may have written it. */
export async function readRefusal(response: Response): Promise<Error> {
  const answer: unknown = await response.json().catch(() => undefined);
  if (isServiceError(answer)) return new ServiceRefusal(answer.detail);
  return new Error(`The service answered with status ${response.status}`);
}
