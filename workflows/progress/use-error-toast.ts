import { useCallback } from "react";
import { getErrorInfoWithError, toast } from "#app";
import { useTranslation } from "#i18n";

/** Tells the user why a call failed. */
export function useErrorToast(): (error: unknown) => void {
  const { t } = useTranslation();
  return useCallback(
    (error) => {
      console.error("A call failed", error);
      const { text = "Processing error, please try again later" } = getErrorInfoWithError(error);
      toast.error(t(text), { duration: 5000 });
    },
    [t],
  );
}
