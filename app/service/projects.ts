import type { ProjectChanges, ProjectRecord, SubtitleFileRequest } from "#app/contract";
import { callService } from "./call.ts";
import type { WithBlobs } from "./client.ts";

/** Projects that were asked for while the scripts of the page that shows them still come, by their ids. */
const expected = new Map<string, Promise<ProjectRecord>>();
/** Milliseconds. Later the project may have changed. */
const LONGEST_EXPECTED = 10_000;

/** Asks for a project already, for the next call of `getProject`. */
export function expectProject(projectId: string): void {
  if (expected.has(projectId)) return;
  const answer = callService("getProject", { path: { projectId } });
  const forget = () => {
    if (expected.get(projectId) === answer) expected.delete(projectId);
  };
  expected.set(projectId, answer);
  answer.catch(forget);
  setTimeout(forget, LONGEST_EXPECTED);
}

export function getProject(projectId: string): Promise<ProjectRecord> {
  const answer = expected.get(projectId);
  expected.delete(projectId);
  return answer ?? callService("getProject", { path: { projectId } });
}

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
