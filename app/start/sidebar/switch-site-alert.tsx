/*
 * Asks for consent before the browser leaves for the international site. The caller holds the open
 * state and learns of changes through onOpenChange, so the dialog keeps none itself. Confirming
 * loads the same path there in the current tab.
 */
import { useTranslation } from "#i18n";
import {
  AlertDialog,
  AlertDialogAction,
  AlertDialogCancel,
  AlertDialogContent,
  AlertDialogDescription,
  AlertDialogFooter,
  AlertDialogHeader,
  AlertDialogTitle,
  QIconComponent,
} from "#ui";
import { INTERNATIONAL_SITE_URL } from "../../settings.ts";

interface SwitchSiteAlertProps {
  open: boolean;
  onOpenChange(open: boolean): void;
  /** Of the current page, which opens on the other site too. */
  path: string;
}

/**
 * Path is held back from the dialog, which gets just open and onOpenChange. Its first character is
 * cut off on confirming: "/start" adds "start" to the site's address, so that address has to end
 * with the slash.
 */
export function SwitchSiteAlert({ path, ...rest }: SwitchSiteAlertProps) {
  const { t } = useTranslation();
  return (
    <AlertDialog {...rest}>
      <AlertDialogContent className="w-110">
        <AlertDialogHeader>
          <AlertDialogTitle className="flex items-center gap-2">
            <QIconComponent name="lumora_common_system_warning" size={20} color="var(--brand)" />
            {t("language.switchEnv.alertTitle")}
          </AlertDialogTitle>
          <AlertDialogDescription>{t("language.switchEnv.alertDesc")}</AlertDialogDescription>
        </AlertDialogHeader>
        <AlertDialogFooter>
          <AlertDialogCancel>{t("language.switchEnv.alertCancel")}</AlertDialogCancel>
          <AlertDialogAction
            variant="primary"
            onClick={() => location.assign(INTERNATIONAL_SITE_URL + path.slice(1))}
          >
            {t("language.switchEnv.alertConfirm")}
          </AlertDialogAction>
        </AlertDialogFooter>
      </AlertDialogContent>
    </AlertDialog>
  );
}
