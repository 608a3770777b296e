import { once } from "node:events";
import { setTimeout as pause } from "node:timers/promises";
import type { OperationName, ServiceErrorCode, TaskErrorCode } from "#app/contract";
import { Refusal } from "./http/refusal.ts";
import { JobFailure, type JobKind } from "./jobs/job.ts";

/** "upload" stands for any request to object storage. */
type Controlled = OperationName | "upload";

/** A request as it came in. It may hold a password, so it stays in memory. */
interface LoggedRequest {
  operation: Controlled;
  method: string;
  /** With its query. */
  path: string;
  signedIn: boolean;
  /** The query or the JSON body of an operation, unless it is large. */
  sent?: unknown;
}

/** The service also runs for days without a test. */
const mostRequests = 1000;

type Fault = () => Promise<void>;
/** Answers the risk that content review finds, if any. */
type JobFault = (signal: AbortSignal) => Promise<number | undefined>;

/** Lets tests see what was asked, and decide how the next call of an operation goes. */
export class TestControl {
  readonly requests: LoggedRequest[] = [];
  private readonly faults = new Map<Controlled, Fault[]>();
  private readonly jobFaults = new Map<JobKind, JobFault[]>();

  refuseNext(
    operation: Controlled,
    code: ServiceErrorCode = "SERVICE_FAILED",
    message = "Refused by the test",
    status = 400,
  ): void {
    plan(this.faults, operation, async () => {
      throw new Refusal(code, message, status);
    });
  }

  delayNext(operation: Controlled, milliseconds: number): void {
    plan(this.faults, operation, () => pause(milliseconds, undefined, { ref: false }));
  }

  /** Notes the request, and holds or refuses it when a test has asked for that. */
  async meet(request: LoggedRequest): Promise<void> {
    this.requests.push(request);
    if (this.requests.length > mostRequests) this.requests.shift();
    const faults = this.faults.get(request.operation) ?? [];
    this.faults.delete(request.operation);
    for (const fault of faults) await fault();
  }

  /** Keeps the next job of a kind at its beginning until the answered function is called. */
  holdNextJob(kind: JobKind): () => void {
    const release = new AbortController();
    plan(this.jobFaults, kind, async (signal) => {
      const either = AbortSignal.any([signal, release.signal]);
      if (!either.aborted) await once(either, "abort");
      signal.throwIfAborted();
      return undefined;
    });
    return () => release.abort();
  }

  failNextJob(kind: JobKind, code: TaskErrorCode): void {
    plan(this.jobFaults, kind, async () => {
      throw new JobFailure(code, "Failed by the test");
    });
  }

  /** Content review finds something in what the next job of a kind makes. */
  flagNextJob(kind: JobKind, risk: number): void {
    plan(this.jobFaults, kind, async () => risk);
  }

  /** Lets a job that begins go as a test has asked for. */
  async meetJob(kind: JobKind, signal: AbortSignal): Promise<number | undefined> {
    const faults = this.jobFaults.get(kind) ?? [];
    this.jobFaults.delete(kind);
    let risk: number | undefined;
    for (const fault of faults) risk = (await fault(signal)) ?? risk;
    return risk;
  }
}

function plan<Key, Value>(faults: Map<Key, Value[]>, key: Key, fault: Value): void {
  faults.set(key, [...(faults.get(key) ?? []), fault]);
}
