/*
 * Takes the mailed code and a new password typed twice, then hands them to `useRegistration`,
 * which sets the password and signs in. The three fields live in this component, so they are lost
 * on a step back, while the address and the state of the mailing belong to the page. The two
 * password fields depend on each other: a change in the first can make the second wrong, so its
 * handlers also have the second one checked.
 */
import { useState } from "react";
import { CODE_LEN, checkRegisterPwd, PWD_MAX_LEN } from "#app/contract";
import { useTranslation } from "#i18n";
import { Button } from "#ui";
import { CodeInput } from "../forms/code-input.tsx";
import { FieldTip } from "../forms/field-tip.tsx";
import { REGISTER_BTN_THEME, SignInForm } from "../forms/sign-in-form.tsx";
import { useField, withoutChinese } from "../forms/use-field.ts";
import { passwordFieldType, ValidatedInput } from "../forms/validated-input.tsx";
import type { PageType } from "./page-type.ts";
import { PasswordRulePopover } from "./password-rule-popover.tsx";
import type { MailedCode } from "./use-mailed-code.tsx";
import { useRegistration } from "./use-registration.ts";

interface PasswordStepProps {
  pageType: PageType;
  email: string;
  mailedCode: MailedCode;
  goBack(): void;
}

export function PasswordStep({ pageType, email, mailedCode, goBack }: PasswordStepProps) {
  const { t } = useTranslation();
  const [showsRules, setShowsRules] = useState(false);
  const [retypeChecks, setRetypeChecks] = useState(0);

  const code = useField({
    maxLength: CODE_LEN,
    invalidTip: t("Please enter a valid code"),
    isInvalid: ({ length }) => length !== CODE_LEN,
  });
  // Shared so that both fields drop the same characters. If only one were cleaned, the same typing
  // could leave two texts that never match.
  const passwordRules = {
    maxLength: PWD_MAX_LEN,
    limitTip: `Password supports up to ${PWD_MAX_LEN} characters`,
    clean: withoutChinese,
  };
  const password = useField({
    ...passwordRules,
    invalidTip: t("Invalid password format. Please try again."),
    // `checkRegisterPwd` gives one boolean for each rule, and a single false is enough to refuse
    // the password.
    isInvalid: (text) => checkRegisterPwd(text).includes(false),
  });
  const retype = useField({
    ...passwordRules,
    invalidTip: t("The passwords entered twice should be consistent"),
    // Two empty fields are equal, so the empty text has to be refused by itself.
    isInvalid: (text) => text === "" || text !== password.value,
  });
  const isValid = !code.isInvalid && !password.isInvalid && !retype.isInvalid;

  const { submit, isSubmitting } = useRegistration({
    pageType,
    email,
    codeTime: mailedCode.codeTime,
    code,
    password,
  });

  return (
    <SignInForm
      submit={() => {
        if (isValid) void submit();
        else for (const field of [code, password, retype]) field.explain();
      }}
    >
      <CodeInput
        // The field that had the focus is gone, and this one is next.
        autoFocus
        value={code.value}
        len={CODE_LEN}
        resendCountdownPoint={mailedCode.countdownPoint}
        resend={mailedCode.send}
        onChangeProp={(digits) => {
          // The new digits are passed to `check` as well, because `code.value` in this handler is
          // still the text from before the change.
          code.setValue(digits);
          code.check(digits);
        }}
        onBlur={code.inputProps.onBlur}
        aria-label={t("Verification code")}
        aria-invalid={code.tip !== ""}
        aria-describedby={code.tipId}
        placeholder={t("Verification code")}
      />
      <FieldTip id={code.tipId} tips={code.tip} />
      <PasswordRulePopover open={showsRules} password={password.value}>
        <ValidatedInput
          {...password.inputProps}
          {...passwordFieldType}
          id="registerInputId"
          name="new-password"
          autoComplete="off"
          onChange={(event) => {
            // This handler replaces the one from the spread `inputProps`, so it must call it, or
            // the typed text would not be stored.
            password.inputProps.onChange(event);
            const { length } = withoutChinese(event.target.value);
            // Compares lengths so that the user isn't told of a difference halfway through typing.
            // With `Secret-1234` retyped, `Secret-123` is 10 characters against 11 and stays
            // quiet, while `Secret-1235` has 11 and triggers the check. The text is cleaned first,
            // since the raw one may be longer than what is kept.
            if (length === 0 || length !== retype.value.length) return;
            setRetypeChecks(retypeChecks + 1);
          }}
          onFocus={() => setShowsRules(true)}
          onBlur={() => {
            // Leaving the field ends the wait for equal lengths: a password of 13 characters
            // against a retyped 11 is told of only now.
            password.inputProps.onBlur();
            retype.explain();
            setShowsRules(false);
          }}
          onPaste={(event) => event.stopPropagation()}
          aria-label={t("Password")}
          placeholder={t("Password")}
        />
      </PasswordRulePopover>
      <FieldTip id={password.tipId} tips={password.tip} />
      <ValidatedInput
        {...retype.inputProps}
        {...passwordFieldType}
        name="new-password"
        autoComplete="off"
        forceCheckInvalidFlag={retypeChecks}
        onPaste={(event) => event.stopPropagation()}
        aria-label={t("Retype password")}
        placeholder={t("Retype password")}
      />
      <FieldTip id={retype.tipId} tips={retype.tip} />
      <Button
        type="submit"
        variant="primary"
        className={REGISTER_BTN_THEME}
        loading={isSubmitting}
        disabled={!isValid}
      >
        {pageType === 1 ? t("Reset password") : t("Create account")}
      </Button>
      <Button type="button" variant="ghost" className="mt-3 h-10 w-full" onClick={goBack}>
        {t("Previous step")}
      </Button>
    </SignInForm>
  );
}
