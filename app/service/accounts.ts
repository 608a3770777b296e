import { queryOptions } from "@tanstack/react-query";
import type {
  FederatedLogin,
  GoogleLogin,
  LoginForm,
  PasswordForm,
  UserPreferences,
  ValidCodeRequest,
  WaitListForm,
} from "#app/contract";
import { LStorage } from "../storage.ts";
import { callService } from "./call.ts";

export const login = (form: LoginForm) => callService("login", { sent: form });
export const register = (form: PasswordForm) => callService("register", { sent: form });
export const resetPwd = (form: PasswordForm) => callService("resetPwd", { sent: form });
/** Mails a code to the address. */
export const mail_validate_code = (request: ValidCodeRequest) =>
  callService("mail_validate_code", { sent: request });
export const loginFederated = (answer: FederatedLogin) =>
  callService("loginFederated", { sent: answer });
export const loginGoogle = (answer: GoogleLogin) => callService("loginGoogle", { sent: answer });

export const accountQueries = {
  /** The account of the stored bearer token; fails without a valid one. */
  token: () =>
    queryOptions({
      // The token is part of the key, so that nobody sees the account that was signed in before.
      queryKey: ["account", LStorage.getBearer()],
      queryFn: () => callService("getAccount", {}),
    }),
};

export const updateUserPreferences = (preferences: UserPreferences) =>
  callService("updateUserPreferences", { sent: preferences });

export const checkEmailWaitList = (email: string) =>
  callService("checkEmailWaitList", { sent: { email } });
export const submitWaitlistQuery = (answers: WaitListForm["answers"], email: string) =>
  callService("submitWaitlistQuery", { sent: { email, answers } });
