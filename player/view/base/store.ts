import { useSyncExternalStore } from "react";

/**
 * State outside of components: it hears the player from the moment it is made, whereas a component
 * only listens once it is drawn.
 */
export class Store<State extends object> {
  private readonly listeners = new Set<() => void>();

  constructor(private current: State) {}

  get state(): Readonly<State> {
    return this.current;
  }

  /** Can be passed on as it is. */
  readonly subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  };

  update(change: Partial<State>): void {
    if (!this.isNews(change)) return;
    this.current = { ...this.current, ...change };
    for (const listener of this.listeners) listener();
  }

  protected isNews(change: Partial<State>): boolean {
    return Object.entries(change).some(
      ([name, value]) => !Object.is(value, Reflect.get(this.current, name)),
    );
  }
}

export function useStore<State extends object>(store: Store<State>): Readonly<State> {
  return useSyncExternalStore(store.subscribe, () => store.state);
}
