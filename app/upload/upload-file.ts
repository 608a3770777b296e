import type { UploadKey, UploadScene } from "#app/contract";
import { getUploadKeys, type UploadOptions, upload } from "../service/uploads.ts";

/** For whom files are uploaded. */
export interface UploadOwner {
  scene: UploadScene;
  /** One for all uploads of a form or wizard. */
  sessionId?: string;
}

export interface UploadPlace extends UploadKey {
  /** The same for all files of one request; it travels on with the job. */
  businessId: string;
}

/** Where files are to be stored, in their order. The service may leave one without a place. */
export async function askForPlaces(
  files: readonly File[],
  { scene, sessionId }: UploadOwner,
): Promise<(UploadPlace | undefined)[]> {
  const { keys, business_id: businessId } = await getUploadKeys({
    scene,
    ...(sessionId && { session_id: sessionId }),
    files: files.map(({ name }) => ({ filename: name })),
  });
  return files.map((_, index) => {
    const key = keys[index];
    return key && { ...key, businessId };
  });
}

/**
 * Stores one file where the service wants it. `onProgress` gets 0 as soon as there is a place. An
 * abort makes it reject, however far it was.
 */
export async function uploadFile(
  file: File,
  owner: UploadOwner,
  { onProgress = () => {}, abortController = new AbortController() }: UploadOptions = {},
): Promise<UploadPlace> {
  const { signal } = abortController;
  const [place] = await askForPlaces([file], owner);
  signal.throwIfAborted();
  if (!place) throw new Error(`The service has no place for "${file.name}"`);
  onProgress(0);
  await upload(file, place.bucket, place.key, { onProgress, abortController });
  signal.throwIfAborted();
  return place;
}
