import type { AssetQuery } from "#app/contract";
import type { SourceText } from "#i18n";

export interface AssetFilterOption<Id extends string = string> {
  id: Id;
  title: SourceText;
  isSelected: boolean;
}

export interface AssetTab extends AssetFilterOption<NonNullable<AssetQuery["query_type"]>> {
  /** The kinds within the tab. */
  items?: AssetFilterOption<AssetKindId>[];
}

type AssetKindId = NonNullable<AssetQuery["item_type"]> | "ALL";
export type AssetTime = AssetFilterOption<NonNullable<AssetQuery["order_type"]>>;

export const ASSET_TABS: readonly AssetTab[] = [
  { id: "ALL", title: "All", isSelected: true },
  { id: "DRAFT", title: "Drafts", isSelected: false },
  { id: "VIDEO", title: "Videos", isSelected: false },
  {
    id: "AI_TOOLS",
    title: "AI Tools",
    isSelected: false,
    items: [
      { id: "ALL", title: "All", isSelected: true },
      { id: "AI_TOOLS_DESIGN_AI", title: "Images", isSelected: false },
      { id: "AI_TOOLS_VIDEO", title: "Videos", isSelected: false },
    ],
  },
];

export const ASSET_TIME_OPTIONS: readonly AssetTime[] = [
  { id: "NEWEST", title: "Newest first", isSelected: true },
  { id: "OLDEST", title: "Oldest first", isSelected: false },
];

/** The options with that one selected. An unknown id changes nothing. */
export function choose<Option extends AssetFilterOption>(
  options: readonly Option[],
  id: string | undefined,
): Option[] {
  const isKnown = options.some((option) => option.id === id);
  return options.map((option) => (isKnown ? { ...option, isSelected: option.id === id } : option));
}

/** The tabs with another kind selected in the chosen one. */
export const chooseKind = (tabs: readonly AssetTab[], id: string): AssetTab[] =>
  tabs.map((tab) => (tab.isSelected && tab.items ? { ...tab, items: choose(tab.items, id) } : tab));

export const selectedOf = <Option extends AssetFilterOption>(
  options: readonly Option[] = [],
): Option | undefined => options.find(({ isSelected }) => isSelected);

/** What the service is to list. */
export function filterQuery(
  tabs: readonly AssetTab[],
  times: readonly AssetTime[],
): Omit<AssetQuery, "skip" | "limit"> {
  const tab = selectedOf(tabs);
  const kind = selectedOf(tab?.items)?.id;
  return {
    query_type: tab?.id,
    item_type: kind === "ALL" ? undefined : kind,
    order_type: selectedOf(times)?.id,
  };
}
