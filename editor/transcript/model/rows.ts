import { lazily } from "../../model/lazily.ts";
import type { MergedSegment, ValidSegment } from "./transcript.ts";

/**
 * The rows of the transcript panel: whole segments, gathered while they have no more than `wordCount`
 * words together.
 */
export function mergeSegments(
  transcript: readonly ValidSegment[],
  wordCount: number,
): MergedSegment[] {
  const rows: ValidSegment[][] = [];
  let count = Number.POSITIVE_INFINITY;
  for (const segment of transcript) {
    count += segment.wordCount;
    if (count <= wordCount) rows.at(-1)?.push(segment);
    else {
      rows.push([segment]);
      count = segment.wordCount;
    }
  }
  return rows.map((segments) => {
    const first = segments[0];
    const last = segments[segments.length - 1];
    if (first === last) return first;
    const words = lazily(() => segments.flatMap((segment) => segment.words));
    return {
      begin_time: first.begin_time,
      end_time: last.end_time,
      adjustedBegin: first.adjustedBegin,
      adjustedEnd: last.adjustedEnd,
      wordCount: segments.reduce((sum, segment) => sum + segment.wordCount, 0),
      get words() {
        return words();
      },
    };
  });
}
