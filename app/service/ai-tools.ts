import type { AiToolsTaskRequest } from "#app/contract";
import { callService } from "./call.ts";

export const getAiToolsDefaultResource = () => callService("getAiToolsDefaultResource", {});
export const submitAIToolsTask = (task: AiToolsTaskRequest) =>
  callService("submitAIToolsTask", { sent: task });
export const queryTaskStatus = (taskId: string) =>
  callService("queryTaskStatus", { path: { taskId } });
