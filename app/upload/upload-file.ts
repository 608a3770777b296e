import type { UploadKey, UploadScene } from "#app/contract";
import { getUploadKeys, type UploadOptions, upload } from "../service/uploads.ts";

export interface UploadOwner {
  scene: UploadScene;
  /** Of the form or wizard, one for all its uploads. */
  sessionId?: string;
}

export interface StoredFile extends UploadKey {
  /** The keys answer's `business_id`. */
  businessId: string;
}

/** Whether an upload failed because it was aborted; nothing is shown then. */
export function isUploadCanceled(error: unknown): boolean {
  if (typeof error !== "object" || error === null) return false;
  return (
    ("name" in error && error.name === "AbortError") ||
    ("code" in error && error.code === "ABORT_ERR") ||
    ("message" in error && error.message === "Upload canceled")
  );
}

/** Asks for a key and stores a file under it. Once it was aborted, it never resolves to a file. */
export async function uploadFile(
  file: File,
  { scene, sessionId }: UploadOwner,
  { abortController = new AbortController(), onProgress }: UploadOptions = {},
): Promise<StoredFile> {
  const { signal } = abortController;
  const { keys, business_id } = await getUploadKeys({
    scene,
    ...(sessionId && { session_id: sessionId }),
    files: [{ filename: file.name }],
  });
  signal.throwIfAborted();
  const [key] = keys;
  if (!key) throw new Error(`The service gave no upload key for "${file.name}"`);
  await upload(file, key.bucket, key.key, { abortController, onProgress });
  signal.throwIfAborted();
  return { ...key, businessId: business_id };
}
