import { useTranslation } from "#i18n";
import { QIconComponent } from "#ui";

/** Lies over the preview while its picture is awaited; a picture that comes at once shows none of it. */
export function LoadingCover() {
  const { t } = useTranslation();
  return (
    <div
      role="status"
      aria-label={t("Loading the preview")}
      className="fade-in fill-mode-backwards pointer-events-none absolute inset-0 flex animate-in items-center justify-center bg-mask text-white delay-300"
    >
      <QIconComponent name="lumora_common_system_loading02" size={32} className="animate-spin" />
    </div>
  );
}
