import { randomUUID } from "node:crypto";
import { mkdirSync, rmSync } from "node:fs";
import { rm } from "node:fs/promises";
import { totalmem } from "node:os";
import { join } from "node:path";
import { setTimeout as pause } from "node:timers/promises";
import { TaskErrorCode, type TaskProgress, TaskStatus } from "#app/contract";
import type { Gate } from "../gate.ts";
import { findKeys, type UnusedObjects } from "../object-storage/unused-objects.ts";
import type { Collection } from "../records/collection.ts";
import { isDiskFull } from "../records/disk-full.ts";
import {
  type Job,
  JobFailure,
  type JobInputs,
  type JobKind,
  type JobOutcome,
  type JobRecord,
  type JobResult,
  type JobStep,
} from "./job.ts";

export interface JobProgress extends TaskProgress<TaskStatus> {
  step?: JobStep;
  result?: JobResult;
  risk_result?: number;
}

export const unknownTask: JobProgress = { status: TaskStatus.NOT_EXIST, eta_init: 0, eta: 0 };

export interface JobTools {
  /** Aborted when the job is stopped, and when the service ends. */
  signal: AbortSignal;
  /** @param share what is done, from 0 to 1 */
  report(share: number, step?: JobStep): void;
  /** An empty folder for the job's own files. It goes with the end of the job, however that comes. */
  folder: string;
}

type Work<Kind extends JobKind> = (job: Job<Kind>, tools: JobTools) => Promise<JobResult>;

interface WorkOptions<Kind extends JobKind> {
  /** Which jobs it waits for: films that are made, unless it is named here. What is quick takes seconds. */
  lane?: "captions" | "quick";
  /** How long it takes by experience, in milliseconds. Shown until the share done tells better. */
  estimate?: (input: JobInputs[Kind], account: string) => number | Promise<number>;
}

type Definition<Kind extends JobKind> = WorkOptions<Kind> & { work: Work<Kind> };

/** A job that waits or runs. */
interface Run extends Pick<Job, "id" | "account"> {
  stopping: AbortController;
  /** How long the whole job takes by experience, and as far as it tells by now. In milliseconds. */
  expected: number;
  estimate: number;
  /** Settles when `expected` is known. */
  estimated: Promise<void>;
  isEstimated: boolean;
  share: number;
  step?: JobStep;
  /** Set once the job runs, settled when nothing of it runs any more. */
  ended?: Promise<void>;
}

/** Jobs that run side by side, as many as the memory has room for. */
interface Lane {
  /** The last one is for short jobs, unless it is the only one. */
  readonly places: number;
  readonly running: Set<Run>;
  /** Those that wait, in their order. */
  readonly waiting: Run[];
  /** Accounts that had a turn, the latest last. */
  readonly served: Set<string>;
}

/** In bytes. Room for all places at once: a film takes up to 2 GB, captions take 1 GB. */
const FULL_MEMORY = 12 * 2 ** 30;

/** What this process may use. A container may have less than its computer. */
const usableMemory = () => Math.min(totalmem(), process.constrainedMemory() || totalmem());

/** @param places with enough memory; with less there are fewer */
const createLane = (places: number, memory: number): Lane => ({
  places: Math.max(1, Math.round(places * Math.min(1, memory / FULL_MEMORY))),
  running: new Set(),
  waiting: [],
  served: new Set(),
});

const USUAL_LENGTH = 30_000;
/** The place for short jobs is soon free again. */
const LONGEST_SHORT = 3 * 60_000;
/** Between two messages of one job. */
const MESSAGE_INTERVAL = 250;

/** Work that goes on when the page that asked for it is gone, and is taken up again after a restart. */
export class Jobs {
  private readonly definitions: { [Kind in JobKind]?: Definition<Kind> } = {};
  private readonly runs = new Map<string, Run>();
  /** Ends that couldn't be written, on a full disk: the next start of the service does the jobs again. */
  private readonly outcomes = new Map<string, JobOutcome>();
  private readonly lanes;
  private isClosing = false;
  /** When the last job came, in milliseconds since 1970. */
  private newest = 0;

  /**
   * @param folder for the files of running jobs, and other short-lived ones; it is emptied
   * @param unused is told of each job that is forgotten
   */
  constructor(
    private readonly records: Collection<JobRecord>,
    readonly folder: string,
    private readonly unused?: UnusedObjects,
    private readonly gate?: Gate,
    memory = usableMemory(),
  ) {
    this.lanes = {
      films: createLane(3, memory),
      /** Each keeps several processors busy. */
      captions: createLane(2, memory),
      quick: createLane(5, memory),
    };
    rmSync(folder, { recursive: true, force: true, maxRetries: 5 });
    mkdirSync(folder, { recursive: true });
  }

