import { useState } from "react";
import { getJobStatus } from "#app";
import type { ScriptVideoResult } from "#app/contract";
import { ProcessError } from "../progress/process-error.tsx";
import { type JobStep, useJob } from "../progress/use-job.ts";
import { JobProgress } from "../wizard/job-progress.tsx";
import type { ResultLayout } from "../wizard/results/result-layout.ts";
import { ScriptVideoResults } from "./results/script-video-results.tsx";

const steps: JobStep[] = [
  {
    name: "contentUnderstanding",
    title: "Content understanding",
    icon: "lumora_common_system_language",
  },
  {
    name: "synthesizingVoice",
    title: "Synthesising voice",
    icon: "lumora_common_system_languagecomprehension",
  },
  {
    name: "creativeDecision",
    title: "Creative decision-making",
    icon: "lumora_common_system_inspiration",
  },
  { name: "videoProcessing", title: "Video processing", icon: "lumora_common_system_video" },
];

interface ScriptVideoProgressProps {
  jobId: string;
  /** Called once, when the films are shown. */
  onFinished: () => void;
  /** Of the list of films. */
  layout: ResultLayout;
}

/**
 * Follows a job that makes films of scripts, and shows them. The job goes on when the page is left.
 * Fills the rest of a column.
 */
export function ScriptVideoProgress({ jobId, onFinished, layout }: ScriptVideoProgressProps) {
  const [films, setFilms] = useState<ScriptVideoResult[]>();
  const job = useJob({
    fetchFn: () => getJobStatus(jobId),
    ends: { COMPLETED: "success", FAILED: "failure" },
    interval: 5000,
    pace: 3000,
    steps,
    onSuccess({ script_results = [] }) {
      setFilms(script_results);
      onFinished();
    },
  });

  if (films) return <ScriptVideoResults results={films} layout={layout} />;
  if (job.errorCode !== undefined) {
    return <ProcessError errorCode={job.errorCode} className="pt-20" />;
  }
  return (
    <JobProgress job={job} notice="Video processing will continue when closed. Access it from" />
  );
}
