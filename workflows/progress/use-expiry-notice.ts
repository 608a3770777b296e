import { useEffect } from "react";
import { isServiceError, useErrorToast } from "#app";
import { ServiceErrorCode } from "#app/contract";

/**
 * For who follows a job: gets why the latest request failed. Most failures pass, but without a
 * sign-in the job would seem to run for ever.
 */
export function useExpiryNotice(error: unknown): void {
  const showError = useErrorToast();
  useEffect(() => {
    if (!isServiceError(error) || error.detail.code !== ServiceErrorCode.TOKEN_INVALID) return;
    showError(error, "The job can't be followed:");
  }, [error, showError]);
}
