import { type RefObject, useLayoutEffect, useState } from "react";

/** Rows beyond each end of the window, for where the keyboard goes next. */
const SPARE_ROWS = 1;

interface RowsInView {
  columns: number;
  /** The first row that is in view. */
  first: number;
  /** The one after the last. */
  end: number;
}

/** Follows which rows of a grid are in view, for a grid of many cards that are all equally high. */
export function useRowsInView(
  grid: RefObject<HTMLElement | null>,
  /** From one row to the next, in pixels. */
  rowHeight: number,
): RowsInView {
  const [rows, setRows] = useState<RowsInView>({ columns: 1, first: 0, end: 1 });
  useLayoutEffect(() => {
    const element = grid.current;
    if (!element) return;
    let columns = 1;
    const read = () => {
      const { top } = element.getBoundingClientRect();
      const shownHeight = rowHeight * element.currentCSSZoom;
      const first = Math.max(0, Math.floor(-top / shownHeight) - SPARE_ROWS);
      const end = Math.max(first, Math.ceil((window.innerHeight - top) / shownHeight)) + SPARE_ROWS;
      setRows((last) =>
        last.columns === columns && last.first === first && last.end === end
          ? last
          : { columns, first, end },
      );
    };
    const readColumns = () => {
      columns = getComputedStyle(element).gridTemplateColumns.split(" ").length;
      read();
    };
    readColumns();
    const sizes = new ResizeObserver(readColumns);
    sizes.observe(element);
    window.addEventListener("resize", read);
    // Of any box around the grid: scrolling doesn't bubble, but can be caught on its way down.
    document.addEventListener("scroll", read, { capture: true, passive: true });
    return () => {
      sizes.disconnect();
      window.removeEventListener("resize", read);
      document.removeEventListener("scroll", read, { capture: true });
    };
  }, [grid, rowHeight]);
  return rows;
}
