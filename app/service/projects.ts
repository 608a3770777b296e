import type { ProjectChanges, SubtitleFileRequest } from "#app/contract";
import { callService } from "./call.ts";
import type { WithBlobs } from "./client.ts";

export const getProject = (projectId: string) => callService("getProject", { path: { projectId } });
export const getProjectEdit = (projectId: string) =>
  callService("getProjectEdit", { path: { projectId } });
export const saveProject = (projectId: string, changes: WithBlobs<ProjectChanges>) =>
  callService("saveProject", { path: { projectId }, sent: changes });
export const deleteProject = (projectId: string) =>
  callService("deleteProject", { path: { projectId } });
/** Makes a project of a stored result video. */
export const createProjectByKey = (video: { key: string; title: string }) =>
  callService("createProjectByKey", { sent: video });
export const exportSubtitleFile = (projectId: string, file: SubtitleFileRequest) =>
  callService("exportSubtitleFile", { path: { projectId }, sent: file });
