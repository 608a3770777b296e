import type { Stretch } from "../speech/sound.ts";
import type { RatedMoment } from "./rate-moments.ts";

/** Moments that follow one another in the film, with nothing left out between them. */
export type Span = readonly RatedMoment[];

/** In seconds. */
export interface LengthRange {
  min: number;
  max: number;
}

export type IsLeftOut = (moment: RatedMoment) => boolean;

export const stretchOf = (span: Span): Stretch => ({
  start: span[0]?.start ?? 0,
  end: span.at(-1)?.end ?? 0,
});

export function lengthOf(span: Span): number {
  const { start, end } = stretchOf(span);
  return end - start;
}

/**
 * All spans of a length. Where too much is left out for it, the longest ones there are; where each
 * moment is longer already, the shortest. They begin and end with a sentence unless that is too long.
 */
export function findSpans(moments: Span, isLeftOut: IsLeftOut, { min, max }: LengthRange): Span[] {
  const runs = splitIntoRuns(moments, isLeftOut);
  const least = Math.min(min, Math.max(0, ...runs.map(lengthOf)));
  const most = Math.max(max, Math.min(...runs.flat().map((moment) => lengthOf([moment]))));
  const spans = runs.flatMap((run) =>
    run.flatMap((_, first) => {
      const spans: Span[] = [];
      for (let end = first + 1; end <= run.length; end++) {
        const span = run.slice(first, end);
        const length = lengthOf(span);
        if (length > most) break;
        if (length >= least) spans.push(span);
      }
      return spans;
    }),
  );
  const goOn = new Set(moments.filter((_, index) => moments[index - 1]?.isUnfinished));
  const isWhole = (span: Span) => !span.at(-1)?.isUnfinished && !(span[0] && goOn.has(span[0]));
  const inWhole = new Set(spans.filter(isWhole).flat());
  return spans.filter((span) => isWhole(span) || !span.some((moment) => inWhole.has(moment)));
}

/** Cuts the film where moments are left out. */
function splitIntoRuns(moments: Span, isLeftOut: IsLeftOut): Span[] {
  const runs: RatedMoment[][] = [[]];
  for (const moment of moments) {
    if (isLeftOut(moment)) runs.push([]);
    else runs.at(-1)?.push(moment);
  }
  return runs.filter((run) => run.length > 0);
}

/** The mean rating: of two spans with the same best moments, the one with less around them wins. */
export function worthOf(span: Span): number {
  const rated = span.reduce((sum, { start, end, rating }) => sum + rating * (end - start), 0);
  return rated / lengthOf(span);
}

/** The best first. */
export const byWorth = (spans: readonly Span[], worthIn: (span: Span) => number): Span[] =>
  spans
    .map((span) => ({ span, worth: worthIn(span) }))
    .sort((a, b) => b.worth - a.worth)
    .map(({ span }) => span);
