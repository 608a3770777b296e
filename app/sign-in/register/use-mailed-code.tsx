/*
 * Sends the code and tracks what became of it. `send` marks the status as sending, asks the
 * service, and on success notes the time and calls `onSent`; on failure `explain` turns the error
 * into a text, for which it may ask the waitlist first. Each send remembers its number in `turn`
 * and gives up after an await if the number has moved on. `codeTime` serves the expiry check of
 * the registration, and `countdownPoint` the resend button.
 */
import { type ReactNode, useRef, useState } from "react";
import { toast } from "sonner";
import {
  ACCOUNT_REGISTER_FAIL_EMAIL_EXIST,
  MAIL_VALID_CODE_FAIL_MAIL_NOT_WHITE_LIST,
  SEND_VALID_CODE_BY_REGISTER,
  SEND_VALID_CODE_BY_RESET_PWD,
} from "#app/contract";
import { useTranslation } from "#i18n";
import { checkEmailWaitList, mail_validate_code } from "../../service/accounts.ts";
import {
  checkSendCodeFieldError,
  getErrorMsgFromServer,
  LoginField,
} from "../../service/error-texts.ts";
import { isServiceError } from "../../service/refusal.ts";
import { ValidCodeStatus } from "../../service/sign-in-states.ts";
import type { Field } from "../forms/use-field.ts";
import type { PageType } from "./page-type.ts";
import { WaitListNotice } from "./wait-list-notice.tsx";

interface MailedCodeOptions {
  pageType: PageType;
  email: Field;
  step: 0 | 1;
  onSent(): void;
}

/** Has codes mailed to the address, on both steps of the page. */
export function useMailedCode({ pageType, email, step, onSent }: MailedCodeOptions) {
  const { t } = useTranslation();
  const [status, setStatus] = useState<ValidCodeStatus>(ValidCodeStatus.NONE);
  /** When the latest code was mailed; none while it isn't known whether one was. */
  const [codeTime, setCodeTime] = useState<number>();
  // The time in milliseconds from which the wait for a resend counts, or -1 for no countdown.
  const [countdownPoint, setCountdownPoint] = useState(-1);
  const isSending = status === ValidCodeStatus.SENDING;
  /** Counts the sends and the steps back: a send that the user has left behind changes nothing more. */
  const turn = useRef(0);

  /** The text to show, and whether the address waits to be admitted. */
  const explain = async (error: unknown): Promise<{ text: ReactNode; isWaiting?: boolean }> => {
    const text = getErrorMsgFromServer(error) || "Verification code sent fail";
    if (!isServiceError(error)) return { text };
    switch (error.detail.code) {
      case ACCOUNT_REGISTER_FAIL_EMAIL_EXIST:
        return { text: t("The email address has been registered") };
      case MAIL_VALID_CODE_FAIL_MAIL_NOT_WHITE_LIST:
        try {
          const { wait_user } = await checkEmailWaitList(email.value);
          const notice = <WaitListNotice email={email.value} entry={wait_user} />;
          // `isWaiting` has three states: true or false once the waitlist has answered, and absent
          // for other errors, which leave the countdown as it is.
          return { text: notice, isWaiting: Boolean(wait_user) };
        } catch {
          // The refusal itself is what the user must know.
          return { text };
        }
      default:
        return { text };
    }
  };

  const send = async () => {
    if (email.isInvalid) return;
    if (isSending) {
      toast.warning("is sending, try later");
      return;
    }
    turn.current += 1;
    const sent = turn.current;
    setStatus(ValidCodeStatus.SENDING);
    email.setTip("");
    // The earlier time must not be used to judge a newer code. If this send fails it stays unset,
    // and the registration then skips its own expiry check.
    setCodeTime(undefined);
    // On the second step the countdown starts with the click, on the first only after a success.
    if (step === 1) setCountdownPoint(Date.now());
    try {
      await mail_validate_code({
        email: email.value,
        scene: pageType === 1 ? SEND_VALID_CODE_BY_RESET_PWD : SEND_VALID_CODE_BY_REGISTER,
      });
      if (turn.current !== sent) return;
      setStatus(ValidCodeStatus.SEND_SUCC);
      setCodeTime(Date.now());
      if (step === 1) toast.info("send code successfully");
      else setCountdownPoint(Date.now());
      onSent();
    } catch (error) {
      const { text, isWaiting } = await explain(error);
      // Checked after `explain`, not before, because that may wait for a request of its own,
      // during which the user can step back.
      if (turn.current !== sent) return;
      setStatus(ValidCodeStatus.SEND_FAIL);
      if (isWaiting !== undefined) {
        // A running countdown starts anew for an address on the waitlist and is dropped for one
        // that isn't. On a first send the point is still -1 and stays so.
        setCountdownPoint((point) => (point > 0 && isWaiting ? Date.now() : -1));
      }
      // The address field is on screen only in the first step, so the second has to use a toast.
      if (step === 0 && checkSendCodeFieldError(error) === LoginField.EMAIL) email.setTip(text);
      else toast.error(text);
    }
  };

  return {
    isSending,
    codeTime,
    countdownPoint,
    send,
    forgetStatus() {
      // Makes an open send stale, so that neither its success nor its failure is shown. The code
      // time and the countdown are kept.
      turn.current += 1;
      setStatus(ValidCodeStatus.NONE);
    },
  };
}

export type MailedCode = ReturnType<typeof useMailedCode>;
