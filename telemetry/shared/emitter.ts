/** Listeners by the name of their event. */
export class LoggerEmitter<Values extends unknown[]> {
  readonly #listeners = new Map<string, ((...values: Values) => void)[]>();

  on(name: string, listener: (...values: Values) => void): void {
    if (typeof listener !== "function") return;
    this.#listeners.set(name, [...(this.#listeners.get(name) ?? []), listener]);
  }

  /** Without a listener, all of the name go. */
  off(name: string, listener?: (...values: Values) => void): void {
    if (!listener) {
      this.#listeners.delete(name);
      return;
    }
    const listeners = this.#listeners.get(name) ?? [];
    const at = listeners.indexOf(listener);
    this.#listeners.set(
      name,
      listeners.filter((_, index) => index !== at),
    );
  }

  emit(name: string, ...values: Values): void {
    for (const listener of this.#listeners.get(name) ?? []) listener(...values);
  }
}
