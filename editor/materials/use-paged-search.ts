import { useEffect, useEffectEvent, useState } from "react";
import { type FetchPage, type Found, nothingFound, PagedSearch } from "./paged-search.ts";

/** What a search has found, and the search. It begins with the one that it is given. */
export function usePagedSearch<Item>(first: FetchPage<Item>): [Found<Item>, PagedSearch<Item>] {
  const [found, show] = useState<Found<Item>>(nothingFound);
  const [search] = useState(() => new PagedSearch<Item>(show));
  const start = useEffectEvent(() => search.search(first));
  useEffect(() => {
    start();
    return () => search.end();
  }, [search]);
  return [found, search];
}
