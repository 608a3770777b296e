import { memo } from "react";
import { cn } from "#ui";
import type { AssetAnswer, AssetEntry } from "../asset-entries.ts";
import { Card, CardContent } from "../frame/card.tsx";
import { AssetItemMenu } from "./asset-item-menu.tsx";
import { AssetMedia } from "./asset-media.tsx";
import { AssetStatusLine } from "./asset-status-line.tsx";
import { AssetTitle } from "./asset-title.tsx";
import { DeleteButton } from "./delete-button.tsx";

/** What the list does for its cards. The functions stay the same while the list changes. */
export interface AssetActions {
  onClick: (entry: AssetEntry) => void;
  onDelete: (entry: AssetEntry) => void;
  onRename: (entry: AssetEntry) => void;
  onDownload: (entry: AssetEntry) => void;
  onProcessFinish: (entry: AssetEntry, answer: AssetAnswer) => void;
}

interface AssetCardProps {
  entry: AssetEntry;
  actions: AssetActions;
  isDownloading: boolean;
}

/** In pixels. */
export const CARD_HEIGHT = 208;

/** An entry in the grid of the library. */
export const AssetCard = memo(function AssetCard({
  entry,
  actions,
  isDownloading,
}: AssetCardProps) {
  const { item } = entry;
  const remove = () => actions.onDelete(entry);
  return (
    <Card
      className={cn(
        "group/card relative overflow-hidden",
        item.canClick ? "cursor-pointer" : "cursor-not-allowed",
      )}
      style={{ height: CARD_HEIGHT }}
      onClick={item.canClick ? () => actions.onClick(entry) : undefined}
    >
      <AssetMedia
        item={item}
        onProcessFinish={(answer) => actions.onProcessFinish(entry, answer)}
      />
      <CardContent className="flex h-[32%] items-center gap-1 py-1 pr-2 pl-3">
        <div className="min-w-0 flex-1">
          <AssetTitle title={item.title} canClick={item.canClick} />
          <AssetStatusLine item={item} className="mt-1" />
        </div>
        {item.isShowMore ? (
          <AssetItemMenu
            item={item}
            isDownloading={isDownloading}
            onDelete={remove}
            onRename={() => actions.onRename(entry)}
            onDownload={() => actions.onDownload(entry)}
          />
        ) : (
          <DeleteButton onDelete={remove} />
        )}
      </CardContent>
    </Card>
  );
});
