/** Buffered seconds. */
export interface TimeRange {
  start: number;
  end: number;
}

/** What is buffered, in seconds and in order; nothing when there are no ranges to ask for. */
export function rangesOf(buffered: TimeRanges | undefined): TimeRange[] {
  return Array.from({ length: buffered?.length ?? 0 }, (_, index) => ({
    start: buffered?.start(index) ?? 0,
    end: buffered?.end(index) ?? 0,
  }));
}
