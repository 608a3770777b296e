import { useEffect, useMemo, useRef, useState } from "react";
import { useLatest } from "../lib/use-latest.ts";
import {
  advance,
  correct,
  type Estimate,
  enterStep,
  idle,
  type ProgressStep,
  progressOfSteps,
  type StepProgress,
  start,
  stop,
} from "./progress-estimate.ts";

interface ProcessProgressOptions {
  /** How often the owner asks for the job's state, in milliseconds. */
  pollingInterval: number;
  /** In order; their shares add up to 100. */
  steps?: readonly ProgressStep[];
}

export interface ProcessProgress {
  progress: {
    /** Of the whole, 0 to 100; `residue` is the remaining time in milliseconds. */
    progress: { progress: number; residue: number };
    steps: StepProgress[];
  };
  /** The step under way; nothing without a list. */
  currentStep: StepProgress | undefined;
  startProgress: (etaInit: number) => void;
  setResidue: (eta: number) => void;
  /** An unknown name changes nothing. */
  setStep: (name?: string) => void;
  stopProgress: (success: boolean) => void;
  isProcessing: () => boolean;
}

const noSteps: readonly ProgressStep[] = [];
/** How often the numbers move between two answers. */
const MOVES = 10;
/** The shortest time, in answers, that a job without a usable estimate is taken to need. */
const SHORTEST = 10;

/** A job's progress, which moves on by itself between the service's estimates. */
export function useProcessProgress({
  pollingInterval,
  steps = noSteps,
}: ProcessProgressOptions): ProcessProgress {
  const [estimate, setEstimate] = useState(idle);
  // The owner asks in the same breath whether an estimate runs.
  const latest = useRef(idle);
  const latestSteps = useLatest(steps);

  const controls = useMemo(() => {
    const set = (next: Estimate) => {
      latest.current = next;
      setEstimate(next);
    };
    const isProcessing = () => latest.current.state === "running";
    const change = (next: Estimate) => isProcessing() && set(next);
    return {
      isProcessing,
      startProgress: (etaInit: number) => set(start(etaInit)),
      stopProgress: (success: boolean) => set(stop(latest.current, success)),
      setResidue: (eta: number) => void change(correct(latest.current, eta)),
      setStep: (name?: string) => void change(enterStep(latest.current, latestSteps.current, name)),
      move: (elapsed: number, shortest: number) =>
        void change(advance(latest.current, elapsed, shortest)),
    };
  }, [latestSteps]);

  const { move, ...offered } = controls;
  const isRunning = estimate.state === "running";
  useEffect(() => {
    if (!isRunning) return;
    const pause = pollingInterval / MOVES;
    const timer = setInterval(() => move(pause, SHORTEST * pollingInterval), pause);
    return () => clearInterval(timer);
  }, [isRunning, move, pollingInterval]);

  const { all, current } = progressOfSteps(estimate, steps);
  return {
    ...offered,
    progress: {
      progress: { progress: estimate.whole, residue: estimate.residue },
      steps: all,
    },
    currentStep: current,
  };
}
