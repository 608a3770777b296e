type Listener<Value> = (value: Value) => unknown;

/** Announces values. A listener that answers false is not called again. */
export class Broadcaster<Value> {
  #listeners: Listener<Value>[] = [];

  /** Whether anybody listens, for values that are dear to make. */
  get isHeard(): boolean {
    return this.#listeners.length > 0;
  }

  /** Answers a function that removes the listener. */
  on(listener: Listener<Value>): () => void {
    this.#listeners = [...this.#listeners, listener];
    return () => this.off(listener);
  }

  off(listener: Listener<Value>): void {
    const at = this.#listeners.indexOf(listener);
    this.#listeners = this.#listeners.filter((_, index) => index !== at);
  }

  once(listener: Listener<Value>): () => void {
    const remove = this.on((value) => {
      remove();
      listener(value);
    });
    return remove;
  }

  emit(value: Value): void {
    for (const listener of this.#listeners) if (listener(value) === false) this.off(listener);
  }
}
