import type { OperationName } from "#app/contract";
import type { JobKind } from "./jobs/job.ts";

/** A request that is about to be answered. */
export interface Asked {
  /** "upload" stands for any request to object storage. */
  operation: OperationName | "upload";
  method: string;
  /** With its query. */
  path: string;
  signedIn: boolean;
  /** The query or the JSON body of an operation. */
  sent?: unknown;
}

/**
 * Stands between the service and its work where somebody has to decide how that goes. Tests put one up; the
 * product runs without.
 */
export interface Gate {
  /** Settles when the request may be answered. What it throws is the answer. */
  admit(asked: Asked): Promise<void>;
  /** Answers the risk that content review finds in what the job makes, if any, or fails the job. */
  admitJob(kind: JobKind, signal: AbortSignal): Promise<number | undefined>;
}
