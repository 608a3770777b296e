import { useTranslation } from "#i18n";
import { QIconComponent } from "#ui";

/**
 * Lies over the preview while its picture is awaited; a picture that comes at once shows none of it. After
 * ten seconds it says why it may still be there.
 */
export function LoadingCover() {
  const { t } = useTranslation();
  return (
    <div
      role="status"
      aria-label={t("Loading the preview")}
      className="fade-in fill-mode-backwards pointer-events-none absolute inset-0 flex animate-in flex-col items-center justify-center gap-4 bg-mask text-sm text-white delay-300"
    >
      <QIconComponent name="lumora_common_system_loading02" size={32} className="animate-spin" />
      <p className="fade-in fill-mode-backwards animate-in delay-[10s]">
        {t("The film can't be reached yet. Please check your network.")}
      </p>
    </div>
  );
}
