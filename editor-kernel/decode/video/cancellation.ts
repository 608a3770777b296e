/** Tells the waits of one fetch that its deadline has passed. */
export class CancellationToken {
  private isCancelled = false;
  private readonly callbacks = new Set<() => void>();

  get cancelled(): boolean {
    return this.isCancelled;
  }

  cancel(): void {
    this.isCancelled = true;
    for (const callback of this.callbacks) callback();
  }

  /** Gives a function that removes the callback again. */
  onCancel(callback: () => void): () => void {
    this.callbacks.add(callback);
    return () => this.removeCallback(callback);
  }

  removeCallback(callback: () => void): void {
    this.callbacks.delete(callback);
  }

  clear(): void {
    this.callbacks.clear();
  }
}
