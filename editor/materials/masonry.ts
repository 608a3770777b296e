import type { VisualItem } from "#app/contract";
import type { VisualType } from "./broll-types.ts";

/** How cards stand in columns. Lengths are pixels. */
interface MasonryLayout {
  columns: number;
  width: number;
  heightOf: (item: VisualItem) => number;
  /** Of each page the items with the most come first. */
  rank: (item: VisualItem) => number;
}

const pictures: MasonryLayout = {
  columns: 2,
  width: 152,
  heightOf: ({ width, height }) => Math.ceil((152 * height) / width) || 152,
  rank: ({ width, height }) => width / height,
};
const emojis: MasonryLayout = {
  columns: 4,
  width: 66,
  heightOf: () => 66,
  rank: ({ similarity = 0 }) => similarity,
};

interface PlacedItem {
  item: VisualItem;
  width: number;
  height: number;
}

interface Column {
  height: number;
  cards: PlacedItem[];
}

/** The columns of all pages so far, each card in the shortest one. A further page moves none of them. */
export function layoutMasonry(pages: readonly VisualItem[][], type: VisualType): PlacedItem[][] {
  const { columns: count, width, heightOf, rank } = type === "emoji" ? emojis : pictures;
  const columns = Array.from({ length: count }, (): Column => ({ height: 0, cards: [] }));
  for (const item of pages.flatMap((page) => page.toSorted((a, b) => rank(b) - rank(a)))) {
    const shortest = columns.reduce((a, b) => (b.height < a.height ? b : a));
    const height = heightOf(item);
    shortest.cards.push({ item, width, height });
    shortest.height += height;
  }
  return columns.map(({ cards }) => cards);
}