  define<Kind extends JobKind>(kind: Kind, work: Work<Kind>, options: WorkOptions<Kind> = {}) {
    const definitions: { [Name in Kind]?: Definition<Name> } = this.definitions;
    definitions[kind] = { ...options, work };
  }

  /** Takes up what an earlier end of the service interrupted. Every kind has to be defined before. */
  resume(): void {
    const unfinished = [...this.records.values()].flatMap((job) => ("outcome" in job ? [] : job));
    for (const job of unfinished.sort((a, b) => a.created - b.created)) this.enqueue(job);
  }

  /** Answers the job's id once its record is written. */
  start<Kind extends JobKind>(kind: Kind, account: string, input: JobInputs[Kind]): string {
    const job = this.createJob(kind, account, input);
    this.records.put(job.id, job);
    this.enqueue(job);
    return job.id;
  }

  /** The same for a job whose input may be a long draft. */
  async startLong<Kind extends JobKind>(kind: Kind, account: string, input: JobInputs[Kind]) {
    const job = this.createJob(kind, account, input);
    await this.records.putLater(job.id, () => job);
    this.enqueue(job);
    return job.id;
  }

  private createJob<Kind extends JobKind>(
    kind: Kind,
    account: string,
    input: JobInputs[Kind],
  ): Job<Kind> {
    // Those of one millisecond are told apart, too: they are taken up again in their order.
    this.newest = Math.max(Date.now(), this.newest + 1);
    return { id: randomUUID(), kind, account, input, created: this.newest };
  }

  /** Nothing for a job that doesn't exist. */
  progress(id: string): JobProgress | undefined {
    const job = this.records.get(id);
    const outcome = job && "outcome" in job ? job.outcome : this.outcomes.get(id);
    if (outcome) {
      const status = "result" in outcome ? TaskStatus.COMPLETE : TaskStatus.ERROR;
      return { status, eta_init: 0, eta: 0, ...outcome };
    }
    const run = this.runs.get(id);
    return (
      run && {
        status: run.ended ? TaskStatus.PROGRESSING : TaskStatus.SUBMITTED,
        step: run.step,
        eta_init: Math.round(run.estimate),
        eta: Math.round(timeLeft(run)),
      }
    );
  }

  /** Whether the job waits or runs. */
  isUnderWay(id: string): boolean {
    return this.runs.has(id);
  }

  /** When it was started, in milliseconds since 1970; 0 for a job that doesn't exist. */
  startOf(id: string): number {
    return this.records.get(id)?.created ?? 0;
  }

  /** The progress, until the job has ended or is stopped. */
  async *follow(id: string): AsyncGenerator<JobProgress> {
    await this.runs.get(id)?.estimated;
    while (!this.isClosing) {
      const progress = this.progress(id);
      if (!progress) return;
      yield progress;
      const { status } = progress;
      if (status === TaskStatus.COMPLETE || status === TaskStatus.ERROR) return;
      await pause(MESSAGE_INTERVAL, undefined, { ref: false });
    }
  }

  /**
   * Ends the job, if it still runs, and forgets it. What it stored goes, unless others use that. What it was
   * made of waits for a while: the form that started it may still show that, to try again.
   */
  async stop(id: string): Promise<void> {
    const job = this.records.get(id);
    this.records.delete(id);
    this.outcomes.delete(id);
    const run = this.runs.get(id);
    run?.stopping.abort();
    if (!run?.ended) this.runs.delete(id);
    await run?.ended;
    if (job) await this.unused?.release({ id, account: job.account });
  }

  /** Interrupts all jobs. The next start of the service takes them up again. */
  async close(): Promise<void> {
    this.isClosing = true;
    const runs = [...this.runs.values()];
    for (const { stopping } of runs) stopping.abort();
    await Promise.all(runs.map(({ ended }) => ended));
  }

  private enqueue<Kind extends JobKind>(job: Job<Kind>): void {
    const { id, account } = job;
    const lane = this.laneOf(job);
    const run: Run = {
      id,
      account,
      stopping: new AbortController(),
      expected: USUAL_LENGTH,
      estimate: USUAL_LENGTH,
      estimated: expectedTime(this.definitions[job.kind], job).then((expected) => {
        run.estimate += expected - run.expected;
        run.expected = expected;
        run.isEstimated = true;
        this.startNext(lane);
      }),
      isEstimated: false,
      share: 0,
    };
    this.runs.set(id, run);
    lane.waiting.push(run);
    this.startNext(lane);
  }

  private laneOf({ kind }: Job): Lane {
    return this.lanes[this.definitions[kind]?.lane ?? "films"];
  }

