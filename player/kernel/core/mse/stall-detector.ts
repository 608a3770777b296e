const CHECK_PERIOD_MS = 100;
/** A picture at 60 a second. */
const MOVED_SEC = 0.017;

/** Some web views of Android stall without a word: "waiting" and "playing" come from here then. */
export class StallDetector {
  private lastTime: number | undefined;
  private lastCheck = 0;
  private isStalled = false;
  /** The playhead has moved once. */
  private isArmed = false;

  constructor(private readonly element: HTMLMediaElement) {}

  check(): void {
    const { paused, seeking, ended, currentTime } = this.element;
    const now = performance.now();
    if (paused || seeking || ended || now - this.lastCheck < CHECK_PERIOD_MS) return;
    this.lastCheck = now;
    const { lastTime } = this;
    this.lastTime = currentTime;
    if (!this.isArmed) {
      this.isArmed = lastTime !== undefined && Math.abs(currentTime - lastTime) > MOVED_SEC;
      return;
    }
    const isStalled = currentTime === lastTime;
    if (isStalled === this.isStalled) return;
    this.isStalled = isStalled;
    const name = isStalled ? "waiting" : "playing";
    this.element.dispatchEvent(new CustomEvent(name, { bubbles: true, cancelable: true }));
  }

  /** For a new stream. */
  reset(): void {
    this.lastTime = undefined;
    this.isArmed = false;
  }
}
