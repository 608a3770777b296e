import { useTranslation } from "#i18n";
import { Button, QIconComponent } from "#ui";

interface RecentHeaderProps {
  isShowViewAll: boolean;
  onViewAll: () => void;
}

export function RecentHeader({ isShowViewAll, onViewAll }: RecentHeaderProps) {
  const { t } = useTranslation();
  return (
    <div className="flex h-7 items-center justify-between">
      <h2 className="font-medium">{t("Recent")}</h2>
      {isShowViewAll && (
        <Button
          type="button"
          variant="ghost"
          size="text"
          className="text-foreground-secondary"
          onClick={onViewAll}
        >
          {t("View All")}
          <QIconComponent name="lumora_common_system_arrowright_tree" size={16} />
        </Button>
      )}
    </div>
  );
}
