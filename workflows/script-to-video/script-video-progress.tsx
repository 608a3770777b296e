import { useState } from "react";
import { getJobStatus } from "#app";
import type { ScriptVideo } from "#app/contract";
import { JobProgress } from "../progress/job-progress.tsx";
import { ProcessError } from "../progress/process-error.tsx";
import { type JobStep, useJob } from "../progress/use-job.ts";
import type { ResultLayout } from "../results/result-layout.ts";
import { ScriptVideoResultList } from "../results/script-video-result-list.tsx";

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
  /** Called once, with the finished films. */
  onFinished: (films: ScriptVideo[]) => void;
  layout: ResultLayout;
  selectResults: readonly ScriptVideo[];
  /** Gets the film whose selection is to be toggled. */
  onSelectChanged: (film: ScriptVideo) => void;
}

/** Follows a job that makes films of scripts, and shows them. It goes on when the page is left. */
export function ScriptVideoProgress({ jobId, onFinished, ...list }: ScriptVideoProgressProps) {
  const [films, setFilms] = useState<ScriptVideo[]>();
  const job = useJob({
    fetchFn: () => getJobStatus(jobId),
    ends: { COMPLETED: "success", FAILED: "failure" },
    interval: 5000,
    pace: 3000,
    steps,
    onSuccess({ script_results = [] }) {
      setFilms(script_results);
      onFinished(script_results);
    },
  });

  if (films) return <ScriptVideoResultList results={films} {...list} />;
  if (job.errorCode !== undefined) {
    return <ProcessError errorCode={job.errorCode} className="pt-20" />;
  }
  return (
    <JobProgress job={job} notice="Video processing will continue when closed. Access it from" />
  );
}
