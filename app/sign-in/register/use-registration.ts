/*
 * Carries out the last step in two requests: `register` or `resetPwd` first, then `login` with the
 * same password. They can fail separately, so a failed first request goes to `showError` and
 * leaves everything to be done again, while a failed login is remembered in `signInFailed` and the
 * next submit repeats only that. `isRegistering` spans both requests and, with `isSubmitting`,
 * keeps a second submit out.
 */
import { useState } from "react";
import { toast } from "sonner";
import {
  ACCOUNT_NOT_REGISTER,
  ACCOUNT_REGISTER_FAIL_EMAIL_EXIST,
  ServiceErrorCode,
  VALID_CODE_LIFE,
} from "#app/contract";
import { useTranslation } from "#i18n";
import { login, register, resetPwd } from "../../service/accounts.ts";
import {
  checkRegisterFieldError,
  getErrorMsgFromServer,
  RegisterField,
} from "../../service/error-texts.ts";
import { isServiceError } from "../../service/refusal.ts";
import { failedSignIn, useFinishSignIn } from "../finish-sign-in.ts";
import type { Field } from "../forms/use-field.ts";
import type { PageType } from "./page-type.ts";

interface RegistrationOptions {
  pageType: PageType;
  email: string;
  /** When the code was mailed. */
  codeTime?: number;
  code: Field;
  password: Field;
}

/** Sets the password of an account, which may be a new one, and signs in with it. */
export function useRegistration({
  pageType,
  email,
  codeTime,
  code,
  password,
}: RegistrationOptions) {
  const { t } = useTranslation();
  const finishSignIn = useFinishSignIn();
  const [isSubmitting, setSubmitting] = useState(false);
  // Kept apart from `isSubmitting`, which the button shows: during `resetPwd` only this one is
  // set, and the button starts loading with the sign-in.
  const [isRegistering, setRegistering] = useState(false);
  /** The password is set already, and only the sign-in is left to do. */
  const [signInFailed, setSignInFailed] = useState(false);

  const signIn = async () => {
    setSubmitting(true);
    try {
      finishSignIn(await login({ username: email, password: password.value }));
    } catch (error) {
      setSignInFailed(true);
      toast.error(`register succ but login error:${getErrorMsgFromServer(error)}`, failedSignIn);
    } finally {
      setSubmitting(false);
      setRegistering(false);
    }
  };

  // The order matters: an error tied to a field wins, then come the known refusals, and the
  // server's own text is the last resort. Two of the refusals count only for the page type they
  // belong to.
  const showError = (error: unknown) => {
    const refusal = isServiceError(error) ? error.detail.code : undefined;
    const field = checkRegisterFieldError(error);
    if (field === RegisterField.CODE) code.setTip(t("Your verification code is incorrect"));
    else if (field === RegisterField.PASSWORD)
      password.setTip(t("Invalid password format. Please try again."));
    else if (refusal === ServiceErrorCode.TOO_MANY_REQUESTS)
      code.setTip(t("Too many wrong codes. Please request a new one."));
    else if (pageType === 0 && refusal === ACCOUNT_REGISTER_FAIL_EMAIL_EXIST)
      toast.error(t("The email address has been registered"));
    else if (pageType === 1 && refusal === ACCOUNT_NOT_REGISTER)
      toast.error(t("The email address has not been registered"));
    else
      toast.error(
        getErrorMsgFromServer(error) ||
          t("Something went wrong on our side. Please try again later."),
      );
  };

  const submit = async () => {
    if (isRegistering || isSubmitting) {
      toast.info("is registering and try later");
      return;
    }
    if (signInFailed) {
      // Cleared before the attempt; `signIn` sets it again if the login fails once more. Without
      // this branch the retry would try to register an address that already has its account.
      setSignInFailed(false);
      return signIn();
    }
    // With no known time the service decides. A code exactly `VALID_CODE_LIFE` old still passes,
    // since only a greater age is refused.
    if (codeTime !== undefined && Date.now() - codeTime > VALID_CODE_LIFE) {
      toast.error("Verification code is expired or invalid");
      return;
    }
    setRegistering(true);
    const form = { email, password: password.value, validate_code: code.value };
    try {
      if (pageType === 1) {
        await resetPwd(form);
      } else {
        setSubmitting(true);
        await register(form);
      }
    } catch (error) {
      // `signIn` is not reached on this path, so its `finally` can't clear the two flags.
      setSubmitting(false);
      setRegistering(false);
      showError(error);
      return;
    }
    await signIn();
  };

  return { submit, isSubmitting };
}
