/**
 * Says where the wanted item lies: after this one (above 0), before it (below 0), or here (0).
 */
export type SearchComparator<T> = (item: T, index: number) => number;

function searchIndex<T>(list: readonly T[], comparator: SearchComparator<T>): number {
  let low = 0;
  let high = list.length - 1;
  while (low <= high) {
    const middle = (low + high) >> 1;
    const direction = comparator(list[middle], middle);
    if (direction === 0) return middle;
    if (direction > 0) low = middle + 1;
    else high = middle - 1;
  }
  return -1;
}

/** Finds an item in a sorted list. */
export const binarySearch = {
  searchIndex,
  search<T>(list: readonly T[], comparator: SearchComparator<T>): T | undefined {
    return list[searchIndex(list, comparator)];
  },
};
