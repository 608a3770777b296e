/** Callbacks for one kind of change, called in the order that they were added. */
export class CallbackList<Value = undefined> {
  private callbacks: ((value: Value) => void)[] = [];

  /** The same function may be added twice. */
  add(callback: (value: Value) => void): void {
    this.callbacks.push(callback);
  }

  /** Removes its first occurrence. */
  remove(callback: (value: Value) => void): void {
    const index = this.callbacks.indexOf(callback);
    if (index >= 0) this.callbacks.splice(index, 1);
  }

  call(value: Value): void {
    // A callback may remove itself.
    for (const callback of this.callbacks.slice()) callback(value);
  }

  destroy(): void {
    this.callbacks = [];
  }
}
