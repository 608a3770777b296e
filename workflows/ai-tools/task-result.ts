import { type AiToolsTaskProgress, type ResultImage, TaskStatus } from "#app/contract";
import { AssetStatus } from "../assets/items/asset-item.ts";
import type { ToolTask } from "./tool-task.ts";

/** What is known of a task. It stays with its task, whatever the page turns to next. */
export interface TaskResult {
  task: ToolTask;
  status: TaskStatus;
  /** In percent, below 100 as long as the task runs. */
  progress: number;
  images: readonly ResultImage[];
  /** File extension of the pictures. */
  format: string;
}

export const isRunning = (status: TaskStatus) =>
  status === TaskStatus.SUBMITTED || status === TaskStatus.PROGRESSING;

export function resultOf(task: ToolTask, answer: AiToolsTaskProgress): TaskResult {
  const { status, eta, eta_init, format, resource } = answer;
  const images = resource?.resource_items ?? [];
  return {
    task,
    // A task without a picture has failed, whatever it says.
    status: status === TaskStatus.COMPLETE && images.length === 0 ? TaskStatus.ERROR : status,
    progress: Math.min(99, ((eta_init - eta) * 100) / eta_init),
    images,
    format: format || "jpg",
  };
}

/** What the history knows of the task that was chosen there. */
export function resultInHistory(task: ToolTask): TaskResult | undefined {
  if (!task.history) return undefined;
  const { item, origin } = task.history;
  const resource_items = origin.extra?.design_ai_result?.design_ai_resource_items ?? [];
  const status =
    item.status === AssetStatus.COMPLETE ? TaskStatus.COMPLETE : TaskStatus.PROGRESSING;
  return resultOf(task, {
    status,
    eta: 0,
    eta_init: 0,
    format: origin.format,
    resource: { resource_items },
  });
}
