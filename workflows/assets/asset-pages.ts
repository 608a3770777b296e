import type { AssetRecord } from "#app/contract";
import { type AssetEntry, mergePage, toEntries } from "./asset-entries.ts";

/** What is known of the library so far. */
interface AssetPages {
  entries: AssetEntry[];
  hasMore: boolean;
  /** Records that lie before the next page without being in the list. */
  passedOver: number;
  /** Whether the next page is the first one. */
  isRefresh: boolean;
}

export const noPages: AssetPages = {
  entries: [],
  hasMore: false,
  passedOver: 0,
  isRefresh: true,
};

/** Where the next page begins. */
export const nextSkip = ({ entries, passedOver, isRefresh }: AssetPages): number =>
  isRefresh ? 0 : entries.length + passedOver;

/**
 * Adds the page that was asked for. Entries that are new on the service push known ones into it, so a
 * full page may add nothing; the next one then begins after it.
 */
export function addPage(
  last: AssetPages,
  records: readonly AssetRecord[],
  pageSize: number,
): AssetPages {
  const { entries, passedOver } = last.isRefresh ? noPages : last;
  const merged = mergePage(entries, toEntries(records));
  const addsNothing = merged.length === entries.length;
  return {
    entries: merged,
    hasMore: records.length >= pageSize,
    passedOver: addsNothing ? passedOver + records.length : passedOver,
    isRefresh: false,
  };
}
