import type { MergedSegment, ValidSegment } from "./transcript.ts";

/**
 * The rows of the transcript panel: whole segments, gathered while they have no more than `wordCount`
 * words together.
 */
export function mergeSegments(transcript: ValidSegment[], wordCount: number): MergedSegment[] {
  const rows: ValidSegment[][] = [];
  let count = Number.POSITIVE_INFINITY;
  for (const segment of transcript) {
    count += segment.words.length;
    if (count <= wordCount) rows.at(-1)?.push(segment);
    else {
      rows.push([segment]);
      count = segment.words.length;
    }
  }
  return rows.map((segments) => {
    const words =
      segments.length === 1 ? segments[0].words : segments.flatMap(({ words }) => words);
    return {
      begin_time: segments[0].begin_time,
      end_time: segments[segments.length - 1].end_time,
      words,
      adjustedBegin: words[0]?.adjustedBegin ?? 0,
      adjustedEnd: words.at(-1)?.adjustedEnd ?? 0,
    };
  });
}
