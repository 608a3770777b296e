import { pageWindow } from "./page-window.ts";
import { parseJson } from "./records.ts";

const limit = 100_000_000;

/**
 * Counts in local storage, from 0 to the limit and then anew, and answers the number before the step;
 * nothing where storage can't be read. Pages of one origin share a counter without any order.
 */
export function countStored(key: string): number | undefined {
  let current: number;
  let store: PageStore;
  try {
    store = pageWindow().localStorage;
    if (pageWindow()._SONDREL_MOCKED_WINDOW_) return undefined;
    const text = store.getItem(key);
    current = text === null ? 0 : Number(parseJson(text)) || 0;
  } catch {
    return undefined;
  }
  if (current + 1 > limit) current = 0;
  try {
    store.setItem(key, String(current + 1));
  } catch {
    // A full storage leaves the count where it is.
  }
  return current;
}

type PageStore = ReturnType<typeof pageWindow>["localStorage"];

const inMemory = new Map<string, number>();

/** Goes on in memory where storage is forbidden. */
export function nextStoredCounter(key: string): number {
  const stored = countStored(key);
  if (stored !== undefined) return stored;
  const current = inMemory.get(key) ?? 0;
  inMemory.set(key, current + 1);
  return current;
}
