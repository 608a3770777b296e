import { useTranslation } from "#i18n";
import {
  Button,
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuItem,
  DropdownMenuTrigger,
  type IconName,
  QIconComponent,
} from "#ui";
import { type AssetItem, AssetItemType } from "../items/asset-item.ts";

interface AssetItemMenuProps {
  item: AssetItem;
  isDownloading: boolean;
  onDelete: () => void;
  onRename: () => void;
  onDownload: () => void;
}

/** What can be done with an entry besides opening it. */
export function AssetItemMenu({
  item: { isFolder, type },
  isDownloading,
  onDelete,
  onRename,
  onDownload,
}: AssetItemMenuProps) {
  const { t } = useTranslation();
  const canRename = isFolder || type === AssetItemType.DRAFT;
  return (
    <DropdownMenu>
      <DropdownMenuTrigger asChild>
        <Button
          type="button"
          variant="ghost"
          size="none"
          className="size-8"
          aria-label={t("More")}
          onClick={keepFromCard}
        >
          <BusyIcon isBusy={isDownloading} name="lumora_common_system_more" />
        </Button>
      </DropdownMenuTrigger>
      <DropdownMenuContent align="end" side="bottom" onClick={keepFromCard}>
        {canRename ? (
          <DropdownMenuItem onSelect={onRename}>
            <QIconComponent name="lumora_common_system_edit" />
            {t("Rename")}
          </DropdownMenuItem>
        ) : (
          <DropdownMenuItem disabled={isDownloading} onSelect={onDownload}>
            <BusyIcon isBusy={isDownloading} name="lumora_common_system_download" />
            {t("Download")}
          </DropdownMenuItem>
        )}
        <DropdownMenuItem className="text-negative" onSelect={onDelete}>
          <QIconComponent name="lumora_common_system_delete" />
          {t("Delete")}
        </DropdownMenuItem>
      </DropdownMenuContent>
    </DropdownMenu>
  );
}

function BusyIcon({ isBusy, name }: { isBusy: boolean; name: IconName }) {
  return isBusy ? (
    <QIconComponent name="lumora_common_system_loading" className="animate-spin" />
  ) : (
    <QIconComponent name={name} />
  );
}

const keepFromCard = (event: { stopPropagation: () => void }) => event.stopPropagation();
