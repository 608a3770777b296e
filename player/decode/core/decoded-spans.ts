/** Seconds of the timeline; without an end while it goes on. */
interface Span {
  start: number;
  end?: number;
}

/** The times whose pictures are decoded here, in a film whose codec may change on its way. */
export class DecodedSpans {
  private spans: Span[] = [];
  private isOurs = false;

  has(sec: number): boolean {
    return this.spans.some(
      ({ start, end = Number.POSITIVE_INFINITY }) => start <= sec && sec < end,
    );
  }

  /** From that time on they are, or are not. What was said of later pictures counts no more. */
  change(isOurs: boolean, sec: number): void {
    this.isOurs = isOurs;
    this.spans = this.spans.filter(({ start }) => start < sec);
    const last = this.spans.at(-1);
    if (last && (last.end ?? Number.POSITIVE_INFINITY) >= sec) last.end = isOurs ? undefined : sec;
    else if (isOurs) this.spans.push({ start: sec });
  }

  /** Media come anew, and go on as they were last. */
  reset(): void {
    this.spans = this.isOurs ? [{ start: 0 }] : [];
  }
}
