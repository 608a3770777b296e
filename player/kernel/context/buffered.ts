import type { TimeRange } from "../core/mse/mse-manager.ts";

/** What is buffered, in seconds and in order; nothing when there are no ranges to ask for. */
export function rangesOf(buffered: TimeRanges | undefined): TimeRange[] {
  return Array.from({ length: buffered?.length ?? 0 }, (_, index) => ({
    start: buffered?.start(index) ?? 0,
    end: buffered?.end(index) ?? 0,
  }));
}

/** The range that a time lies in; the end no longer belongs to it. */
export function rangeAt(ranges: readonly TimeRange[], sec: number): TimeRange | undefined {
  return ranges.find(({ start, end }) => sec >= start && sec < end);
}

export function rangeAfter(ranges: readonly TimeRange[], sec: number): TimeRange | undefined {
  return ranges.find(({ start }) => start > sec);
}
