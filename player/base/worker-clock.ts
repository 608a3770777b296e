/** The page's two clocks, read in the same moment, in ms. */
export interface ClockSync {
  dateTime: number;
  perfTime: number;
}

/** Expresses this thread's performance clock on the page's, in ms. */
export class WorkerClock {
  private offset = 0;

  /** `page` was read just before it was posted: the wall clock tells how long it was under way. */
  init(page: ClockSync): void {
    const transit = Date.now() - page.dateTime;
    this.offset = page.perfTime - performance.now() + transit;
  }

  workerToMain(time: number): number {
    return time + this.offset;
  }
}
