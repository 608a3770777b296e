/** Figures of a benchmark beside their aims. */
export class Aims {
  private readonly lines: string[] = [];
  private isReached = true;

  /** Between the figures that follow and those before. */
  heading(text: string): void {
    this.lines.push("", `  ${text}`);
  }

  atMost(aim: number, figure: number, what: string): void {
    this.add("≤", figure <= aim, aim, figure, what);
  }

  atLeast(aim: number, figure: number, what: string): void {
    this.add("≥", figure >= aim, aim, figure, what);
  }

  /** Prints one table, in which a "!" marks what misses its aim, and answers whether nothing does. */
  print(): boolean {
    console.log(["\n    figure       aim", ...this.lines].join("\n"));
    return this.isReached;
  }

  private add(sign: string, isGood: boolean, aim: number, figure: number, what: string): void {
    this.isReached &&= isGood;
    const shown = figure.toFixed(1).padStart(9);
    this.lines.push(`${isGood ? " " : "!"}${shown}  ${sign}${String(aim).padStart(7)}  ${what}`);
  }
}

export function median(figures: readonly number[]): number {
  return figures.toSorted((a, b) => a - b)[Math.floor(figures.length / 2)] ?? Number.NaN;
}
