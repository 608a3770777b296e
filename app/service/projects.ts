import type {
  CaptionsTaskRequest,
  ProjectChanges,
  SubtitleFileRequest,
  UploadedProjectFile,
} from "#app/contract";
import { callService } from "./call.ts";

export const getProject = (projectId: string) => callService("getProject", { path: { projectId } });
export const saveProject = (projectId: string, changes: ProjectChanges) =>
  callService("saveProject", { path: { projectId }, sent: changes });
export const deleteProject = (projectId: string) =>
  callService("deleteProject", { path: { projectId } });
/** Makes a project of a stored result video. */
export const createProjectByKey = (video: { key: string; title: string }) =>
  callService("createProjectByKey", { sent: video });
export const projectUploadComplete = (file: UploadedProjectFile) =>
  callService("projectUploadComplete", { sent: file });
export const exportSubtitleFile = (projectId: string, file: SubtitleFileRequest) =>
  callService("exportSubtitleFile", { path: { projectId }, sent: file });

export const createAiCaptionsTask = (task: CaptionsTaskRequest) =>
  callService("createAiCaptionsTask", { sent: task });
/** @param id of the captions task or of its project */
export const queryAiCaptionsTaskStatus = (id: string) =>
  callService("queryAiCaptionsTaskStatus", { path: { id } });
