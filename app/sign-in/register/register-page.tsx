/*
 * Leads through the two steps of creating an account or, with `pageType` 1, of resetting a
 * password. The address and the mailing state are held here, above both steps, so they outlive the
 * switch between them: the address is still filled in after a step back, and the resend countdown
 * goes on. `useMailedCode` moves the page forward through `onSent`, and only `goBack` moves it
 * back.
 */
import { useAtomValue } from "jotai";
import { useState } from "react";
import { Link, Navigate } from "react-router";
import { ACCOUNT_MAX_LEN } from "#app/contract";
import { useTranslation } from "#i18n";
import { homePath, loginPath } from "../../router/paths.ts";
import { accountInfoAtom } from "../../store.ts";
import { textLink } from "../forms/sign-in-form.tsx";
import { SignInLayout } from "../forms/sign-in-layout.tsx";
import { useField } from "../forms/use-field.ts";
import { EmailStep } from "./email-step.tsx";
import type { PageType } from "./page-type.ts";
import { PasswordStep } from "./password-step.tsx";
import { useMailedCode } from "./use-mailed-code.tsx";

/** First the e-mail address, to which a code is mailed; then the code with a new password. */
export function RegisterPage({ pageType }: { pageType: PageType }) {
  const account = useAtomValue(accountInfoAtom);
  const { t } = useTranslation();
  const [step, setStep] = useState<0 | 1>(0);
  const email = useField({
    maxLength: ACCOUNT_MAX_LEN,
    limitTip: `Supports up to ${ACCOUNT_MAX_LEN} characters`,
    invalidTip: t("Please enter a valid email address"),
    // One failed condition is enough. An empty text needs no test of its own, since it has no `@`.
    isInvalid: (text) => text.length > ACCOUNT_MAX_LEN || !text.includes("@") || text.includes(" "),
  });
  // A resend on the second step calls `onSent` too, where setting step 1 again changes nothing.
  const mailedCode = useMailedCode({ pageType, email, step, onSent: () => setStep(1) });
  if (account) return <Navigate to={homePath} replace />;

  const isReset = pageType === 1;
  const firstTitle = isReset ? t("Reset your password") : t("Sign up with email");
  const secondTitle = isReset ? t("Reset your password") : t("Create account");
  return (
    <SignInLayout>
      <h1 className="font-semibold text-2xl">{step === 0 ? firstTitle : secondTitle}</h1>
      {step === 1 && (
        <p className="mt-3 text-foreground-secondary text-sm">
          {isReset
            ? t("Please enter the verification code and reset your password")
            : t("Please enter the verification code and set your password.")}
        </p>
      )}
      <p className="mt-3 mb-8 text-foreground-secondary text-sm">
        {t("Already have an account?")}&nbsp;
        <Link to={loginPath} className={textLink}>
          {t("Sign in")}
        </Link>
      </p>
      {step === 0 ? (
        <EmailStep pageType={pageType} email={email} mailedCode={mailedCode} />
      ) : (
        <PasswordStep
          pageType={pageType}
          email={email.value}
          mailedCode={mailedCode}
          goBack={() => {
            // Has to go with the step back: a send still on its way would otherwise bring the user
            // forward again when it succeeds, and would keep the address read-only until then.
            mailedCode.forgetStatus();
            setStep(0);
          }}
        />
      )}
    </SignInLayout>
  );
}
