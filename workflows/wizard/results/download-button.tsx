import { useTranslation } from "#i18n";
import { Button, QIconComponent } from "#ui";

interface DownloadButtonProps {
  isDownloading: boolean;
  disabled: boolean;
  onClick: () => void;
}

/** Downloads the chosen results. */
export function DownloadButton({ isDownloading, ...button }: DownloadButtonProps) {
  const { t } = useTranslation();
  return (
    <Button type="button" variant="primary" size="lg" loading={isDownloading} {...button}>
      {!isDownloading && (
        <QIconComponent name="lumora_common_system_download" className="size-5!" />
      )}
      {t("DownLoad")}
    </Button>
  );
}
