import { useEffect, useEffectEvent } from "react";
import { type ProgressStep, usePolling, useProcessProgress } from "#app";
import type { TaskProgress } from "#app/contract";
import type { SourceText } from "#i18n";
import type { IconName } from "#ui";
import { useExpiryNotice } from "./use-expiry-notice.ts";

/** A part of a job as its view shows it. */
export interface JobStep {
  name: string;
  title: SourceText;
  icon: IconName;
}

interface JobOptions<Answer extends TaskProgress> {
  fetchFn: () => Promise<Answer>;
  /** The states that end the job. In any other one it runs. */
  ends: Partial<Record<string, "success" | "failure">>;
  /** Milliseconds from an answer to the next request. */
  interval: number;
  /** How fast the numbers move between two answers, when it isn't that. */
  pace?: number;
  /** Each has the same share of the whole. */
  steps?: readonly JobStep[];
  /** The steps that states of the job belong to. */
  stepOfState?: Partial<Record<string, string>>;
  /** One of them is called once, with the last answer. */
  onSuccess: (answer: Answer) => void;
  onFailure?: (answer: Answer) => void;
}

const noSteps: readonly JobStep[] = [];

/** Follows a job of the service to its end, or until the view goes; the job itself goes on. */
export function useJob<Answer extends TaskProgress>({
  fetchFn,
  ends,
  interval,
  pace = interval,
  steps = noSteps,
  stepOfState = {},
  onSuccess,
  onFailure,
}: JobOptions<Answer>) {
  const { data, error } = usePolling({
    fetchFn,
    interval,
    validateFn: ({ status }) => status in ends,
  });
  useExpiryNotice(error);
  const estimate = useProcessProgress({
    pollingInterval: pace,
    steps: steps.map(({ name }): ProgressStep => ({ name, percent: 100 / steps.length })),
  });

  const follow = useEffectEvent((answer: Answer) => {
    const end = ends[answer.status];
    if (end) {
      estimate.stopProgress(end === "success");
      if (end === "success") onSuccess(answer);
      else onFailure?.(answer);
      return;
    }
    if (!estimate.isProcessing()) estimate.startProgress(answer.eta_init);
    estimate.setResidue(answer.eta);
    estimate.setStep(stepOfState[answer.status]);
  });
  useEffect(() => {
    if (data) follow(data);
  }, [data]);

  const { progress, residue } = estimate.progress.progress;
  const hasFailed = data !== undefined && ends[data.status] === "failure";
  return {
    /** Of the whole, 0 to 100. */
    progress,
    /** The remaining time, in whole minutes. */
    minutesLeft: Math.ceil(residue / 60_000),
    /** What each `ProcessStep` takes. */
    steps: steps.map(({ name, ...look }, index) => {
      const { progress } = estimate.progress.steps[index]?.progress ?? { progress: 0 };
      return {
        ...look,
        progress,
        isActive: progress > 0 && progress < 100,
        isCompleted: progress >= 100,
      };
    }),
    /** Only once the job has failed; 0 when the service gives no reason. */
    errorCode: hasFailed ? (data.error_code ?? 0) : undefined,
  };
}
