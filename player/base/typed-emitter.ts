import { ListenerLists, type ListenerManner } from "./listener-lists.ts";

/** Events without a payload have `undefined`, which may be left out. */
export type PayloadOf<Value> = undefined extends Value ? [payload?: Value] : [payload: Value];

/**
 * What callers of the player listen to: an ordinary emitter, but for an error that nobody listens
 * for, which is dropped. `Events` lists the payload of each event.
 */
export class TypedEmitter<Events extends object> {
  private readonly lists = new ListenerLists<Events>();

  /** Warns of more than `maxListeners` to one event, unless that is 0. */
  constructor(private readonly maxListeners = 0) {}

  on<Event extends keyof Events & string>(
    event: Event,
    listener: (payload: Events[Event]) => void,
  ): this {
    return this.subscribe(event, listener);
  }

  once<Event extends keyof Events & string>(
    event: Event,
    listener: (payload: Events[Event]) => void,
  ): this {
    return this.subscribe(event, listener, { once: true });
  }

  prependListener<Event extends keyof Events & string>(
    event: Event,
    listener: (payload: Events[Event]) => void,
  ): this {
    return this.subscribe(event, listener, { rank: this.lists.rankInFront(event) });
  }

  prependOnceListener<Event extends keyof Events & string>(
    event: Event,
    listener: (payload: Events[Event]) => void,
  ): this {
    return this.subscribe(event, listener, { once: true, rank: this.lists.rankInFront(event) });
  }

  off<Event extends keyof Events & string>(
    event: Event,
    listener: (payload: Events[Event]) => void,
  ): this {
    this.lists.remove(event, listener);
    return this;
  }

  removeAllListeners(event?: keyof Events & string): this {
    this.lists.removeAll(event);
    return this;
  }

  listeners(event: keyof Events & string) {
    return this.lists.of(event).map(({ listener }) => listener);
  }

  listenerCount(event: keyof Events & string): number {
    return this.lists.of(event).length;
  }

  /** Answers whether anybody listens. */
  emit<Event extends keyof Events & string>(
    event: Event,
    ...payload: PayloadOf<Events[Event]>
  ): boolean {
    return this.lists.tell(event, ...payload);
  }

  private subscribe<Event extends keyof Events & string>(
    event: Event,
    listener: (payload: Events[Event]) => void,
    how?: ListenerManner,
  ): this {
    this.lists.add(event, listener, how);
    const count = this.listenerCount(event);
    if (count === this.maxListeners + 1 && this.maxListeners > 0)
      console.warn(`${count} listen to "${event}": are some never removed?`);
    return this;
  }
}
