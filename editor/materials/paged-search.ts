/** Milliseconds between two requests at least. */
const PAUSE = 800;

interface Page<Item> {
  items: Item[];
  /** Nothing on the last page. */
  nextPage?: number;
}

/** Asks for one page, counted from 1. */
export type FetchPage<Item> = (page: number) => Promise<Page<Item>>;

export interface Found<Item> {
  /** Page by page, as they came. */
  pages: readonly Item[][];
  isLoading: boolean;
  /** Why the last request failed. It can be made again. */
  error?: unknown;
}

export const nothingFound = { pages: [], isLoading: false };

/**
 * A list that grows page by page until it is searched for anew. The newest search wins: what is still on
 * its way for an earlier one is ignored, and until something comes the old list stays.
 */
export class PagedSearch<Item> {
  private found: Found<Item> = nothingFound;
  /** Still to be started. */
  private next: FetchPage<Item> | undefined;
  private current: { fetchPage: FetchPage<Item>; nextPage?: number } | undefined;
  private lastRequest = Number.NEGATIVE_INFINITY;
  private timer: ReturnType<typeof setTimeout> | undefined;

  /** @param show is told all changes of the list */
  constructor(private readonly show: (found: Found<Item>) => void) {}

  search(fetchPage: FetchPage<Item>): void {
    this.next = fetchPage;
    this.load();
  }

  /** Fetches the next page, or again the one that failed. */
  more(): void {
    if (this.next || (this.current?.nextPage && !this.found.isLoading)) this.load();
  }

  end(): void {
    clearTimeout(this.timer);
    this.timer = undefined;
    this.next = undefined;
    this.current = undefined;
  }

  /** At once, or as soon as it may: then it does what is wanted by that time. */
  private load(): void {
    if (this.timer !== undefined) return;
    const wait = this.lastRequest + PAUSE - performance.now();
    if (wait <= 0) void this.request();
    else
      this.timer = setTimeout(() => {
        this.timer = undefined;
        void this.request();
      }, wait);
  }

  private async request(): Promise<void> {
    if (this.next) this.current = { fetchPage: this.next, nextPage: 1 };
    this.next = undefined;
    const { current } = this;
    const page = current?.nextPage;
    if (!current || !page) return;
    this.lastRequest = performance.now();
    this.change({ isLoading: true });
    try {
      const { items, nextPage } = await current.fetchPage(page);
      if (current !== this.current) return;
      current.nextPage = nextPage;
      const pages = page === 1 ? [items] : [...this.found.pages, items];
      this.change({ pages, isLoading: false, error: undefined });
    } catch (error) {
      if (current !== this.current) return;
      console.error("Error fetching data:", error);
      // What an earlier search has found doesn't stand for this one.
      const pages = page === 1 ? [] : this.found.pages;
      this.change({ pages, isLoading: false, error });
    }
  }

  private change(changed: Partial<Found<Item>>): void {
    this.found = { ...this.found, ...changed };
    this.show(this.found);
  }
}
