import { useCallback } from "react";
import { useTranslation } from "#i18n";
import { toast } from "../toast.ts";
import { getErrorInfoWithError } from "./error-texts.ts";

/** Tells the user why a call failed, and the log what was tried. */
export function useErrorToast(): (error: unknown, logText?: string) => void {
  const { t } = useTranslation();
  return useCallback(
    (error, logText = "A call failed") => {
      console.error(logText, error);
      const { text = "Processing error, please try again later" } = getErrorInfoWithError(error);
      // The same reason stands there once, however many calls it fails.
      toast.error(t(text), { id: text, duration: 5000 });
    },
    [t],
  );
}
