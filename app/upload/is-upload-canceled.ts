/** Whether an upload failed because it was aborted. Nothing is shown then. */
export function isUploadCanceled(error: unknown): boolean {
  if (typeof error !== "object" || error === null) return false;
  const { name, code, message }: { name?: unknown; code?: unknown; message?: unknown } = error;
  return name === "AbortError" || code === "ABORT_ERR" || message === "Upload canceled";
}
