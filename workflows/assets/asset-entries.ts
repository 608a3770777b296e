import type { AssetRecord, TaskProgress } from "#app/contract";
import { type AssetItem, AssetItemType, toAssetItem } from "./items/asset-item.ts";

export interface AssetEntry {
  item: AssetItem;
  origin: AssetRecord;
}

/** What the service says about an entry whose job has ended. */
export type AssetAnswer = TaskProgress & Partial<AssetRecord>;

/** Leaves out records that can't be shown. */
export const toEntries = (records: readonly AssetRecord[]): AssetEntry[] =>
  records.flatMap((origin) => {
    const item = toAssetItem(origin);
    return item ? { item, origin } : [];
  });

/** Adds a page. What stands in the list already is renewed in its place. */
export function mergePage(
  entries: readonly AssetEntry[],
  page: readonly AssetEntry[],
): AssetEntry[] {
  const merged = new Map(entries.map((entry) => [entry.origin.task_id, entry]));
  for (const entry of page) merged.set(entry.origin.task_id, entry);
  return [...merged.values()];
}

export const withoutTask = (entries: readonly AssetEntry[], taskId: string): AssetEntry[] =>
  entries.filter(({ origin }) => origin.task_id !== taskId);

export const renameTask = (
  entries: readonly AssetEntry[],
  taskId: string,
  name: string,
): AssetEntry[] =>
  change(entries, taskId, ({ item, origin }) => ({
    item: { ...item, title: name },
    origin: { ...origin, name },
  }));

/** Takes over what the last answer about a job says. Of a draft that is only its state. */
export const finishTask = (
  entries: readonly AssetEntry[],
  taskId: string,
  answer: AssetAnswer,
): AssetEntry[] =>
  change(entries, taskId, ({ item, origin }) => {
    const { status, error_code } = answer;
    const isDraft = item.type === AssetItemType.DRAFT;
    const renewed = { ...origin, ...(isDraft ? { status, error_code } : answer) };
    const { isSelected } = item;
    return { item: { ...(toAssetItem(renewed) ?? item), isSelected }, origin: renewed };
  });

/** Marks one entry, and no other. */
export const selectTask = (entries: readonly AssetEntry[], taskId: string): AssetEntry[] =>
  entries.map((entry) => {
    const isSelected = entry.origin.task_id === taskId;
    const isMarked = entry.item.isSelected ?? false;
    return isSelected === isMarked ? entry : { ...entry, item: { ...entry.item, isSelected } };
  });

const change = (
  entries: readonly AssetEntry[],
  taskId: string,
  renew: (entry: AssetEntry) => AssetEntry,
): AssetEntry[] => entries.map((entry) => (entry.origin.task_id === taskId ? renew(entry) : entry));
