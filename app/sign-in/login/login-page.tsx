/*
 * Signs a user in with an e-mail address and a password. LoginPage gives way to the home page once
 * `accountInfoAtom` holds an account; until then LoginForm keeps both fields through `useField`
 * and sends them only when both are valid. The answer of `login` goes to `finishSignIn`, and a
 * failure goes to `showError`, which puts the text beside the field it concerns or else in a
 * toast. A second password input, out of sight, shares the visible one's value and takes what the
 * browser fills in.
 */
import { useAtomValue } from "jotai";
import { useEffect, useState } from "react";
import { Link, Navigate, useNavigate } from "react-router";
import { toast } from "sonner";
import { ACCOUNT_MAX_LEN, ACCOUNT_NOT_REGISTER, PWD_MAX_LEN, PWD_MIN_LEN } from "#app/contract";
import { useTranslation } from "#i18n";
import { Button } from "#ui";
import { homePath, registerPath, resetPasswordPath } from "../../router/paths.ts";
import { login } from "../../service/accounts.ts";
import {
  checkLoginFieldError,
  getErrorMsgFromServer,
  LoginField,
} from "../../service/error-texts.ts";
import { isServiceError } from "../../service/refusal.ts";
import { accountInfoAtom } from "../../store.ts";
import { failedSignIn, useFinishSignIn } from "../finish-sign-in.ts";
import { EmailField } from "../forms/email-field.tsx";
import { FieldTip } from "../forms/field-tip.tsx";
import { OtherLoginWays } from "../forms/other-login-ways.tsx";
import { REGISTER_BTN_THEME, SignInForm, textLink } from "../forms/sign-in-form.tsx";
import { SignInLayout } from "../forms/sign-in-layout.tsx";
import { useField, withoutChinese } from "../forms/use-field.ts";
import { passwordFieldType, ValidatedInput } from "../forms/validated-input.tsx";
import { LoginWordmark } from "../login-wordmark.tsx";

export function LoginPage({ onSuccess }: { onSuccess?: () => void }) {
  const account = useAtomValue(accountInfoAtom);
  const { t } = useTranslation();
  // Stands before the early return because hooks must run in the same order on every render.
  useFailedSignInNotice();
  if (account) return <Navigate to={homePath} replace />;
  return (
    <SignInLayout>
      <h1 className="flex items-baseline font-semibold text-2xl">
        {t("Welcome to")}&nbsp;
        <LoginWordmark className="h-5.5 w-auto" />
      </h1>
      <p className="mt-3 mb-8 text-balance text-foreground-secondary text-sm">
        {t("Don't have an account?")}{" "}
        <Link to={registerPath} className={textLink}>
          {t("Sign up")}
        </Link>{" "}
        {t("and start your free trial now")}
      </p>
      <LoginForm onSuccess={onSuccess} />
      <OtherLoginWays className="mt-8" />
    </SignInLayout>
  );
}

function LoginForm({ onSuccess }: { onSuccess: (() => void) | undefined }) {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const finishSignIn = useFinishSignIn(onSuccess);
  const [isSubmitting, setSubmitting] = useState(false);
  // A count and not a flag, so that each fill gives the visible input a value that differs from
  // the last one.
  const [autofills, setAutofills] = useState(0);

  const email = useField({
    maxLength: ACCOUNT_MAX_LEN,
    limitTip: `Supports up to ${ACCOUNT_MAX_LEN} characters`,
    invalidTip: t("Please enter a valid email address"),
    // A rough test that leaves the rest to the service: `a@` passes with its two characters, while
    // `@` is too short and `ann example@` has a space.
    isInvalid: (text) => text.length < 2 || text.includes(" ") || !text.includes("@"),
  });
  const password = useField({
    maxLength: PWD_MAX_LEN,
    limitTip: `Password Supports up to ${PWD_MAX_LEN} characters`,
    invalidTip: t("Your password is incorrect"),
    // Only the length counts here. The mix of characters that the register form asks for isn't
    // checked, so a password without it still reaches the service.
    isInvalid: ({ length }) => length < PWD_MIN_LEN || length > PWD_MAX_LEN,
    clean: withoutChinese,
  });
  const isValid = !email.isInvalid && !password.isInvalid;

  // The text is worked out first, since both the e-mail tip and the toast use it. A password error
  // shows a fixed text, whatever the service said. An empty server text falls through `||` to the
  // general one.
  const showError = (error: unknown) => {
    const isUnknown = isServiceError(error) && error.detail.code === ACCOUNT_NOT_REGISTER;
    const text = isUnknown
      ? t("The email address has not been registered")
      : getErrorMsgFromServer(error) || t("Sign-in failed. Please try again.");
    const field = checkLoginFieldError(error);
    if (field === LoginField.EMAIL) email.setTip(text);
    else if (field === LoginField.PASSWORD) password.setTip(t("Your password is incorrect"));
    else toast.error(text, failedSignIn);
  };

  const submit = async () => {
    if (isSubmitting) return;
    if (!isValid) {
      email.explain();
      password.explain();
      return;
    }
    setSubmitting(true);
    try {
      finishSignIn(await login({ username: email.value, password: password.value }));
    } catch (error) {
      showError(error);
    } finally {
      setSubmitting(false);
    }
  };

  return (
    <SignInForm submit={submit}>
      <EmailField email={email} />
      <ValidatedInput
        {...password.inputProps}
        {...passwordFieldType}
        autoComplete="off"
        forceCheckInvalidFlag={autofills}
        aria-label={t("Enter your password")}
        placeholder={t("Enter your password")}
      />
      {/* The browser fills in a kept password here. */}
      <input
        type="password"
        name="password"
        autoComplete="current-password"
        tabIndex={-1}
        aria-hidden="true"
        className="pointer-events-none absolute size-px opacity-0"
        value={password.value}
        onChange={({ target }) => {
          // A fill here doesn't pass through the visible input's handler, so the text needs the
          // same cleaning. The count then makes that input check itself anew.
          password.setValue(withoutChinese(target.value));
          setAutofills(autofills + 1);
        }}
      />
      <div className="flex items-start gap-4">
        <FieldTip id={password.tipId} tips={password.tip} />
        <Button
          type="button"
          variant="link"
          size="none"
          className="mt-1.5 text-xs"
          onClick={() => navigate(resetPasswordPath)}
        >
          {t("Forget your password?")}
        </Button>
      </div>
      <Button
        type="submit"
        variant="primary"
        className={REGISTER_BTN_THEME}
        loading={isSubmitting}
        disabled={!isValid}
      >
        {t("Sign in")}
      </Button>
    </SignInForm>
  );
}

const comesFrom = new Map([
  ["1", "Register"],
  ["2", "Reset password"],
]);

/** For a user whose new password is set, and who was sent here because the sign-in failed. */
function useFailedSignInNotice() {
  useEffect(() => {
    // A missing parameter becomes an empty string, which is no key of the map, so nothing is
    // shown; `?sourceType=2` gives a text that starts with `Reset password succ`.
    const done = comesFrom.get(new URLSearchParams(location.search).get("sourceType") ?? "");
    if (!done) return;
    const text = `${done} succ but login fail, goto login page and please try to login manually`;
    // `duration` comes after the spread, so these 8 seconds hold even if `failedSignIn` brings its
    // own.
    toast.error(text, { ...failedSignIn, duration: 8000 });
  }, []);
}
