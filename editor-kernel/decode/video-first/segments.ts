interface PlayedSpan {
  refId: string;
  /** Timeline seconds. */
  start: number;
  end: number;
}

/** The timeline cut at every start and end of a span, so that each segment shows the same spans throughout. */
export class Segments {
  /** Where segments begin and end; segment i runs from point i to the next. */
  readonly points: readonly number[];
  private readonly spans: readonly ReadonlySet<string>[];

  constructor(spans: PlayedSpan[] = []) {
    const points = new Set([0, ...spans.flatMap(({ start, end }) => [start, end])]);
    this.points = [...points].sort((a, b) => a - b);
    this.spans = this.points.slice(1).map((end, index) => {
      const start = this.points[index] ?? 0;
      const covering = spans.filter((span) => span.start <= start && end <= span.end);
      return new Set(covering.map(({ refId }) => refId));
    });
  }

  /** The segment of a time; one past the last segment from the last point on. */
  indexAt(time: number): number {
    return this.points.slice(1).filter((point) => point <= time).length;
  }

  /** Ids of the spans that are seen in a segment. */
  spansOf(index: number): ReadonlySet<string> {
    return this.spans[index] ?? new Set();
  }
}
