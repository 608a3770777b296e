import { memo, type RefObject, useCallback, useLayoutEffect, useState } from "react";
import { List, type ListImperativeAPI, type ListProps } from "react-virtualized";
import { useTranslation } from "#i18n";
import type { MergedSegment } from "../model/transcript.ts";
import { guessRowHeight } from "./row-height.ts";
import { SegmentRow } from "./segment-row.tsx";

interface VirtualRowsProps {
  rows: readonly MergedSegment[];
  /** In pixels. */
  width: number;
  height: number;
  ref: RefObject<ListImperativeAPI | null>;
  elementRef: RefObject<HTMLDivElement | null>;
  /** Framed, for who has just come here by the Tab key. */
  isFramed: boolean;
}

/**
 * Draws the rows that are in view, and two more above and below. A drawn row tells its height; the others
 * keep the one they had, so that neither an edit nor another width moves the text.
 */
export const VirtualRows = memo(function VirtualRows({
  rows,
  width,
  height,
  ref,
  elementRef,
  isFramed,
}: VirtualRowsProps) {
  const { t } = useTranslation();
  /** By the row's begin in the film; guessed until the row is drawn. */
  const [heights] = useState(() => new Map<number, number>());

  const rowHeight = useCallback(
    ({ index }: { index: number }) => {
      const row = rows[index];
      const height = heights.get(row.begin_time) ?? guessRowHeight(row, width);
      heights.set(row.begin_time, height);
      return height;
    },
    [rows, heights, width],
  );
  /** Asked for all heights at once: from guesses of its own the list may scroll to its end. */
  const recompute = useCallback(
    (from: number) => {
      ref.current?.recomputeRowHeights(from);
      ref.current?.measureAllRows();
    },
    [ref],
  );
  // biome-ignore lint/correctness/useExhaustiveDependencies: the list can't see that heights have changed
  useLayoutEffect(() => recompute(0), [recompute, rowHeight]);

  const rowRenderer: ListProps["rowRenderer"] = useCallback(
    ({ index, key, style }) => (
      <SegmentRow
        key={key}
        style={{ ...style, height: "auto" }}
        segment={rows[index]}
        rowIndex={index}
        onMeasure={(measured) => {
          const difference = measured - rowHeight({ index });
          if (difference === 0) return;
          heights.set(rows[index].begin_time, measured);
          recompute(index);
          // What is in view stays where it is when a row above it turns out higher or lower.
          const list = elementRef.current;
          if (list && Number(style.top) < list.scrollTop)
            queueMicrotask(() => {
              list.scrollTop += difference;
            });
        }}
      />
    ),
    [rows, heights, rowHeight, recompute, elementRef],
  );

  return (
    <List
      ref={ref}
      elementRef={elementRef}
      aria-label={t("Transcript")}
      width={width}
      height={height}
      rowCount={rows.length}
      rowHeight={rowHeight}
      rowRenderer={rowRenderer}
      overscanRowCount={2}
      className={isFramed ? "rounded-sm outline-offset-[-2px]" : "outline-none"}
    />
  );
});
