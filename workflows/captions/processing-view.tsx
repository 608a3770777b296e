import { useSetAtom } from "jotai";
import { useEffect } from "react";
import { formatFileSize, needRefreshListAtom, queryAiCaptionsTaskStatus } from "#app";
import { useTranslation } from "#i18n";
import { Progress } from "#ui";
import { ProcessError } from "../progress/process-error.tsx";
import { ProcessStep } from "../progress/process-step.tsx";
import { type JobStep, useJob } from "../progress/use-job.ts";
import type { CaptionFileInfo } from "./file-info.ts";

const steps: JobStep[] = [
  {
    name: "languageAnalysis",
    title: "Language and speaker analysis",
    icon: "lumora_common_system_language",
  },
  {
    name: "contentUnderstanding",
    title: "Content understanding",
    icon: "lumora_common_system_languagecomprehension",
  },
  {
    name: "creativeDecision",
    title: "Creative Decision-making",
    icon: "lumora_common_system_inspiration",
  },
  { name: "videoProcessing", title: "Video processing", icon: "lumora_common_system_video" },
];

const STATUS_TO_STEP = {
  PENDING: "languageAnalysis",
  ANALYZING: "languageAnalysis",
  PROCESSING: "creativeDecision",
  VIDEO_TRANSCODING: "videoProcessing",
};

interface ProcessingViewProps {
  fileInfo: CaptionFileInfo;
  /** Of the captions job, or of its project. */
  taskId: string;
  /** Called once, when the job is completed. */
  onFinished: () => void;
}

/** Follows a captions job to its end. The job goes on when the view is closed. */
export function ProcessingView({ fileInfo, taskId, onFinished }: ProcessingViewProps) {
  const { t } = useTranslation();
  const job = useJob({
    fetchFn: () => queryAiCaptionsTaskStatus(taskId),
    ends: { COMPLETED: "success", FAILED: "failure" },
    interval: 3000,
    steps,
    stepOfState: STATUS_TO_STEP,
    onSuccess: onFinished,
  });

  // The library lists the job.
  const refreshList = useSetAtom(needRefreshListAtom);
  useEffect(() => () => refreshList((count) => count + 1), [refreshList]);

  return (
    <div className="flex min-w-0 flex-col gap-4">
      <div className="flex items-center gap-3">
        {fileInfo.thumbnail_url && (
          <img src={fileInfo.thumbnail_url} alt="" className="size-12 rounded-md object-cover" />
        )}
        <div className="min-w-0 flex-1">
          <div className="flex gap-3">
            <span className="min-w-0 flex-1 truncate" title={fileInfo.file_name}>
              {fileInfo.file_name}
            </span>
            <span className="tabular-nums">{job.progress.toFixed(2)}%</span>
          </div>
          {fileInfo.size > 0 && (
            <span className="text-foreground-tertiary text-xs">
              {formatFileSize(fileInfo.size)}
            </span>
          )}
        </div>
      </div>
      <Progress value={job.progress} aria-label={t("Video processing")} className="h-0.75" />
      <div className="rounded-lg bg-container p-5">
        {job.errorCode === undefined ? (
          <>
            <p className="pb-3 text-foreground-tertiary text-sm">
              {t("Video will process in background when closed.")}
            </p>
            {job.steps.map((step) => (
              <ProcessStep key={step.title} {...step} />
            ))}
          </>
        ) : (
          <ProcessError errorCode={job.errorCode} />
        )}
      </div>
    </div>
  );
}
