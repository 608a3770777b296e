/**
 * What the user has made and the service doesn't have yet, by project. It outlives the editor page, so that
 * a save that fails can be sent again.
 */

import { accountInfoAtom, isServiceError, saveProject } from "#app";
import { type ProjectChanges, ServiceErrorCode } from "#app/contract";
import { store } from "#app/store";

interface Outbox {
  /** On their way. */
  sent?: ProjectChanges;
  /** Newer than those, or refused. */
  waiting?: ProjectChanges;
  /** Ends with the last request that was asked for. */
  turn: Promise<void>;
}

const outboxes = new Map<string, Outbox>();

/** The accounts that have opened the projects. */
const owners = new Map<string, string | undefined>();
const signedInAccount = () => store.get(accountInfoAtom)?.id;

/** Told when the service has given out a project: only the same account can store its changes. */
export function noteOwner(projectId: string): void {
  owners.set(projectId, signedInAccount());
}

export function unsentChanges(projectId: string): ProjectChanges | undefined {
  const { sent, waiting } = outboxes.get(projectId) ?? {};
  return (sent || waiting) && { ...sent, ...waiting };
}

/**
 * Stores the changes together with those that wait. One request is under way at a time, so the newest state
 * arrives last. Resolves when the service has these changes or newer ones.
 */
export function sendChanges(projectId: string, changes: ProjectChanges): Promise<void> {
  const outbox: Outbox = outboxes.get(projectId) ?? { turn: Promise.resolve() };
  outboxes.set(projectId, outbox);
  outbox.waiting = { ...outbox.waiting, ...changes };
  outbox.turn = outbox.turn.then(
    () => sendWaiting(projectId, outbox),
    () => sendWaiting(projectId, outbox),
  );
  return outbox.turn;
}

async function sendWaiting(projectId: string, outbox: Outbox): Promise<void> {
  // The turn before may have taken them along.
  if (!outbox.waiting) return;
  // After a sign-in that has expired, somebody else may work here for a while.
  if (signedInAccount() !== owners.get(projectId)) throw new Error("The owner isn't signed in");
  outbox.sent = outbox.waiting;
  outbox.waiting = undefined;
  try {
    await saveProject(projectId, outbox.sent);
  } catch (error) {
    // A deleted project takes nothing any more.
    const isGone = isServiceError(error) && error.detail.code === ServiceErrorCode.NOT_FOUND;
    if (!isGone) outbox.waiting = unsentChanges(projectId);
    throw error;
  } finally {
    outbox.sent = undefined;
    if (!outbox.waiting) outboxes.delete(projectId);
  }
}

/** Milliseconds from a failed request to the next. */
const RETRY_PAUSE = 10_000;

/**
 * Sends again what a failed request has left, until it is stored. Rejects when the project has been deleted.
 */
export async function sendUntilStored(projectId: string): Promise<void> {
  while (unsentChanges(projectId)) {
    await new Promise((resolve) => setTimeout(resolve, RETRY_PAUSE));
    await sendChanges(projectId, {}).catch((error) => {
      if (!unsentChanges(projectId)) throw error;
    });
  }
}
