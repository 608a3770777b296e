import { formatDuration } from "#app";
import { useTranslation } from "#i18n";
import { cn } from "#ui";
import type { AssetAnswer } from "../asset-entries.ts";
import { CardHeader } from "../frame/card.tsx";
import { type AssetItem, AssetResultType, AssetStatus } from "../items/asset-item.ts";
import { AssetCover } from "./asset-cover.tsx";
import { AssetProgressCard } from "./asset-progress-card.tsx";
import { darkPanel } from "./dark-panel.ts";
import { FolderCover } from "./folder-cover.tsx";
import folderFront from "./folder-front.svg";
import { KindBadge, pill } from "./kind-badge.tsx";

interface AssetMediaProps {
  item: AssetItem;
  onProcessFinish: (answer: AssetAnswer) => void;
}

/** What an entry looks like, or how far it is. */
export function AssetMedia({ item, onProcessFinish }: AssetMediaProps) {
  return (
    <CardHeader className="relative h-[68%] overflow-hidden p-0">
      <Picture item={item} onProcessFinish={onProcessFinish} />
      <div className="pointer-events-none absolute inset-x-0 bottom-0 h-9 bg-linear-to-t from-black/35 to-transparent" />
      {item.isFolder ? <FolderInfoStrip item={item} /> : <Badges item={item} />}
    </CardHeader>
  );
}

function Picture({ item, onProcessFinish }: AssetMediaProps) {
  const { status, isFolder, folderInfos, cover, videoUrl, title } = item;
  switch (status) {
    case AssetStatus.FAILED:
      return <AssetFailedPanel />;
    case AssetStatus.PROGRESSING:
      return <AssetProgressCard item={item} onFinish={onProcessFinish} />;
    case AssetStatus.COMPLETE:
      return isFolder ? (
        <FolderCover folderInfos={folderInfos} title={title} />
      ) : (
        <AssetCover coverUrl={cover} videoUrl={videoUrl} title={title} />
      );
  }
}

function AssetFailedPanel() {
  return <div className={darkPanel} />;
}

function Badges({ item }: { item: AssetItem }) {
  const { duration = 0 } = item;
  return (
    <div className="pointer-events-none absolute inset-x-2 bottom-2 flex items-center justify-between transition-opacity duration-300 group-hover/card:opacity-0">
      <KindBadge item={item} />
      {duration > 0 && (
        <span className={cn(pill, "ml-auto tabular-nums")}>{formatDuration(duration)}</span>
      )}
    </div>
  );
}

/** The front of a folder, which says what is in it. */
function FolderInfoStrip({ item }: { item: AssetItem }) {
  const { t } = useTranslation();
  return (
    <div
      className="pointer-events-none absolute inset-x-0 bottom-0 flex h-21 items-start gap-1 bg-size-[100%_100%] px-2 pt-8"
      style={{ backgroundImage: `url("${folderFront}")` }}
    >
      <KindBadge item={item} />
      {item.resultType === AssetResultType.VIDEO && (
        <span className={pill}>
          {item.folderNumber ?? 0} {t(item.folderNumber === 1 ? "clip" : "clips")}
        </span>
      )}
    </div>
  );
}
