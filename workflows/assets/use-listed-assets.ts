import { useAtomValue } from "jotai";
import { useEffect, useEffectEvent, useState } from "react";
import { needRefreshListAtom } from "#app";
import { ASSET_TABS, ASSET_TIME_OPTIONS, choose, filterQuery } from "./items/asset-filters.ts";
import { useAssetPages } from "./use-asset-pages.ts";

interface ListedAssetsOptions {
  /** Of the AI tools. */
  isHistory: boolean;
  /** As the page's address names it. The list follows a change; without one it shows all. */
  defaultTab?: string;
  pageSize: number;
  onReplaced?: () => void;
}

/** The entries that the filters let through, listed afresh when these change or something is added. */
export function useListedAssets({
  isHistory,
  defaultTab,
  pageSize,
  onReplaced,
}: ListedAssetsOptions) {
  const [tabs, setTabs] = useState(() => choose(ASSET_TABS, defaultTab));
  const [addressedTab, setAddressedTab] = useState(defaultTab);
  if (addressedTab !== defaultTab) {
    setAddressedTab(defaultTab);
    setTabs(choose(tabs, defaultTab ?? "ALL"));
  }
  const [times, setTimes] = useState(() => [...ASSET_TIME_OPTIONS]);
  const filter = filterQuery(tabs, times);
  const pages = useAssetPages({
    filter: isHistory
      ? { ...filter, query_type: "AI_TOOLS", item_type: "AI_TOOLS_DESIGN_AI" }
      : filter,
    pageSize,
    onReplaced,
  });

  const startAfresh = useEffectEvent(pages.refresh);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each other choice lists something else.
  useEffect(() => startAfresh(), [tabs, times]);
  const additions = useAtomValue(needRefreshListAtom);
  // biome-ignore lint/correctness/useExhaustiveDependencies: something was added elsewhere.
  useEffect(() => startAfresh(), [additions]);

  const filters = { tabs, times, onTabsChange: setTabs, onTimesChange: setTimes };
  return { ...pages, filters };
}
