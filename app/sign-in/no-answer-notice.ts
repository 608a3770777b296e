import { useEffect } from "react";
import { toast } from "sonner";
import type { AccountInfo } from "#app/contract";
import { useTranslation } from "#i18n";
import { getErrorMsgFromServer } from "../service/error-texts.ts";
import { isRefusal } from "./check-account.ts";

const ID = "no-answer";

/**
 * A signed-in user whom the service can't confirm is led to the login page, and must know why. The
 * notice stays until the service answers.
 */
export function useNoAnswerNotice(account: AccountInfo | null, error: unknown): void {
  const { t } = useTranslation();
  useEffect(() => {
    if (account || isRefusal(error)) toast.dismiss(ID);
    // None while the next question is on its way.
    else if (error) {
      const text = getErrorMsgFromServer(error);
      toast.error(text || t("Something went wrong on our side. Please try again later."), {
        id: ID,
        duration: Number.POSITIVE_INFINITY,
      });
    }
  }, [account, error, t]);
}
