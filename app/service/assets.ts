import type { AssetQuery } from "#app/contract";
import { callService } from "./call.ts";

export const projectQueryAll = (query: AssetQuery) =>
  callService("projectQueryAll", { sent: query });
export const deleteExportedByTaskId = (taskId: string) =>
  callService("deleteExportedByTaskId", { path: { taskId } });
export const updateExportedVideos = ({ task_id, name }: { task_id: string; name: string }) =>
  callService("updateExportedVideos", { path: { taskId: task_id }, sent: { name } });
export const queryExportedStatusByProjectId = (key: string) =>
  callService("queryExportedStatusByProjectId", { path: { key } });
