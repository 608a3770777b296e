const REPEAT_INTERVAL_MS = 100;

/** Tells a key that is held from one that is tapped. */
export class KeyPresses {
  /** Keys that went down here and haven't come up. */
  private readonly down = new Set<string>();
  /** No key has come up since one went down. */
  private isPressed = false;
  private isHeld = false;
  private lastRepeat = 0;

  /** Whether the key acts now: a held key does so ten times a second, however fast it repeats. */
  press(key: string, now: number): boolean {
    const repeats = this.isPressed;
    this.down.add(key);
    this.isPressed = true;
    if (!repeats) return false;
    this.isHeld = true;
    if (now - this.lastRepeat <= REPEAT_INTERVAL_MS) return false;
    this.lastRepeat = now;
    return true;
  }

  /** Nothing for a key that went down elsewhere. */
  release(key: string): "held" | "tapped" | undefined {
    const press = this.isHeld ? "held" : "tapped";
    this.isPressed = false;
    this.isHeld = false;
    return this.down.delete(key) ? press : undefined;
  }

  /** Keys come up where nobody hears it. */
  forget(): void {
    this.down.clear();
    this.isPressed = false;
    this.isHeld = false;
  }
}
