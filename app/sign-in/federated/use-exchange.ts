import { toast } from "sonner";
import type { TokenAnswer } from "#app/contract";
import { useTranslation } from "#i18n";
import { getErrorMsgFromServer } from "../../service/error-texts.ts";
import { FederateLoginStatus } from "../../service/sign-in-states.ts";
import { failedSignIn, useFinishSignIn } from "../finish-sign-in.ts";
import { setFederateLoginStatus } from "./state.ts";

/** Turns a provider's confirmation into a sign-in with our service. */
export function useExchange(): (call: () => Promise<TokenAnswer>) => Promise<void> {
  const finishSignIn = useFinishSignIn();
  const { t } = useTranslation();
  return async (call) => {
    setFederateLoginStatus(FederateLoginStatus.FEDERATE_AUTH_SUCC);
    setFederateLoginStatus(FederateLoginStatus.LUMORA_FEDERATE_LOGIN_ING);
    try {
      const answer = await call();
      setFederateLoginStatus(FederateLoginStatus.LUMORA_FEDERATE_LOGIN_SUCC);
      finishSignIn(answer);
    } catch (error) {
      setFederateLoginStatus(FederateLoginStatus.LUMORA_FEDERATE_LOGIN_FAIL);
      toast.error(
        getErrorMsgFromServer(error) || t("Sign-in failed. Please try again."),
        failedSignIn,
      );
    }
  };
}
