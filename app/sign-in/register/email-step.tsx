/*
 * Takes the address and asks for a code. The form itself never moves on: `mailedCode.send` calls
 * the page's `onSent` after a success, so a failed send leaves the user here with the address
 * still in place.
 */
import { useTranslation } from "#i18n";
import { Button } from "#ui";
import { EmailField } from "../forms/email-field.tsx";
import { OtherLoginWays } from "../forms/other-login-ways.tsx";
import { REGISTER_BTN_THEME, SignInForm } from "../forms/sign-in-form.tsx";
import type { Field } from "../forms/use-field.ts";
import type { PageType } from "./page-type.ts";
import type { MailedCode } from "./use-mailed-code.tsx";

interface EmailStepProps {
  pageType: PageType;
  email: Field;
  mailedCode: MailedCode;
}

export function EmailStep({ pageType, email, mailedCode }: EmailStepProps) {
  const { t } = useTranslation();
  return (
    <>
      <SignInForm
        submit={() => {
          // Comes before `send`, which returns without a word when the address is invalid and
          // clears the tip when it isn't.
          email.explain();
          void mailedCode.send();
        }}
      >
        {/* A code that is on its way belongs to the address that was there. */}
        <EmailField email={email} readOnly={mailedCode.isSending} />
        <Button
          type="submit"
          variant="primary"
          className={REGISTER_BTN_THEME}
          loading={mailedCode.isSending}
          disabled={email.isInvalid}
        >
          {pageType === 0 ? t("Sign up") : t("Send code")}
        </Button>
      </SignInForm>
      <OtherLoginWays className="mt-8" />
    </>
  );
}
