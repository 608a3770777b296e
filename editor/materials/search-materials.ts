import type { MaterialPage, MaterialQuery } from "#app/contract";
import type { FetchPage } from "./paged-search.ts";

interface Searchable<Item> {
  search: (query: MaterialQuery) => Promise<MaterialPage<Item>>;
  pageSize: number;
  needsQuery: boolean;
}

/** The pages of what one type of material has for a text. Without one, most types have everything. */
export function searchMaterials<Item>(
  { search, pageSize, needsQuery }: Searchable<Item>,
  text: string,
  isOnePage = false,
): FetchPage<Item> {
  const query = text.trim();
  return async (page) => {
    if (needsQuery && !query) return { items: [] };
    const answer = await search({ query: query || undefined, page, per_page: pageSize });
    const nextPage = isOnePage ? undefined : followingPage(answer.next_page, page);
    return { items: answer.items, nextPage };
  };
}

/** @param next the page's number, or an address that holds it */
function followingPage(next: number | string | undefined, page: number): number | undefined {
  const number = typeof next === "string" ? Number(/[?&]page=(\d+)/.exec(next)?.[1]) : next;
  return number && number > 0 && number !== page ? number : undefined;
}
