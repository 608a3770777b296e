import { type CSSProperties, useEffect, useEffectEvent, useMemo, useState } from "react";
import { useNavigate } from "react-router";
import {
  assetsPath,
  extractFileNameFromUrl,
  loadOnUse,
  saveProject,
  toast,
  updateExportedVideos,
  useDownload,
  useErrorToast,
  useLatest,
} from "#app";
import { useTranslation } from "#i18n";
import { tellAssetLists, useAssetChanges } from "./asset-changes.ts";
import {
  type AssetEntry,
  finishTask,
  renameTask,
  selectTask,
  withoutTask,
} from "./asset-entries.ts";
import { AssetGrid } from "./asset-grid.tsx";
import type { AssetActions } from "./cards/asset-card.tsx";
import { DeleteAlert } from "./delete-alert.tsx";
import { fileNameOf, isDirectlyDownloaded, reportDownload } from "./downloads.ts";
import { AssetFilters } from "./frame/asset-filters.tsx";
import { RecentHeader } from "./frame/recent-header.tsx";
import { RenameDialog } from "./frame/rename-dialog.tsx";
import { AssetItemType, AssetResultType } from "./items/asset-item.ts";
import { AssetListType } from "./items/asset-list-type.ts";
import { useListedAssets } from "./use-listed-assets.ts";

/** With it comes the player. */
const AssetViewer = loadOnUse(async () => (await import("./asset-viewer.tsx")).AssetViewer, {
  Failed: ViewerFailure,
});

const RECENT_PAGE_SIZE = 8;
const ASSETS_PAGE_SIZE = 24;

interface ProjectAssetsProps {
  type: AssetListType;
  className?: string;
  style?: CSSProperties;
  /** The tab that is open, until the user chooses another; "ALL" in place of an unknown one. */
  defaultTab?: string;
  /** Called when the first page has taken the place of all entries. */
  onScrollToTop?: () => void;
  onItemsCount?: (count: number) => void;
  /** An entry of the AI tools' history was chosen. */
  onClickedItem?: (entry: AssetEntry) => void;
  /** Gets the task of a result that was deleted. */
  onItemDeleted?: (taskId: string) => void;
}

/** The user's projects and results, in each of the places that list them. */
export function ProjectAssets({
  type,
  className,
  style,
  defaultTab,
  onScrollToTop,
  onItemsCount,
  onClickedItem,
  onItemDeleted,
}: ProjectAssetsProps) {
  const navigate = useNavigate();
  const showError = useErrorToast();
  const { downloadFile, downloadingUrls } = useDownload();
  const [opened, setOpened] = useState<AssetEntry>();
  const [deleted, setDeleted] = useState<AssetEntry>();
  const [renamed, setRenamed] = useState<AssetEntry>();

  const isRecent = type === AssetListType.RECENT;
  const isLibrary = type === AssetListType.ASSETS;
  const isHistory = type === AssetListType.AI_TOOLS;
  const { filters, entries, changeEntries, hasMore, refresh, loadMore, ...loading } =
    useListedAssets({
      isHistory,
      defaultTab,
      pageSize: isRecent ? RECENT_PAGE_SIZE : ASSETS_PAGE_SIZE,
      onReplaced: isLibrary ? onScrollToTop : undefined,
    });

  const tellCount = useEffectEvent(() => onItemsCount?.(entries.length));
  // biome-ignore lint/correctness/useExhaustiveDependencies: told with each change.
  useEffect(() => tellCount(), [entries]);

  const latestOnClickedItem = useLatest(onClickedItem);
  const actions = useMemo(
    (): AssetActions => ({
      onClick(entry) {
        const { item, origin } = entry;
        if (isHistory) {
          changeEntries((last) => selectTask(last, origin.task_id));
          latestOnClickedItem.current?.(entry);
        } else if (item.type === AssetItemType.DRAFT) {
          void navigate(`/editor/${origin.project_id}`);
        } else {
          setOpened(entry);
        }
      },
      onDelete: setDeleted,
      onRename: setRenamed,
      onDownload(entry) {
        const { item, origin } = entry;
        const { imageUrl, videoUrl } = item;
        const url = (item.resultType === AssetResultType.IMAGE ? imageUrl : videoUrl) ?? "";
        const name = origin.name ? fileNameOf(origin) : extractFileNameFromUrl(url);
        downloadFile(url, name, isDirectlyDownloaded(origin)).catch(showError);
        reportDownload(entry, url);
      },
      onProcessFinish: ({ origin }, answer) =>
        changeEntries((last) => finishTask(last, origin.task_id, answer)),
    }),
    [isHistory, navigate, changeEntries, downloadFile, showError, latestOnClickedItem],
  );

  useAssetChanges((change) => {
    const { taskId } = change;
    if ("name" in change) {
      changeEntries((last) => renameTask(last, taskId, change.name));
      return;
    }
    onItemDeleted?.(taskId);
    changeEntries((last) => withoutTask(last, taskId));
    // Another one takes its place.
    if (isRecent) refresh();
  });

  const rename = async ({ item, origin }: AssetEntry, name: string) => {
    const { task_id: taskId, project_id = "" } = origin;
    try {
      if (item.type === AssetItemType.DRAFT) await saveProject(project_id, { project_name: name });
      else await updateExportedVideos({ task_id: taskId, name });
      tellAssetLists({ taskId, name });
    } catch (error) {
      showError(error, "rename exported error=");
    }
  };

  if (isRecent && entries.length === 0) return null;
  return (
    <section className={className} style={style}>
      {!isHistory && (
        <div className="sticky top-0 z-20 -mx-2 bg-background px-2 py-4">
          {isRecent ? (
            <RecentHeader
              isShowViewAll={entries.length >= RECENT_PAGE_SIZE}
              onViewAll={() => void navigate(assetsPath)}
            />
          ) : (
            <AssetFilters {...filters} />
          )}
        </div>
      )}
      <AssetGrid
        {...loading}
        type={type}
        items={entries}
        actions={actions}
        downloadingUrls={downloadingUrls}
        isHasMore={hasMore && !isRecent}
        onLoadMore={loadMore}
      />
      {opened && (
        <AssetViewer
          entry={opened}
          backTitle={isLibrary ? "Back to asset" : "Back to dashboard"}
          onClose={() => setOpened(undefined)}
        />
      )}
      {deleted && (
        <DeleteAlert
          entry={deleted}
          onDeleted={({ origin }) => tellAssetLists({ taskId: origin.task_id, isDeleted: true })}
          onClose={() => setDeleted((last) => (last === deleted ? undefined : last))}
        />
      )}
      {renamed && (
        <RenameDialog
          title={renamed.item.title}
          onCancel={() => setRenamed(undefined)}
          onContinue={(name, isUnchanged) => {
            setRenamed(undefined);
            if (!isUnchanged) void rename(renamed, name);
          }}
        />
      )}
    </section>
  );
}

/** Closes what can't be shown, so that another click tries again. */
function ViewerFailure({ onClose }: { onClose: () => void }) {
  const { t } = useTranslation();
  const tell = useEffectEvent(() => {
    toast.error(t("Something went wrong on our side. Please try again later."));
    onClose();
  });
  useEffect(() => tell(), []);
  return null;
}
