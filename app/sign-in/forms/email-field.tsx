import { useTranslation } from "#i18n";
import { FieldTip } from "./field-tip.tsx";
import type { Field } from "./use-field.ts";
import { ValidatedInput } from "./validated-input.tsx";

export function EmailField({ email, readOnly }: { email: Field; readOnly?: boolean }) {
  const { t } = useTranslation();
  return (
    <>
      <ValidatedInput
        {...email.inputProps}
        readOnly={readOnly}
        type="text"
        inputMode="email"
        spellCheck={false}
        name="username"
        autoComplete="username"
        aria-label={t("Enter your email address")}
        placeholder={t("Enter your email address")}
      />
      <FieldTip id={email.tipId} tips={email.tip} />
    </>
  );
}
