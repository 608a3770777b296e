import { useTranslation } from "#i18n";
import { Button, QIconComponent, ScrollArea } from "#ui";
import type { AssetEntry } from "../assets/asset-entries.ts";
import { AssetListType } from "../assets/items/asset-list-type.ts";
import { ProjectAssets } from "../assets/project-assets.tsx";
import { useOpenAiAssets } from "../use-open-ai-assets.ts";

interface ToolHistoryPanelProps {
  onItemClick: (entry: AssetEntry) => void;
  /** Gets the id of its task. */
  onItemDeleted: (taskId: string) => void;
}

/** What the user has made with the tools. */
export function ToolHistoryPanel({ onItemClick, onItemDeleted }: ToolHistoryPanelProps) {
  const { t } = useTranslation();
  const openAssets = useOpenAiAssets();
  return (
    <aside className="flex w-62 shrink-0 flex-col gap-3 border-l bg-neutral-1 py-4 max-[1189px]:hidden">
      <header className="flex items-center justify-between px-4">
        <h2 className="font-medium">{t("History")}</h2>
        <Button variant="ghost" size="sm" onClick={openAssets}>
          {t("Assets")}
          <QIconComponent name="lumora_common_system_arrowright_tree" size={16} />
        </Button>
      </header>
      <ScrollArea showGradientMask className="min-h-0 flex-1">
        <ProjectAssets
          type={AssetListType.AI_TOOLS}
          className="px-4 pb-4"
          onClickedItem={onItemClick}
          onItemDeleted={onItemDeleted}
        />
      </ScrollArea>
    </aside>
  );
}
