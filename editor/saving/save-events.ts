/** Sent to the document around each save; the badge in the header listens. */
export const SAVING_EVENT = "lumora-saving";
export const SAVED_EVENT = "lumora-saved";
export const SAVE_ERROR_EVENT = "lumora-save-error";

const LAST_SAVE_TIME_KEY_PREFIX = "lumora-last-save-";

/** Milliseconds since 1970; 0 for a project that this window has never saved. */
export function lastSaveTime(projectId: string): number {
  return Number(sessionStorage.getItem(LAST_SAVE_TIME_KEY_PREFIX + projectId) ?? 0);
}

export function noteSaveTime(projectId: string): void {
  sessionStorage.setItem(LAST_SAVE_TIME_KEY_PREFIX + projectId, String(Date.now()));
}
