import { memo, type Ref, type RefObject, useCallback, useLayoutEffect, useMemo } from "react";
import { CellMeasurer, List, type ListImperativeAPI, type ListProps } from "react-virtualized";
import { useTranslation } from "#i18n";
import type { MergedSegment } from "../model/transcript.ts";
import { RowHeights } from "./row-heights.ts";
import { SegmentRow } from "./segment-row.tsx";

interface VirtualRowsProps {
  rows: readonly MergedSegment[];
  /** In pixels. */
  width: number;
  height: number;
  ref: RefObject<ListImperativeAPI | null>;
  elementRef: Ref<HTMLDivElement>;
}

/** Draws the rows that are in view, and two more above and below. */
export const VirtualRows = memo(function VirtualRows({
  rows,
  width,
  height,
  ref,
  elementRef,
}: VirtualRowsProps) {
  const { t } = useTranslation();
  // biome-ignore lint/correctness/useExhaustiveDependencies: another width gives other heights
  const knownHeights = useMemo(() => new Map<number, number>(), [width]);
  const heights = useMemo(
    () => new RowHeights(rows, width, knownHeights),
    [rows, width, knownHeights],
  );
  // biome-ignore lint/correctness/useExhaustiveDependencies: the list can't see that they have changed
  useLayoutEffect(() => ref.current?.recomputeRowHeights(), [ref, heights]);

  const rowHeight = useCallback(
    ({ index }: { index: number }) => heights.getHeight(index),
    [heights],
  );
  const rowRenderer: ListProps["rowRenderer"] = useCallback(
    ({ index, key, parent, style }) => (
      <CellMeasurer key={key} cache={heights} rowIndex={index} parent={parent}>
        {({ measure, registerChild }) => (
          <SegmentRow
            ref={registerChild}
            style={style}
            segment={rows[index]}
            rowIndex={index}
            onResize={measure}
          />
        )}
      </CellMeasurer>
    ),
    [rows, heights],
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
      deferredMeasurementCache={heights}
      rowRenderer={rowRenderer}
      overscanRowCount={2}
      className="outline-none focus-visible:ring-1 focus-visible:ring-neutral-6 focus-visible:ring-inset"
    />
  );
});
