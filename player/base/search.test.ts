import { expect, test } from "vitest";
import { binarySearch } from "./search.ts";

test("finds every item of lists of every length, and nothing between them", () => {
  for (let length = 0; length < 9; length++) {
    const list = Array.from({ length }, (_, i) => 2 * i);
    for (let wanted = -1; wanted <= 2 * length; wanted++) {
      const index = binarySearch.searchIndex(list, (item) => wanted - item);
      expect(index).toBe(list.indexOf(wanted));
    }
  }
});
