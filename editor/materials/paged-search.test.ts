import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { type FetchPage, type Found, nothingFound, PagedSearch } from "./paged-search.ts";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

let found: Found<string>;
let requests: string[];
beforeEach(() => {
  found = nothingFound;
  requests = [];
});
const newSearch = () =>
  new PagedSearch<string>((next) => {
    found = next;
  });

/** Three pages, each after so many milliseconds. */
const pagesOf =
  (word: string, delay = 10): FetchPage<string> =>
  async (page) => {
    requests.push(`${word}${page}`);
    await new Promise((resolve) => setTimeout(resolve, delay));
    return { items: [`${word}${page}`], nextPage: page < 3 ? page + 1 : undefined };
  };
const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds);

test("the newest search wins, however late an older one answers", async () => {
  const search = newSearch();
  search.search(pagesOf("slow", 5000));
  search.search(pagesOf("skipped"));
  search.search(pagesOf("sun"));
  // Scrolling on doesn't take its place.
  search.more();
  expect(requests).toEqual(["slow1"]);
  await pass(810);
  expect(requests).toEqual(["slow1", "sun1"]);
  expect(found).toMatchObject({ pages: [["sun1"]], isLoading: false });
  await pass(5000);
  expect(found.pages).toEqual([["sun1"]]);
});

test("a list grows to its last page, and one that failed is asked for again", async () => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  const search = newSearch();
  const pages = pagesOf("sun");
  let isBroken = true;
  search.search((page) => (isBroken ? Promise.reject(new Error("Broken")) : pages(page)));
  await pass(0);
  expect(found).toMatchObject({ pages: [], isLoading: false, error: new Error("Broken") });
  isBroken = false;
  for (let step = 0; step < 5; step++) {
    search.more();
    search.more();
    await pass(1000);
  }
  expect(found).toEqual({ pages: [["sun1"], ["sun2"], ["sun3"]], isLoading: false });
  expect(requests).toHaveLength(3);

  // The old list would pass for what another search has found.
  search.search(() => Promise.reject(new Error("Broken")));
  await pass(1000);
  expect(found).toMatchObject({ pages: [], error: new Error("Broken") });

  search.search(pages);
  search.end();
  await pass(1000);
  expect(requests).toHaveLength(4);
  expect(found.isLoading).toBe(true);
});
