import { useState } from "react";
import { formatLocalDate, submitAIToolsTask, useErrorToast } from "#app";
import type { AiToolsTaskRequest } from "#app/contract";
import type { ToolId } from "../ai-tools.ts";
import type { ToolTask } from "../tool-task.ts";

type WithoutTitle<Request> = Request extends unknown ? Omit<Request, "title"> : never;

/** Sends the tasks of a form, and knows whether one has been taken. */
export function useToolSubmit(type: ToolId) {
  const showError = useErrorToast();
  const [isSubmitted, setSubmitted] = useState(false);

  /** @param name begins the task's title */
  const send = async (
    name: string,
    request: WithoutTitle<AiToolsTaskRequest>,
  ): Promise<ToolTask> => {
    const title = `${name} ${formatLocalDate()}`;
    try {
      const { task_id: taskId } = await submitAIToolsTask({ ...request, title });
      setSubmitted(true);
      return { taskId, taskName: title, type };
    } catch (error) {
      showError(error, "Submit task failed:");
      throw error;
    }
  };
  return { isSubmitted, send };
}
