/** What the editor sends to the service, and when something is still to be sent. */

import { atom } from "jotai";
import { getProject } from "#app";
import type { ProjectRecord } from "#app/contract";
import { store } from "#app/store";
import { captionLayoutAtom } from "../caption-style/present-style.ts";
import { fromBase64 } from "../model/base64.ts";
import { type HistoryStep, isSameStep, presentStep } from "../state/history.ts";
import { projectInfoAtom, projectMetaAtom } from "../state/project.ts";
import { encodeEdit, type UnsentEdit } from "./encode-edit.ts";
import {
  noteSaveTime,
  OUTDATED_EVENT,
  SAVE_ERROR_EVENT,
  SAVED_EVENT,
  SAVING_EVENT,
} from "./save-events.ts";
import {
  isOutdated,
  noteKnownEdit,
  noteOwner,
  sendChanges,
  unsentChanges,
} from "./unsent-changes.ts";

/** The last edit of the open project that needn't be saved again. */
const storedEditAtom = atom<HistoryStep>();

/** Whether films can be made of what the service has of the open project. */
const canExportAtom = atom(false);

/** Nothing while the editor holds no project or another one: that one's edit must never get there. */
function editOf(projectId: string): HistoryStep | undefined {
  const isOpen = projectId !== "" && store.get(projectMetaAtom).project_id === projectId;
  return isOpen ? presentStep(store.get, true) : undefined;
}

/** Told once the page shows a stored project: so far there is nothing to lose. */
export function noteOpenedEdit({ project_id: projectId, edit_id, bm_draft }: ProjectRecord): void {
  // What the service is still to get may have been refused there.
  const isStored = unsentChanges(projectId)?.edit === undefined;
  store.set(storedEditAtom, isStored ? editOf(projectId) : undefined);
  // Captions with two lines per page may be stored in an older way, in which they only took turns.
  const isComplete = bm_draft !== undefined && store.get(captionLayoutAtom).lines === 1;
  store.set(canExportAtom, isComplete);
  if (edit_id) noteKnownEdit(projectId, edit_id);
}

/** Whether something that the user made would be lost with the window. */
export function isUnsaved(projectId: string): boolean {
  if (unsentChanges(projectId)) return true;
  const edit = editOf(projectId);
  const stored = store.get(storedEditAtom);
  return edit !== undefined && !(stored && isSameStep(edit, stored));
}

/**
 * Saves the open project: the edit as it is now, whatever happens to the page meanwhile. Does nothing when
 * the editor doesn't hold this project. Rejects when the service hasn't stored it.
 */
export async function saveEditorProject(projectId: string): Promise<void> {
  const edit = editOf(projectId);
  if (!edit) return;
  announce(SAVING_EVENT);
  try {
    // Other windows would take a second save of the same for an edit.
    if (isUnsaved(projectId) || !store.get(canExportAtom)) {
      const unsent = unsentChanges(projectId)?.edit;
      const isSent = unsent !== undefined && isSameStep(unsent, edit);
      await sendChanges(projectId, isSent ? {} : { edit: toStore(edit) });
    }
  } catch (error) {
    announce(isOutdated(error) ? OUTDATED_EVENT : SAVE_ERROR_EVENT, error);
    throw error;
  }
  if (editOf(projectId)) {
    store.set(storedEditAtom, edit);
    store.set(canExportAtom, true);
  }
  noteSaveTime(projectId);
  announce(SAVED_EVENT);
}

function announce(event: string, error?: unknown): void {
  document.dispatchEvent(new CustomEvent(event, { detail: error }));
}

/** For callers that don't wait; the header tells the user of a failure. */
export function startSaving(projectId: string): void {
  saveEditorProject(projectId).catch((error) => console.error("The project wasn't saved:", error));
}

/**
 * The page shows the new name at once. Rejects when the service hasn't stored it; after an edit in another
 * window, it goes with the next save.
 */
export async function renameProject(projectId: string, name: string): Promise<void> {
  store.set(projectInfoAtom, (info) => {
    info.name = name;
  });
  const edit = editOf(projectId);
  try {
    await sendChanges(projectId, { ...(edit && { edit: toStore(edit) }), project_name: name });
  } catch (error) {
    if (!isOutdated(error)) throw error;
    announce(OUTDATED_EVENT);
  }
}

function toStore(step: HistoryStep): UnsentEdit {
  const { version, model_type } = store.get(projectMetaAtom);
  return { ...step, version, model_type };
}

/** The project with all that the user has made of it, also what the service is still to get. */
export async function fetchProject(projectId: string): Promise<ProjectRecord> {
  // What arrives there meanwhile may be missing in the answer.
  const unsent = unsentChanges(projectId);
  const record = await getProject(projectId);
  noteOwner(projectId);
  const { edit, ...changes } = { ...unsent, ...unsentChanges(projectId) };
  if (!edit) return { ...record, ...changes };
  // An edit of this window's own stands on what it stood on before.
  return { ...record, ...changes, ...(await readEdit(edit)), edit_id: undefined };
}

/** The edit as the service would give it back. */
async function readEdit(edit: UnsentEdit): Promise<Partial<ProjectRecord>> {
  const { bm_draft, transcription } = await encodeEdit(edit);
  const text = new TextDecoder().decode(fromBase64((await transcription?.text()) ?? ""));
  return { bm_draft: await bm_draft.text(), ...(text && { transcription: JSON.parse(text) }) };
}
