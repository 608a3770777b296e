const REPEAT_INTERVAL_MS = 100;

/** Tells a key that is held from one that is tapped. */
export class KeyPresses {
  private current = "";
  private isHeld = false;
  private lastRepeat = 0;

  /** Whether the key acts now: a held key does so ten times a second, however fast it repeats. */
  press(key: string, now: number): boolean {
    const repeats = this.current !== "";
    this.current = key;
    if (!repeats) return false;
    this.isHeld = true;
    if (now - this.lastRepeat <= REPEAT_INTERVAL_MS) return false;
    this.lastRepeat = now;
    return true;
  }

  /** Whether the key had been held. */
  release(): boolean {
    const wasHeld = this.isHeld;
    this.current = "";
    this.isHeld = false;
    return wasHeld;
  }
}
