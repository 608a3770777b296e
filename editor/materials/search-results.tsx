import { type ReactNode, useEffect, useEffectEvent, useRef } from "react";
import { getErrorMsgFromServer } from "#app";
import { useTranslation } from "#i18n";
import { Button, QIconComponent, ScrollArea } from "#ui";
import { NoResultsView } from "../shared/no-results-view.tsx";
import type { Found } from "./paged-search.ts";

interface SearchResultsProps {
  found: Found<unknown>;
  /** Whether nothing fits what was searched for. The list may offer other things. */
  isEmpty: boolean;
  /** How much of the list may still lie below the view when more is asked for, in heights of the view. */
  reserve: number;
  /** Also called while the list doesn't fill the view. */
  onMore: () => void;
  children: ReactNode;
}

/** A list of found material that grows while it is scrolled. */
export function SearchResults({ found, isEmpty, reserve, onMore, children }: SearchResultsProps) {
  const { pages, isLoading, error } = found;
  const hasFailed = Boolean(error);
  const list = useRef<HTMLDivElement>(null);
  const lastTop = useRef(0);

  const [firstPage] = pages;
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new list is read from its top
  useEffect(() => {
    list.current?.scrollTo({ top: 0 });
  }, [firstPage]);

  const fill = useEffectEvent(() => {
    const { scrollHeight = 0, clientHeight = 0 } = list.current ?? {};
    if (!hasFailed && scrollHeight <= clientHeight) onMore();
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: each page may be the one that fills it
  useEffect(() => fill(), [pages]);

  return (
    <div className="relative min-h-0 flex-1">
      <ScrollArea
        ref={list}
        className="size-full"
        onScroll={({ currentTarget: { scrollTop, scrollHeight, clientHeight } }) => {
          const isDownwards = scrollTop > lastTop.current;
          lastTop.current = scrollTop;
          const below = scrollHeight - scrollTop - clientHeight;
          if (isDownwards && below < reserve * clientHeight) onMore();
        }}
      >
        {!hasFailed && isEmpty && <NoResultsView />}
        {children}
        {hasFailed && !isLoading && <SearchFailed error={error} onRetry={onMore} />}
      </ScrollArea>
      {isLoading && (
        <QIconComponent
          name="lumora_common_system_loading02"
          size={18}
          className="absolute inset-x-0 top-2 mx-auto animate-spin"
        />
      )}
    </div>
  );
}

/** Stands in for a list that can't be had. */
export function SearchFailed({ error, onRetry }: { error: unknown; onRetry: () => void }) {
  const { t } = useTranslation();
  return (
    <div
      role="alert"
      className="flex flex-col items-center gap-4 px-6 pt-14 text-center text-foreground-secondary text-sm"
    >
      {getErrorMsgFromServer(error)}
      <Button onClick={onRetry}>{t("Try again")}</Button>
    </div>
  );
}
