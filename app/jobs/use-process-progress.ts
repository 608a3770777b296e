import { useEffect, useMemo, useRef, useState } from "react";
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

export interface ProcessProgressOptions {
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
/** The bar moves this often between two answers. */
const MOVES = 10;

/** A job's progress, which moves on by itself between the service's estimates. */
export function useProcessProgress({
  pollingInterval,
  steps = noSteps,
}: ProcessProgressOptions): ProcessProgress {
  const [estimate, setEstimate] = useState(idle);
  // The owner asks in the same breath whether an estimate runs.
  const latest = useRef(idle);

  const controls = useMemo(() => {
    const change = (next: Estimate) => {
      latest.current = next;
      setEstimate(next);
    };
    return {
      startProgress: (etaInit: number) => change(start(etaInit)),
      setResidue: (eta: number) => change(correct(latest.current, eta)),
      setStep: (name?: string) => change(enterStep(latest.current, steps, name)),
      stopProgress: (success: boolean) => change(stop(latest.current, success)),
      isProcessing: () => latest.current.state === "running",
      advance: (elapsed: number) => change(advance(latest.current, elapsed, pollingInterval)),
    };
  }, [steps, pollingInterval]);

  const isRunning = estimate.state === "running";
  useEffect(() => {
    if (!isRunning) return;
    const pause = pollingInterval / MOVES;
    const timer = setInterval(() => controls.advance(pause), pause);
    return () => clearInterval(timer);
  }, [isRunning, controls, pollingInterval]);

  const { advance: _, ...offered } = controls;
  const shown = progressOfSteps(estimate, steps);
  return {
    ...offered,
    progress: {
      progress: { progress: estimate.whole, residue: estimate.residue },
      steps: shown.steps,
    },
    currentStep: shown.current,
  };
}
