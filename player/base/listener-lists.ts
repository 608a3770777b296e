export interface ListenerManner {
  /** Goes with the first event. */
  once?: boolean;
  /** The lower, the earlier. */
  rank?: number;
}

interface Entry<Payload> extends Required<ListenerManner> {
  /** Events without a payload have `undefined`, which may be left out. */
  listener(payload?: Payload): void;
}

/**
 * Who listens to which event, in the order of their ranks, and within a rank in that of coming. A list
 * is replaced, never changed: an event reaches all who listened when it was raised.
 */
export class ListenerLists<Events extends object> {
  private lists: { [Event in keyof Events]?: readonly Entry<Events[Event]>[] } = {};

  /** Answers what removes this very listener. */
  add<Event extends keyof Events>(
    event: Event,
    listener: (payload: Events[Event]) => void,
    { once = false, rank = 0 }: ListenerManner = {},
  ): () => void {
    const entry = { listener, once, rank };
    const list = this.of(event);
    const next = list.findIndex((other) => other.rank > rank);
    this.lists[event] = list.toSpliced(next < 0 ? list.length : next, 0, entry);
    return () => this.drop(event, entry);
  }

  /** The rank of a listener that hears the event before all who listen now. */
  rankInFront(event: keyof Events): number {
    return (this.of(event)[0]?.rank ?? 0) - 1;
  }

  /** Of a listener that was added several times, the last goes. */
  remove<Event extends keyof Events>(
    event: Event,
    listener: (payload: Events[Event]) => void,
  ): void {
    const entry = this.of(event).findLast((other) => other.listener === listener);
    if (entry) this.drop(event, entry);
  }

  removeAll(event?: keyof Events): void {
    if (event === undefined) this.lists = {};
    else delete this.lists[event];
  }

  of<Event extends keyof Events>(event: Event): readonly Entry<Events[Event]>[] {
    return this.lists[event] ?? [];
  }

  /** Answers whether anybody listens. */
  tell<Event extends keyof Events>(event: Event, payload?: Events[Event]): boolean {
    const list = this.of(event);
    for (const entry of list) {
      // A listener before may have raised the event again.
      if (entry.once && !this.drop(event, entry)) continue;
      const { listener } = entry;
      listener(payload);
    }
    return list.length > 0;
  }

  private drop<Event extends keyof Events>(event: Event, entry: Entry<Events[Event]>): boolean {
    const list = this.of(event);
    this.lists[event] = list.filter((other) => other !== entry);
    return list.includes(entry);
  }
}
