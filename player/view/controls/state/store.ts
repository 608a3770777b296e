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
    const next = { ...this.current, ...change };
    const names = Object.keys(change);
    if (names.every((name) => Reflect.get(next, name) === Reflect.get(this.current, name))) return;
    this.current = next;
    for (const listener of this.listeners) listener();
  }
}

export function useStore<State extends object>(store: Store<State>): Readonly<State> {
  return useSyncExternalStore(store.subscribe, () => store.state);
}
