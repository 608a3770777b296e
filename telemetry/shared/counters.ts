import { attempt, pageWindow } from "./page-window.ts";
import { parseJson } from "./records.ts";

const LIMIT = 100_000_000;

/** Next numbers of the current task. A write to local storage costs more than all else of an event. */
const counting = new Map<string, number>();

/**
 * Counts in local storage, from 0 to the limit and then anew, and answers the number before the step;
 * nothing where storage can't be read. Pages of one origin share a counter without any order.
 */
export function countStored(key: string): number | undefined {
  let current = counting.get(key) ?? attempt(() => readCount(key));
  if (current === undefined) return undefined;
  if (current + 1 > LIMIT) current = 0;
  if (counting.size === 0) queueMicrotask(storeCounts);
  counting.set(key, current + 1);
  return current;
}

function readCount(key: string): number | undefined {
  const { localStorage, _SONDREL_MOCKED_WINDOW_ } = pageWindow();
  if (_SONDREL_MOCKED_WINDOW_) return undefined;
  return Number(parseJson(localStorage.getItem(key) ?? "0")) || 0;
}

function storeCounts(): void {
  // A full storage leaves its counts where they are.
  for (const [key, count] of counting)
    attempt(() => pageWindow().localStorage.setItem(key, String(count)));
  counting.clear();
}

const inMemory = new Map<string, number>();

/** Goes on in memory where storage is forbidden. */
export function nextStoredCounter(key: string): number {
  const stored = countStored(key);
  if (stored !== undefined) return stored;
  const current = inMemory.get(key) ?? 0;
  inMemory.set(key, current + 1);
  return current;
}
