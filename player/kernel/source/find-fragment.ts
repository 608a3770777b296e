import { binarySearch } from "#player/base";
import type { Fragment } from "./fragment.ts";

/** Index of the fragment that a time in seconds lies in; -1 for none. */
export function findFragmentIndex(fragments: readonly Fragment[], time: number): number {
  return binarySearch.searchIndex(fragments, ({ start, end }) => {
    if (time < start) return -1;
    return time > end ? 1 : 0;
  });
}
