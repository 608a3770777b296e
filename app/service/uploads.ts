import type { UploadedMaterial, UploadedProjectFile, UploadKeysRequest } from "#app/contract";
import { callService } from "./call.ts";

export const getUploadKeys = (request: UploadKeysRequest) =>
  callService("getUploadKeys", { sent: request });
export const uploadMaterialComplete = (material: UploadedMaterial) =>
  callService("uploadMaterialComplete", { sent: material });
export const projectUploadComplete = (file: UploadedProjectFile) =>
  callService("projectUploadComplete", { sent: file });
/** Asks for the video behind a link. */
export const urlVideoUpload = (link: { session_id: string; url: string }) =>
  callService("urlVideoUpload", { sent: link });

export interface UploadOptions {
  /** Gets the percentage stored so far, 0 to 100. */
  onProgress?: (percent: number) => void;
  /** An abort removes what was stored and rejects with an error named "AbortError". */
  abortController?: AbortController;
}

/** Stores a file in object storage, under the bucket and key that the service gave for it. */
export async function upload(
  file: Blob,
  bucket: string,
  key: string,
  { onProgress = () => {}, abortController = new AbortController() }: UploadOptions = {},
): Promise<void> {
  // The storage client is large, and few visits upload anything.
  const { store } = await import("./storage-client.ts");
  await store(file, { Bucket: bucket, Key: key }, abortController.signal, onProgress);
}
