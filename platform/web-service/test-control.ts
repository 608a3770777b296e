import { once } from "node:events";
import { setTimeout as pause } from "node:timers/promises";
import type { ServiceErrorCode, TaskErrorCode } from "#app/contract";
import type { Asked, Gate } from "./gate.ts";
import { Refusal } from "./http/refusal.ts";
import { JobFailure, type JobKind } from "./jobs/job.ts";

type Controlled = Asked["operation"];
type Fault = () => Promise<void>;
/** Answers the risk that content review finds, if any. */
type JobFault = (signal: AbortSignal) => Promise<number | undefined>;

/** Lets tests see what was asked, and decide how the next call of an operation goes. */
export class TestControl implements Gate {
  readonly requests: Asked[] = [];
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

  /** Leaves the next call of an operation without an answer until the answered function is called. */
  holdNext(operation: Controlled): () => void {
    let release = () => {};
    const isReleased = new Promise<void>((resolve) => {
      release = resolve;
    });
    plan(this.faults, operation, () => isReleased);
    return release;
  }

  async admit(asked: Asked): Promise<void> {
    this.requests.push(asked);
    const faults = this.faults.get(asked.operation) ?? [];
    this.faults.delete(asked.operation);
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

  async admitJob(kind: JobKind, signal: AbortSignal): Promise<number | undefined> {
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