  private startNext(lane: Lane): void {
    while (!this.isClosing) {
      const next = takeNext(lane);
      if (!next) return;
      // It may have been stopped while it waited.
      if (next.stopping.signal.aborted) continue;
      const { account } = next;
      lane.served.delete(account);
      lane.served.add(account);
      lane.running.add(next);
      void this.run(next).finally(() => {
        lane.running.delete(next);
        this.startNext(lane);
      });
    }
  }

  private async run(run: Run): Promise<void> {
    const { id } = run;
    const job = this.records.get(id);
    if (!job || "outcome" in job) return;
    const { input, ...known } = job;
    run.ended = this.work(job, run)
      .then((outcome) => {
        this.runs.delete(id);
        // A stopped job has no record any more, one that the service's end interrupts starts again.
        const isInterrupted = run.stopping.signal.aborted && !("result" in outcome);
        if (isInterrupted || !this.records.get(id)) return;
        this.outcomes.set(id, outcome);
        this.records.put(id, { ...known, ...sourcesOf(job), outcome });
        this.outcomes.delete(id);
      })
      .catch(console.error);
    await run.ended;
  }

  private async work<Kind extends JobKind>(job: Job<Kind>, run: Run): Promise<JobOutcome> {
    const ending = new AbortController();
    const signal = AbortSignal.any([run.stopping.signal, ending.signal]);
    // A new one for each run: after a kill, programs of the last run may still write into theirs.
    const folder = join(this.folder, randomUUID());
    // The clock may be set while the job runs, and goes on while the computer sleeps.
    const started = performance.now();
    const report = (share: number, step = run.step) => {
      run.step = step;
      run.share = Math.max(run.share, Math.min(1, share));
      // The more is done, the more the time it took counts, and the less what was expected.
      run.estimate = (1 - run.share) * run.expected + (performance.now() - started);
      // It may turn out to take much longer.
      this.startNext(this.laneOf(job));
    };
    try {
      const definition = this.definitions[job.kind];
      if (!definition) throw new Error(`Nothing here does jobs of the kind "${job.kind}"`);
      mkdirSync(folder);
      const risk_result = await this.gate?.admitJob(job.kind, signal);
      const result = await definition.work(job, { signal, report, folder });
      return { result, risk_result };
    } catch (error) {
      const isExpected = signal.aborted || error instanceof JobFailure;
      if (!isExpected) console.error(error);
      return { error_code: codeOf(error) };
    } finally {
      // A job that fails may have left programs running.
      ending.abort();
      await rm(folder, { recursive: true, force: true, maxRetries: 5 }).catch(console.error);
    }
  }
}

/**
 * Accounts take turns, so that nobody waits for all that another has asked for: the first job of the one whose
 * last turn is the longest ago.
 */
function takeNext(lane: Lane): Run | undefined {
  const { waiting, served } = lane;
  const turns = [...served];
  const turnOf = ({ account }: Run) => turns.indexOf(account);
  const [next] = waiting.filter(placeFor(lane)).sort((a, b) => turnOf(a) - turnOf(b));
  if (next) waiting.splice(waiting.indexOf(next), 1);
  return next;
}

/**
 * Tells for which jobs there is a place now. A short one doesn't wait for others that go on for much longer, be
 * they of its own account: who exports two films goes on with the next. A long one would gain little by a place
 * beside them, and leave none for others.
 */
function placeFor({ places, running }: Lane): (run: Run) => boolean {
  if (running.size < Math.max(1, places - 1)) return () => true;
  if (running.size >= places) return () => false;
  const wait = Math.min(...[...running].map(timeLeft));
  return ({ isEstimated, expected }) =>
    isEstimated && expected <= Math.min(LONGEST_SHORT, wait / 2);
}

const timeLeft = ({ estimate, share }: Run) => estimate * (1 - share);

/** An entry of the library keeps what it was made of. An export leaves that to the project. */
function sourcesOf({ kind, input }: Job) {
  return kind === "export" ? {} : { sources: findKeys(input) };
}

function codeOf(failure: unknown): TaskErrorCode {
  if (failure instanceof JobFailure) return failure.code;
  return isDiskFull(failure) ? TaskErrorCode.STORAGE_FULL : TaskErrorCode.UNKNOWN;
}

/** What keeps a job from being estimated will fail its work, too, and there the page gets to know of it. */
async function expectedTime<Kind extends JobKind>(
  definition: Definition<Kind> | undefined,
  { input, account }: Job<Kind>,
): Promise<number> {
  try {
    return (await definition?.estimate?.(input, account)) ?? USUAL_LENGTH;
  } catch {
    return USUAL_LENGTH;
  }
}
