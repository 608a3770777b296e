import type { ReactNode } from "react";
import { checkRegisterPwd, PWD_MAX_LEN, PWD_MIN_LEN } from "#app/contract";
import { useTranslation } from "#i18n";
import { cn, Popover, PopoverAnchor, PopoverContent, QIconComponent } from "#ui";

interface PasswordRulePopoverProps {
  open: boolean;
  password: string;
  /** The password field. */
  children: ReactNode;
}

/**
 * Shows which rules the password meets: on the banner beside the field, so that the next field stays in
 * sight. A window without the banner has room only below, where the mouse reaches what is covered.
 */
export function PasswordRulePopover({ open, password, children }: PasswordRulePopoverProps) {
  const { t } = useTranslation();
  const [isMixed, hasNoOthers, hasLength] = checkRegisterPwd(password);
  const rules = [
    { isMet: isMixed, text: t("Use 3 of: upper, lower, number, symbol") },
    { isMet: hasNoOthers, text: t("Letters, numbers & symbols only (no spaces)") },
    { isMet: hasLength, text: `${t("Length")}: ${PWD_MIN_LEN}-${PWD_MAX_LEN} ${t("chars")}` },
  ];
  return (
    <Popover open={open}>
      <PopoverAnchor>{children}</PopoverAnchor>
      <PopoverContent
        side={matchMedia("(width < 48rem)").matches ? "bottom" : "left"}
        sideOffset={6}
        // The user goes on typing.
        onOpenAutoFocus={(event) => event.preventDefault()}
        onCloseAutoFocus={(event) => event.preventDefault()}
        className="dark pointer-events-none border bg-popover px-3 py-2.5"
      >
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
      </PopoverContent>
    </Popover>
  );
}
