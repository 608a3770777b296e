/**
 * What the user has made and the service doesn't have yet, by project. It outlives the editor page, so that
 * a save that fails can be sent again.
 */

import { accountInfoAtom, isServiceError, saveProject } from "#app";
import { ServiceErrorCode } from "#app/contract";
import { store } from "#app/store";
import { finishTurns } from "../model/in-turns.ts";
import { encodeEdit, type UnsentEdit } from "./encode-edit.ts";
import { tellOtherWindows } from "./save-events.ts";

/** An edit is written down when its turn comes. */
interface UnsentChanges {
  edit?: UnsentEdit;
  /** The name that the service will know it by. */
  edit_id?: string;
  project_name?: string;
}

interface Outbox {
  /** On their way. */
  sent?: UnsentChanges;
  /** Newer than those, or refused. */
  waiting?: UnsentChanges;
  /** Those that waited when the window might have closed. Their turn comes all the same. */
  sentAhead?: UnsentChanges;
  /** Ends with the last request that was asked for. */
  turn: Promise<void>;
}

const outboxes = new Map<string, Outbox>();

/** What is still to be sent would be lost with the window. */
const askToStay = (leave: BeforeUnloadEvent) => {
  leave.preventDefault();
  sendAtOnce();
};

/**
 * Told when the window may close. The page stands still while the user is asked whether it does, so everything
 * is sent before.
 */
export function sendAtOnce(): void {
  for (const [projectId, outbox] of outboxes) {
    const { sent, waiting, sentAhead } = outbox;
    if (!sent || !waiting || waiting === sentAhead) continue;
    outbox.sentAhead = waiting;
    // What is on its way is refused, should it arrive after a newer edit.
    request(projectId, { ...sent, ...waiting }).catch((error) =>
      console.error("Not saved ahead of its turn:", error),
    );
  }
  finishTurns();
}

/** The accounts that have opened the projects. */
const owners = new Map<string, string | undefined>();
const signedInAccount = () => store.get(accountInfoAtom)?.id;

/** Told when the service has given out a project: only the same account can store its changes. */
export function noteOwner(projectId: string): void {
  owners.set(projectId, signedInAccount());
}

/**
 * By project, the edits that the service may have now as far as this window knows: the last one that it got
 * from there, and those that it has sent since without an answer.
 */
const knownEdits = new Map<string, string[]>();

/** Told when the page shows an edit that the service has. */
export function noteKnownEdit(projectId: string, editId: string): void {
  knownEdits.set(projectId, [editId]);
}

/** Without any, the service tells no edits apart. */
export function hasKnownEdit(projectId: string): boolean {
  return knownEdits.has(projectId);
}

export function isKnownEdit(projectId: string, editId = ""): boolean {
  return knownEdits.get(projectId)?.includes(editId) ?? false;
}

/** Whether a save was refused since another window has changed the project. */
export function isOutdated(error: unknown): boolean {
  return isServiceError(error) && error.detail.code === ServiceErrorCode.EDIT_OUTDATED;
}

export function unsentChanges(projectId: string): UnsentChanges | undefined {
  const { sent, waiting } = outboxes.get(projectId) ?? {};
  return (sent || waiting) && { ...sent, ...waiting };
}

/**
 * Stores the changes together with those that wait. One request is under way at a time, so the newest state
 * arrives last. Resolves when the service has these changes or newer ones.
 */
export function sendChanges(projectId: string, changes: UnsentChanges): Promise<void> {
  const outbox: Outbox = outboxes.get(projectId) ?? { turn: Promise.resolve() };
  // Asked for what is on its way already.
  if (!outbox.waiting && Object.keys(changes).length === 0) return outbox.turn;
  outboxes.set(projectId, outbox);
  window.addEventListener("beforeunload", askToStay);
  const name = changes.edit && { edit_id: crypto.randomUUID() };
  outbox.waiting = { ...outbox.waiting, ...changes, ...name };
  outbox.turn = outbox.turn.then(
    () => sendWaiting(projectId, outbox),
    () => sendWaiting(projectId, outbox),
  );
  return outbox.turn;
}

async function sendWaiting(projectId: string, outbox: Outbox): Promise<void> {
  // The turn before may have taken them along.
  if (!outbox.waiting) return;
  outbox.sent = outbox.waiting;
  outbox.waiting = undefined;
  const { edit_id } = outbox.sent;
  try {
    await request(projectId, outbox.sent);
    if (edit_id && hasKnownEdit(projectId)) {
      noteKnownEdit(projectId, edit_id);
      tellOtherWindows(projectId);
    }
  } catch (error) {
    // A deleted project takes nothing any more.
    const isGone = isServiceError(error) && error.detail.code === ServiceErrorCode.NOT_FOUND;
    if (!isGone) outbox.waiting = unsentChanges(projectId);
    throw error;
  } finally {
    outbox.sent = undefined;
    forgetIfEmpty(projectId);
  }
}

async function request(projectId: string, { edit, ...fields }: UnsentChanges): Promise<void> {
  // After a sign-in that has expired, somebody else may work here for a while.
  if (signedInAccount() !== owners.get(projectId)) throw new Error("The owner isn't signed in");
  const { edit_id } = fields;
  let known_edits = edit_id === undefined ? undefined : knownEdits.get(projectId);
  if (edit_id && known_edits) {
    // Without an answer nobody knows whether it has arrived.
    known_edits = [...new Set([...known_edits, edit_id])];
    knownEdits.set(projectId, known_edits);
  }
  const written = edit && (await encodeEdit(edit));
  await saveProject(projectId, { ...fields, ...written, known_edits });
}

/** Told when the page shows another edit in the place of the one that waits. A new name still has to go. */
export function dropUnsentEdit(projectId: string): void {
  const outbox = outboxes.get(projectId);
  if (!outbox?.waiting) return;
  const { project_name } = outbox.waiting;
  outbox.waiting = project_name === undefined ? undefined : { project_name };
  forgetIfEmpty(projectId);
}

function forgetIfEmpty(projectId: string): void {
  if (unsentChanges(projectId)) return;
  outboxes.delete(projectId);
  if (outboxes.size === 0) window.removeEventListener("beforeunload", askToStay);
}

/** Milliseconds from a failed request to the next. */
const RETRY_PAUSE = 10_000;

/**
 * Sends again what a failed request has left, until it is stored. Rejects when the project has been deleted
 * or was changed in another window.
 */
export async function sendUntilStored(projectId: string): Promise<void> {
  while (unsentChanges(projectId)) {
    await new Promise((resolve) => setTimeout(resolve, RETRY_PAUSE));
    // The editor may have sent them, opened again.
    if (!unsentChanges(projectId)) return;
    await sendChanges(projectId, {}).catch((error) => {
      if (!unsentChanges(projectId) || isOutdated(error)) throw error;
    });
  }
}
