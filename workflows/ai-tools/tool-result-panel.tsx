import { useEffect, useEffectEvent, useState } from "react";
import { queryTaskStatus, usePolling } from "#app";
import { TaskStatus } from "#app/contract";
import { useTranslation } from "#i18n";
import { Button, Progress } from "#ui";
import { useExpiryNotice } from "../progress/use-expiry-notice.ts";
import { useOpenAiAssets } from "../use-open-ai-assets.ts";
import failedPicture from "./pictures/failed.svg";
import { ResultPictures } from "./result-pictures.tsx";
import { type Sample, SampleGrid } from "./sample-grid.tsx";
import { isRunning, resultInHistory, resultOf, type TaskResult } from "./task-result.ts";
import type { ToolTask } from "./tool-task.ts";

interface ToolResultPanelProps {
  task: ToolTask | null;
  /** Of the current tool. */
  sampleData?: readonly Sample[];
  /** Each new number takes the mark off the chosen sample. */
  cancelSampleSelect: number;
  onSampleSelected: (index: number) => void;
  /** The service doesn't know the task. */
  onTaskNotFound: () => void;
}

/** Follows the page's task to its pictures; without one it offers samples. */
export function ToolResultPanel({
  task,
  sampleData = [],
  cancelSampleSelect,
  onSampleSelected,
  onTaskNotFound,
}: ToolResultPanelProps) {
  const [result, setResult] = useState<TaskResult>();
  const { data, error, isLoading, startPolling, stopPolling } = usePolling({
    fetchFn: async () => (task ? resultOf(task, await queryTaskStatus(task.taskId)) : undefined),
    validateFn: (answer) => !answer || !isRunning(answer.status),
    interval: 3000,
    startImmediately: false,
  });
  useExpiryNotice(error);

  useEffect(() => {
    stopPolling();
    const known = task ? resultInHistory(task) : undefined;
    // The last task's pictures stay until something is known of the new one.
    if (known || !task) setResult(known);
    if (task && (!known || isRunning(known.status))) startPolling();
  }, [task, startPolling, stopPolling]);

  const follow = useEffectEvent((answer: TaskResult) => {
    setResult(answer);
    if (answer.status === TaskStatus.NOT_EXIST) onTaskNotFound();
  });
  useEffect(() => {
    if (data) follow(data);
  }, [data]);

  if (!task) {
    return (
      <SampleGrid
        // Another list, and another wish of the page, begin without a choice.
        key={`${sampleData[0]?.id} ${cancelSampleSelect}`}
        samples={sampleData}
        onSelect={onSampleSelected}
      />
    );
  }
  const status = result?.status;
  return (
    <div className="m-auto flex w-full flex-col items-center gap-6 p-6">
      {result && isRunning(result.status) && <Running progress={result.progress} />}
      {(status === TaskStatus.ERROR || (isLoading && error !== undefined)) && <Failed />}
      {result && status === TaskStatus.COMPLETE && (
        <ResultPictures key={result.task.taskId} result={result} />
      )}
    </div>
  );
}

function Running({ progress }: { progress: number }) {
  const { t } = useTranslation();
  const openAssets = useOpenAiAssets();
  return (
    <>
      <p className="text-center text-sm">
        {t("The generated results will be auto-saved to your")}{" "}
        <Button variant="link" size="none" onClick={openAssets}>
          {t("Assets")}
        </Button>
      </p>
      <Progress
        variant="process"
        value={progress}
        aria-label={t("Generating")}
        className="max-w-100"
      />
    </>
  );
}

function Failed() {
  const { t } = useTranslation();
  return (
    <div role="alert" className="flex flex-col items-center gap-4 text-center text-sm">
      <img src={failedPicture} alt="" className="w-35" />
      <p>😢 {t("The service is busy. Please try again later")}</p>
    </div>
  );
}
