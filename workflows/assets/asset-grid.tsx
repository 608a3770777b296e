import { useEffect, useEffectEvent, useRef } from "react";
import { useTranslation } from "#i18n";
import { QIconComponent } from "#ui";
import { releaseVideoFrameCovers } from "../preview/frame-covers.ts";
import type { AssetEntry } from "./asset-entries.ts";
import { AiToolHistoryCard } from "./cards/ai-tool-history-card.tsx";
import { type AssetActions, AssetCard, CARD_HEIGHT } from "./cards/asset-card.tsx";
import { AssetEmptyState } from "./frame/asset-empty-state.tsx";
import { useRowsInView } from "./frame/use-rows-in-view.ts";
import { AssetListType } from "./items/asset-list-type.ts";

interface AssetGridProps {
  type: AssetListType;
  items: readonly AssetEntry[];
  actions: AssetActions;
  downloadingUrls: ReadonlySet<string>;
  isHasMore: boolean;
  isLoading: boolean;
  /** Whether the first page is still to come. */
  isRefresh: boolean;
  onLoadMore: () => void;
}

/** Lays out the cards, and asks for more where they end. */
export function AssetGrid({
  isHasMore,
  isLoading,
  isRefresh,
  onLoadMore,
  ...cards
}: AssetGridProps) {
  const { type, items } = cards;
  useEffect(() => releaseVideoFrameCovers, []);
  if (items.length === 0) return isRefresh ? null : <AssetEmptyState type={type} />;
  return (
    <>
      {type === AssetListType.AI_TOOLS ? <HistoryCards {...cards} /> : <Cards {...cards} />}
      {isHasMore && <MoreRow isLoading={isLoading} onReached={onLoadMore} />}
    </>
  );
}

type CardsProps = Pick<AssetGridProps, "items" | "actions" | "downloadingUrls">;

function HistoryCards({ items, actions }: CardsProps) {
  return (
    <div className="grid gap-4">
      {items.map((entry) => (
        <AiToolHistoryCard key={entry.item.key} entry={entry} actions={actions} />
      ))}
    </div>
  );
}

const GAP = 24;

/** Only those cards are drawn that are in view, so that a library of thousands scrolls smoothly. */
function Cards({ items, actions, downloadingUrls }: CardsProps) {
  const grid = useRef<HTMLDivElement>(null);
  const rowHeight = CARD_HEIGHT + GAP;
  const { columns, first, end } = useRowsInView(grid, rowHeight);
  const rows = Math.ceil(items.length / columns);
  const isDownloading = ({ item: { imageUrl = "", videoUrl = "" } }: AssetEntry) =>
    downloadingUrls.has(imageUrl) || downloadingUrls.has(videoUrl);
  return (
    <div
      ref={grid}
      className="grid content-start grid-cols-[repeat(auto-fill,minmax(240px,1fr))]"
      style={{ gap: GAP, height: rows * rowHeight - GAP, paddingTop: first * rowHeight }}
    >
      {items.slice(first * columns, end * columns).map((entry) => (
        <AssetCard
          key={entry.item.key}
          entry={entry}
          actions={actions}
          isDownloading={isDownloading(entry)}
        />
      ))}
    </div>
  );
}

interface MoreRowProps {
  isLoading: boolean;
  onReached: () => void;
}

/** The end of the list, while there is more. */
function MoreRow({ isLoading, onReached }: MoreRowProps) {
  const { t } = useTranslation();
  const row = useRef<HTMLDivElement>(null);
  const reach = useEffectEvent(onReached);
  // A new observer tells at once where the row is, so a page that doesn't fill the window is
  // followed by the next one.
  useEffect(() => {
    if (isLoading || !row.current) return;
    const near = "50px 0px";
    const observer = new IntersectionObserver(
      (changes) => {
        if (changes.at(-1)?.isIntersecting) reach();
      },
      // The list stands in a box that scrolls; the root's margin doesn't reach into it.
      { threshold: 0.1, rootMargin: near, scrollMargin: near },
    );
    observer.observe(row.current);
    return () => observer.disconnect();
  }, [isLoading]);
  return (
    <div
      ref={row}
      className="flex h-12 items-center justify-center gap-2 text-foreground-tertiary text-sm"
    >
      {isLoading && (
        <>
          <QIconComponent name="lumora_common_system_loading" size={16} className="animate-spin" />
          {t("Loading more...")}
        </>
      )}
    </div>
  );
}
