import { ServiceErrorCode } from "#app/contract";
import { getErrorInfoWithError } from "../service/error-texts.ts";
import { isServiceError } from "../service/refusal.ts";

/** What to tell of a failed upload, as a source text: `usual`, unless trying again can't help. */
export function uploadFailure(error: unknown, usual: string): string {
  const isFull = isServiceError(error) && error.detail.code === ServiceErrorCode.STORAGE_FULL;
  return (isFull && getErrorInfoWithError(error).text) || usual;
}
