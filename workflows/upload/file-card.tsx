import type { ReactNode } from "react";
import { useTranslation } from "#i18n";
import { Button, cn, QIconComponent, SimpleTooltip } from "#ui";

interface FileCardProps {
  name: string;
  /** Below the name. */
  detail?: string;
  /** Address of a picture. */
  thumbnail?: string;
  /** Lies over the picture, as the progress of an upload does. */
  children?: ReactNode;
  onDelete: () => void;
  /** Called for a click on the picture. */
  onPreview?: () => void;
  /** Marks the border. */
  isFailed?: boolean;
  /** The file has to stay for now. */
  disabled?: boolean;
}

/** A chosen file. */
export function FileCard({
  name,
  detail,
  thumbnail,
  children,
  onDelete,
  onPreview,
  isFailed = false,
  disabled = false,
}: FileCardProps) {
  const { t } = useTranslation();
  const Picture = onPreview ? "button" : "div";
  return (
    <div
      className={cn(
        "flex items-center gap-3 rounded-lg border bg-container p-3",
        isFailed && "border-negative",
      )}
    >
      <Picture
        {...(onPreview && { type: "button", onClick: onPreview, "aria-label": t("Preview") })}
        className={cn(
          "relative flex size-12 shrink-0 items-center justify-center overflow-hidden rounded-md bg-neutral-4",
          onPreview && "cursor-pointer",
        )}
      >
        {thumbnail ? (
          <img
            src={thumbnail}
            alt={t("Video thumbnail")}
            // Covers of linked films may be shown on their own site only.
            referrerPolicy="no-referrer"
            className="size-full object-cover"
          />
        ) : (
          <QIconComponent name="lumora_common_system_video" size={20} />
        )}
        {children && (
          <div className="absolute inset-0 flex flex-col items-center justify-center bg-black/70 text-[10px] text-white tabular-nums">
            {children}
          </div>
        )}
      </Picture>
      <div className="min-w-0 flex-1 text-sm">
        <SimpleTooltip content={name}>
          <p className="truncate">{name}</p>
        </SimpleTooltip>
        {detail && <p className="text-foreground-tertiary text-xs">{detail}</p>}
      </div>
      <Button
        type="button"
        variant="icon"
        size="icon"
        aria-label={t("Delete")}
        disabled={disabled}
        onClick={onDelete}
      >
        <QIconComponent name="lumora_common_system_delete" size={24} />
      </Button>
    </div>
  );
}
