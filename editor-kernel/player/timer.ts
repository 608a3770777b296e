/**
 * Calls back on a grid of equal intervals. Calls never overlap: a late one is followed at once by those
 * it held up, until the grid is caught up with.
 */
export class Timer {
  /** Tells the running grid from one that was stopped. */
  private run: object | undefined;
  private next: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly callback: () => Promise<void>,
    /** Milliseconds. */
    private readonly interval: number,
  ) {}

  start(): void {
    this.stop();
    const run = {};
    this.run = run;
    void this.beat(run, performance.now());
  }

  stop(): void {
    this.run = undefined;
    clearTimeout(this.next);
  }

  private async beat(run: object, slot: number): Promise<void> {
    await this.callback();
    if (this.run !== run) return;
    const nextSlot = slot + this.interval;
    const delay = Math.max(0, nextSlot - performance.now());
    this.next = setTimeout(() => this.beat(run, nextSlot), delay);
  }
}
