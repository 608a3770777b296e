import { ServiceErrorCode } from "#app/contract";
import type { SourceText } from "#i18n";
import { getErrorInfoWithError } from "../service/error-texts.ts";
import { isServiceError } from "../service/refusal.ts";

/** What to tell of a failed upload, `usual`, unless trying again can't help. */
export function uploadFailure(error: unknown, usual: SourceText): SourceText {
  const isFull = isServiceError(error) && error.detail.code === ServiceErrorCode.STORAGE_FULL;
  return (isFull && getErrorInfoWithError(error).text) || usual;
}
