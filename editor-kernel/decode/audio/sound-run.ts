import type { AssetDecodeTimespanWrapper } from "../../engine/timelines.ts";
import { sourceTime } from "../../media/place-element.ts";
import { isNumberEqual } from "../../util/numbers.ts";
import type { MediaPlaySegment } from "../../util/ranges.ts";

/** What one asset takes of a run. Timeline seconds. */
export interface SoundSpan {
  refId: string;
  start: number;
  end: number;
}

/** Spans that play one source on as if it had never been cut. */
export interface SoundRun {
  sourceUri: string;
  /** Without a gap, in the order in which they are heard. */
  spans: SoundSpan[];
  /** The whole run. */
  segment: MediaPlaySegment;
  /** Timeline seconds. */
  start: number;
  end: number;
}

/** Joins the spans of a track that play their source on. */
export function joinSpans(spans: AssetDecodeTimespanWrapper[]): SoundRun[] {
  const runs: SoundRun[] = [];
  for (const span of spans.toSorted((a, b) => a.playRange.start - b.playRange.start)) {
    const { assetPath: sourceUri, referenceId: refId, playRange } = span;
    const part = { refId, ...playRange };
    const segment = span.toPlaySegment(1);
    const last = runs.at(-1);
    if (
      last?.sourceUri === sourceUri &&
      isNumberEqual(last.end, part.start) &&
      isInStep(last.segment, segment)
    ) {
      last.spans.push(part);
      last.end = part.end;
      last.segment.duration = part.end - last.start;
    } else {
      runs.push({ sourceUri, spans: [part], segment, ...playRange });
    }
  }
  return runs;
}

/** Whether both play every second of their source at the same time. */
export function isInStep(a: MediaPlaySegment, b: MediaPlaySegment): boolean {
  return isNumberEqual(a.speed, b.speed) && isNumberEqual(sourceTime(a, b.start), b.clippedStart);
}
