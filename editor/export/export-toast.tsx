import { getErrorInfoWithCode, toast, useDownload } from "#app";
import { useTranslation } from "#i18n";
import { Button, cn, type IconName, QIconComponent } from "#ui";
import { useOpenLibrary } from "./use-open-library.ts";

interface ExportToastProps {
  /** Of the notice that shows the card: the export's task. */
  id: string;
  status: "processing" | "success" | "failed";
  fileName: string;
  /** Address of a picture. */
  thumbnail?: string;
  /** In percent, while it runs. */
  progress?: number;
  /** Address of the finished film. */
  url?: string;
  /** Why it failed. */
  errorCode?: number;
}

/** Shows how an export is, in place of the card that did so before. */
export function exportToast(card: ExportToastProps, onClose?: () => void): void {
  toast.custom(() => <ExportToast {...card} />, {
    id: card.id,
    duration: Number.POSITIVE_INFINITY,
    position: "top-right",
    className: "w-96 rounded-lg",
    // Below the header, whose buttons stay free.
    style: { top: 84 },
    onDismiss: onClose,
  });
}

const marks = {
  processing: { icon: "lumora_common_system_loading02", color: "var(--brand)" },
  success: { icon: "lumora_common_system_tick_surface", color: "var(--positive)" },
  failed: { icon: "lumora_common_system_delete_closesurface", color: "var(--negative)" },
} satisfies Record<ExportToastProps["status"], { icon: IconName; color: string }>;

function ExportToast({
  id,
  status,
  fileName,
  thumbnail,
  progress = 0,
  url,
  errorCode = 0,
}: ExportToastProps) {
  const { t } = useTranslation();
  const openLibrary = useOpenLibrary();
  const { isDownloading, downloadFile } = useDownload();
  const { icon, color } = marks[status];
  const { text: reason } = getErrorInfoWithCode(errorCode);
  const titles = {
    processing: `${progress.toFixed(2)}% ${t("File processing")}`,
    success: t("Export complete"),
    failed: t("Export failed"),
  };
  const download = (address: string) =>
    downloadFile(address, fileName).catch(() => toast.error(t("Download failed")));

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only keeps an event to itself
    <div
      // Below forms and dialogs, which open at the same place.
      data-level="low"
      // The host of the notices would take the focus back from whatever the user turns to next.
      onFocus={(event) => event.stopPropagation()}
      className="flex items-center gap-3 p-3"
    >
      <div className="size-12 shrink-0 overflow-hidden rounded-md bg-neutral-4">
        {thumbnail && <img src={thumbnail} alt="" className="size-full object-cover" />}
      </div>
      <div className="min-w-0 flex-1">
        <div className="flex items-center gap-1.5 font-medium text-sm tabular-nums">
          <QIconComponent
            name={icon}
            color={color}
            size={16}
            className={cn("shrink-0", status === "processing" && "animate-spin")}
          />
          <span className="truncate">{titles[status]}</span>
        </div>
        <div className="truncate text-foreground-secondary text-xs" title={fileName}>
          {fileName}
        </div>
        {reason && <div className="text-xs">{t(reason)}</div>}
      </div>
      <div className="flex shrink-0 items-center">
        {status !== "processing" && (
          <Button variant="icon" size="chevron" aria-label={t("View")} onClick={openLibrary}>
            <QIconComponent name="lumora_common_system_view_visible_show" size={16} />
          </Button>
        )}
        {url && (
          <Button
            variant="icon"
            size="chevron"
            aria-label={t("Download")}
            loading={isDownloading()}
            onClick={() => download(url)}
          >
            <QIconComponent name="lumora_common_system_download" size={16} />
          </Button>
        )}
        {status !== "processing" && <div className="mx-1 h-4 w-px bg-border" />}
        <Button
          variant="icon"
          size="chevron"
          aria-label={t("Close")}
          onClick={() => toast.dismiss(id)}
        >
          <QIconComponent name="lumora_common_system_close" size={16} />
        </Button>
      </div>
    </div>
  );
}
