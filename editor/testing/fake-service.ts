/** Stands in for the service's projects, which a test may hold up or break. */

import { onTestFinished, vi } from "vitest";
import type { ProjectChanges, ProjectRecord } from "#app/contract";
import { fromBase64 } from "../model/base64.ts";

export interface FakeService {
  projects: Map<string, ProjectRecord>;
  /** What was sent for each project, in order of arrival. */
  saved: { id: string; changes: ProjectChanges }[];
  /** Called before a save is stored; a rejection fails it. */
  beforeSave: () => Promise<void>;
}

/** A film of ten seconds, as it is after its upload. */
export function newProject(id: string, fields: Partial<ProjectRecord> = {}): ProjectRecord {
  return {
    project_id: id,
    project_name: `Film ${id}`,
    media_info: { width: 1920, height: 1080, duration: 10, frame_rate: 25 },
    video_url: `https://host/storage/${id}.mp4`,
    edit_id: "first",
    ...fields,
  };
}

export function fakeService(...records: ProjectRecord[]): FakeService {
  const service: FakeService = {
    projects: new Map(records.map((record) => [record.project_id, record])),
    saved: [],
    beforeSave: async () => {},
  };
  const answer = async (input: RequestInfo | URL, init?: RequestInit): Promise<Response> => {
    const request = new Request(input, init);
    const id = /\/projects\/([^/]+)(\/edit)?$/.exec(request.url)?.[1] ?? "";
    const project = service.projects.get(id);
    if (!project) return Response.json({ detail: { code: "NOT_FOUND" } }, { status: 404 });
    if (request.method === "GET") return Response.json(project);
    const changes: ProjectChanges = await request.json();
    await service.beforeSave();
    const { edit_id = "" } = service.projects.get(id) ?? {};
    if (changes.known_edits?.includes(edit_id) === false)
      return Response.json({ detail: { code: "EDIT_OUTDATED" } }, { status: 409 });
    service.saved.push({ id, changes });
    const { transcription, known_edits: _, ...fields } = changes;
    const text = transcription && new TextDecoder().decode(fromBase64(transcription));
    service.projects.set(id, {
      ...project,
      ...fields,
      ...(text && { transcription: JSON.parse(text) }),
    });
    return Response.json(null);
  };
  const spy = vi.spyOn(globalThis, "fetch").mockImplementation(answer);
  onTestFinished(() => spy.mockRestore());
  return service;
}
