import { checkRegisterPwd, PWD_MAX_LEN, PWD_MIN_LEN } from "#app/contract";
import { useTranslation } from "#i18n";
import { cn, QIconComponent } from "#ui";

/** Shows below the password field which rules the password meets. */
export function PasswordRulePopover({ password }: { password: string }) {
  const { t } = useTranslation();
  const [isMixed, hasNoOthers, hasLength] = checkRegisterPwd(password);
  const rules = [
    { isMet: isMixed, text: t("Use 3 of: upper, lower, number, symbol") },
    { isMet: hasNoOthers, text: t("Letters, numbers & symbols only (no spaces)") },
    { isMet: hasLength, text: `${t("Length")}: ${PWD_MIN_LEN}-${PWD_MAX_LEN} ${t("chars")}` },
  ];
  return (
    <div className="fade-in-0 slide-in-from-top-1 absolute inset-x-0 top-full z-10 mt-1.5 rounded-lg border bg-popover px-3 py-2.5 text-sm shadow-lg duration-150 motion-safe:animate-in">
      <p className="mb-1 text-foreground">{t("Password should contain at least:")}</p>
      <ul className="flex flex-col gap-1">
        {rules.map(({ isMet, text }) => (
          <li
            key={text}
            className={cn(
              "flex items-center gap-2 text-xs",
              isMet ? "text-positive" : "text-foreground-secondary",
            )}
          >
            <QIconComponent name="lumora_common_system_tick" size={18} />
            {text}
          </li>
        ))}
      </ul>
    </div>
  );
}
