/** How many decoded pictures may wait, at most. */
const STEPS = [16, 24, 32];
/** That many waitings in that time are too many. */
const WAITINGS = 3;
const PERIOD_MS = 15_000;

/** Lets more pictures wait for the renderer when it has run out of them again and again. */
export class FrameBufLadder {
  private level = 0;
  private times: number[] = [];

  get maxFrameBufLen(): number {
    return STEPS[this.level];
  }

  onWaiting(): void {
    const now = performance.now();
    this.times = [...this.times, now].slice(-WAITINGS);
    const isOften = this.times.length === WAITINGS && now - this.times[0] < PERIOD_MS;
    if (isOften && this.level < STEPS.length - 1) this.level++;
  }
}
