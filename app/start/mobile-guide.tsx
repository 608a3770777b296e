/*
 * Fills a phone's window with a notice and a button that copies the address. ContentController
 * renders it in place of the page without a redirect, so the copied address is still that of the
 * page the user wanted.
 */
import { toast } from "sonner";
import { useTranslation } from "#i18n";
import { Button, QIconComponent } from "#ui";
import { copyTextMobile } from "../clipboard.ts";
import { CONTENT_URL } from "../settings.ts";

/** Asks the user of a phone to come back with a computer. */
export function MobileGuide() {
  const { t } = useTranslation();
  // Read at the click. Success and failure each end in a toast.
  const copyAddress = () =>
    copyTextMobile(location.href).then(
      () => toast.success(t("Copied to clipboard")),
      () => toast.error(t("Copy failed.")),
    );
  // The picture is positioned, so the content needs "relative" to be painted above it.
  return (
    <section className="relative flex h-svh flex-col items-center justify-center gap-6 overflow-hidden bg-background px-8 text-center">
      <img
        src={`${CONTENT_URL}hero.svg`}
        alt=""
        className="absolute inset-0 size-full scale-105 object-cover opacity-40 blur-xs"
      />
      <QIconComponent name="lumora_common_system_portal_computer" size={40} className="relative" />
      <p className="relative max-w-80 text-lg">
        {t("Please open on a desktop browser, try more features for free")}
      </p>
      <Button variant="primary" size="lg" className="relative" onClick={copyAddress}>
        {t("Copy link")}
      </Button>
    </section>
  );
}
