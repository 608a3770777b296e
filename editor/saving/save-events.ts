/** Sent to the document around each save; the badge in the header listens. */
export const SAVING_EVENT = "lumora-saving";
export const SAVED_EVENT = "lumora-saved";
/** Its detail is the error. */
export const SAVE_ERROR_EVENT = "lumora-save-error";
/** In place of that one, when the service has refused an edit since another window has stored one. */
export const OUTDATED_EVENT = "lumora-save-outdated";

/** One for the whole life of the page: it doesn't hear itself. */
let otherWindows: BroadcastChannel | undefined;

function openChannel(): BroadcastChannel {
  otherWindows ??= new BroadcastChannel("lumora-stored-edits");
  return otherWindows;
}

/** Told when the service has a new edit of the project. */
export function tellOtherWindows(projectId: string): void {
  openChannel().postMessage(projectId);
}

/** Calls back whenever another window has stored an edit of the project, until the answer is called. */
export function hearOtherWindows(projectId: string, onStored: () => void): () => void {
  const channel = openChannel();
  const hear = ({ data }: MessageEvent) => {
    if (data === projectId) onStored();
  };
  channel.addEventListener("message", hear);
  return () => channel.removeEventListener("message", hear);
}

const LAST_SAVE_TIME_KEY_PREFIX = "lumora-last-save-";

/** Milliseconds since 1970; 0 for a project that this window has never saved. */
export function lastSaveTime(projectId: string): number {
  return Number(sessionStorage.getItem(LAST_SAVE_TIME_KEY_PREFIX + projectId) ?? 0);
}

export function noteSaveTime(projectId: string): void {
  sessionStorage.setItem(LAST_SAVE_TIME_KEY_PREFIX + projectId, String(Date.now()));
}
