import { useCallback, useEffect, useRef, useState } from "react";
import { projectQueryAll, useErrorToast } from "#app";
import type { AssetQuery } from "#app/contract";
import type { AssetEntry } from "./asset-entries.ts";
import { addPage, nextSkip, noPages } from "./asset-pages.ts";

/** Milliseconds after which a list that failed to load may be asked for again. */
const PAUSE_AFTER_FAILURE = 3000;

interface AssetPagesOptions {
  filter: Omit<AssetQuery, "skip" | "limit">;
  pageSize: number;
  /** Called when a first page takes the place of all entries. */
  onReplaced?: () => void;
}

/** The entries of the library, page by page. Of several loads the one begun last counts. */
export function useAssetPages({ filter, pageSize, onReplaced }: AssetPagesOptions) {
  const [pages, setPages] = useState(noPages);
  const [isLoading, setLoading] = useState(false);
  const latestLoad = useRef<object>(undefined);
  const isShown = useRef(false);
  const showError = useErrorToast();
  useEffect(() => {
    isShown.current = true;
    return () => {
      isShown.current = false;
    };
  }, []);

  const load = async (from: typeof pages) => {
    const thisLoad = {};
    latestLoad.current = thisLoad;
    // A deletion that ends after the page has gone still asks for the list.
    const isOutdated = () => !isShown.current || latestLoad.current !== thisLoad;
    setLoading(true);
    try {
      const page = { skip: nextSkip(from), limit: pageSize };
      const { items } = await projectQueryAll({ ...filter, ...page });
      if (isOutdated()) return;
      if (from.isRefresh) onReplaced?.();
      setPages((last) => addPage(last, items, pageSize));
    } catch (error) {
      if (isOutdated()) return;
      showError(error, "get assets failure error");
      // Where the end of the list is in view, it asks for more as soon as this load is over.
      await new Promise((resolve) => setTimeout(resolve, PAUSE_AFTER_FAILURE));
      if (isOutdated()) return;
      // An empty list has no end, and one of an earlier choice must not stay.
      if (from.isRefresh) return load(from);
    }
    setLoading(false);
  };

  return {
    ...pages,
    isLoading,
    loadMore: () => void load(pages),
    refresh() {
      const next = { ...pages, isRefresh: true };
      setPages((last) => ({ ...last, isRefresh: true }));
      void load(next);
    },
    /** Changes the entries that are in the list now. */
    changeEntries: useCallback(
      (change: (entries: AssetEntry[]) => AssetEntry[]) =>
        setPages((last) => ({ ...last, entries: change(last.entries) })),
      [],
    ),
  };
}
