import { useTranslation } from "#i18n";
import { cn } from "#ui";
import { websiteAddress } from "../../desktop.ts";
import { textLink } from "./sign-in-form.tsx";

export function LoginFooter({ className }: { className?: string }) {
  const { t } = useTranslation();
  return (
    <footer className={cn("text-center text-foreground-tertiary text-xs", className)}>
      {t("Continuing to browse means you agree")}{" "}
      <a
        href={websiteAddress("docs/privacy")}
        target="_blank"
        rel="noreferrer"
        className={textLink}
      >
        {t("Privacy Policy")}
      </a>
    </footer>
  );
}
