import type { ReactNode } from "react";
import { useTranslation } from "#i18n";
import { Button, QIconComponent, SimpleTooltip } from "#ui";

interface FileCardProps {
  name: string;
  /** Below the name. */
  detail?: string;
  /** Address of a picture. */
  thumbnail?: string;
  /** Lies over the picture, as the progress of an upload does. */
  children?: ReactNode;
  onDelete: () => void;
}

/** A chosen file. */
export function FileCard({ name, detail, thumbnail, children, onDelete }: FileCardProps) {
  const { t } = useTranslation();
  return (
    <div className="flex items-center gap-3 rounded-lg border bg-container p-3">
      <div className="relative flex size-12 shrink-0 items-center justify-center overflow-hidden rounded-md bg-neutral-4">
        {thumbnail ? (
          <img src={thumbnail} alt="" className="size-full object-cover" />
        ) : (
          <QIconComponent name="lumora_common_system_video" size={20} />
        )}
        {children && (
          <div className="absolute inset-0 flex flex-col items-center justify-center bg-black/70 text-[10px] text-white tabular-nums">
            {children}
          </div>
        )}
      </div>
      <div className="min-w-0 flex-1 text-sm">
        <SimpleTooltip content={name}>
          <p className="truncate">{name}</p>
        </SimpleTooltip>
        {detail && <p className="text-foreground-tertiary text-xs">{detail}</p>}
      </div>
      <Button type="button" variant="icon" size="icon" aria-label={t("Delete")} onClick={onDelete}>
        <QIconComponent name="lumora_common_system_delete" size={24} />
      </Button>
    </div>
  );
}
