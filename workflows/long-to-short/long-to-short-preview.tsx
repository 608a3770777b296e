import { useState } from "react";
import { getLongToShortStatus } from "#app";
import { ProcessError } from "../progress/process-error.tsx";
import { type JobStep, useJob } from "../progress/use-job.ts";
import { JobProgress } from "../wizard/job-progress.tsx";
import type { ResultLayout } from "../wizard/results/result-layout.ts";
import type { LongToShortResult } from "./results/long-to-short-result-list.tsx";
import { LongToShortResults } from "./results/long-to-short-results.tsx";

const steps: JobStep[] = [
  {
    name: "synthesizingVoice",
    title: "Language and speaker analysis",
    icon: "lumora_common_system_languagecomprehension",
  },
  {
    name: "contentUnderstanding",
    title: "Content understanding",
    icon: "lumora_common_system_language",
  },
  {
    name: "creativeDecision",
    title: "Creative decision-making",
    icon: "lumora_common_system_inspiration",
  },
  { name: "videoProcessing", title: "Video processing", icon: "lumora_common_system_video" },
];

interface LongToShortPreviewProps {
  /** Of the job. */
  id: string;
  layout: ResultLayout;
  /** Called once. */
  onResult: (result: LongToShortResult) => void;
}

/** Follows a job to its clips, and shows them. It goes on when the page is left. */
export function LongToShortPreview({ id, layout, onResult }: LongToShortPreviewProps) {
  const [result, setResult] = useState<LongToShortResult>();
  const job = useJob({
    fetchFn: () => getLongToShortStatus(id),
    ends: { COMPLETED: "success", FAILED: "failure", ERROR: "failure" },
    interval: 5000,
    steps,
    onSuccess(answer) {
      if (answer.status !== "COMPLETED") return;
      const result = { type: answer.type, results: answer.clip_results ?? [] };
      setResult(result);
      onResult(result);
    },
  });

  if (result) return <LongToShortResults result={result} layout={layout} />;
  if (job.errorCode !== undefined) {
    return <ProcessError errorCode={job.errorCode} className="pt-30" />;
  }
  return <JobProgress job={job} notice="Video processing will continue when closed." />;
}
