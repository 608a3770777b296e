import { useTranslation } from "#i18n";
import { Button, cn, QIconComponent } from "#ui";

interface DeleteButtonProps {
  onDelete: () => void;
  className?: string;
}

/** For an entry that can only be deleted. */
export function DeleteButton({ onDelete, className }: DeleteButtonProps) {
  const { t } = useTranslation();
  return (
    <Button
      type="button"
      variant="ghost"
      size="none"
      className={cn("size-8", className)}
      aria-label={t("Delete")}
      onClick={(event) => {
        event.stopPropagation();
        onDelete();
      }}
    >
      <QIconComponent name="lumora_common_system_delete" />
    </Button>
  );
}
