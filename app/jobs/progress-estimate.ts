/** A named part of a job and its share of the whole, in percent. */
export interface ProgressStep {
  name: string;
  percent: number;
}

export interface Estimate {
  state: "idle" | "running" | "stopped";
  /** The share of the whole that is done, 0 to 100. */
  whole: number;
  /** The first estimate of the whole job, in milliseconds. */
  initial: number;
  /** The latest estimate of the remaining time, in milliseconds. */
  residue: number;
}

export const idle: Estimate = { state: "idle", whole: 0, initial: 0, residue: 0 };

/** Only a finished job reads 100. */
const MOST = 99;

export function start(initial: number): Estimate {
  return { state: "running", whole: 0, initial, residue: initial };
}

/** Follows a new estimate of the remaining time, but never back. */
export function correct(estimate: Estimate, residue: number): Estimate {
  const done = estimate.initial > 0 ? 100 * (1 - residue / estimate.initial) : 0;
  return { ...estimate, residue, whole: Math.max(estimate.whole, Math.min(done, MOST)) };
}

/**
 * Moves on between two estimates, at the pace that the remaining time asks for; ever slower when the
 * job takes longer. `shortest` is for a job that says it is nearly done, or nothing at all.
 */
export function advance(estimate: Estimate, elapsed: number, shortest: number): Estimate {
  const left = (MOST - estimate.whole) * Math.exp(-elapsed / Math.max(estimate.residue, shortest));
  return { ...estimate, whole: Math.max(estimate.whole, MOST - left) };
}

/** Goes to where a step begins, unless the job is past it. */
export function enterStep(
  estimate: Estimate,
  steps: readonly ProgressStep[],
  name: string | undefined,
): Estimate {
  const index = steps.findIndex((step) => step.name === name);
  const earlier = steps.slice(0, Math.max(0, index));
  const begin = earlier.reduce((sum, { percent }) => sum + percent, 0);
  return { ...estimate, whole: Math.max(estimate.whole, begin) };
}

export function stop(estimate: Estimate, success: boolean): Estimate {
  return { ...estimate, state: "stopped", ...(success && { whole: 100, residue: 0 }) };
}

export interface StepProgress {
  config: ProgressStep;
  /** The step's own share done, 0 to 100. */
  progress: { progress: number };
}

/** How far each step is, and which one is under way. */
export function progressOfSteps(
  { whole, state }: Estimate,
  steps: readonly ProgressStep[],
): { all: StepProgress[]; current: StepProgress | undefined } {
  let begin = 0;
  const all = steps.map((config): StepProgress => {
    const done = ((whole - begin) / config.percent) * 100;
    begin += config.percent;
    // A step under way reads above 0 from its beginning.
    const least = state === "running" && done >= 0 ? 1 : 0;
    return { config, progress: { progress: Math.min(Math.max(done, least), 100) } };
  });
  return { all, current: all.find(({ progress }) => progress.progress < 100) ?? all.at(-1) };
}
