import { EventEmitter } from "events";
import { KEvents } from "./events.ts";

/** Events without a payload have `undefined`, which may be left out. */
export type PayloadOf<Value> = undefined extends Value ? [payload?: Value] : [payload: Value];

/**
 * What callers of the player listen to: an ordinary emitter, but for an error that nobody listens
 * for, which is dropped. `Events` lists the payload of each event.
 */
export class TypedEmitter<Events extends object> {
  private readonly emitter = new EventEmitter();

  /** Warns of more than `maxListeners` to one event, unless that is 0. */
  constructor(maxListeners = 0) {
    this.emitter.setMaxListeners(maxListeners);
  }

  on<Event extends keyof Events & string>(
    event: Event,
    listener: (payload: Events[Event]) => void,
  ): this {
    this.emitter.on(event, listener);
    return this;
  }

  once<Event extends keyof Events & string>(
    event: Event,
    listener: (payload: Events[Event]) => void,
  ): this {
    this.emitter.once(event, listener);
    return this;
  }

  prependListener<Event extends keyof Events & string>(
    event: Event,
    listener: (payload: Events[Event]) => void,
  ): this {
    this.emitter.prependListener(event, listener);
    return this;
  }

  prependOnceListener<Event extends keyof Events & string>(
    event: Event,
    listener: (payload: Events[Event]) => void,
  ): this {
    this.emitter.prependOnceListener(event, listener);
    return this;
  }

  off<Event extends keyof Events & string>(
    event: Event,
    listener: (payload: Events[Event]) => void,
  ): this {
    this.emitter.off(event, listener);
    return this;
  }

  removeAllListeners(event?: keyof Events & string): this {
    if (event === undefined) this.emitter.removeAllListeners();
    else this.emitter.removeAllListeners(event);
    return this;
  }

  listeners(event: keyof Events & string) {
    return this.emitter.listeners(event);
  }

  listenerCount(event: keyof Events & string): number {
    return this.emitter.listenerCount(event);
  }

  /** Answers whether anybody listens. */
  emit<Event extends keyof Events & string>(
    event: Event,
    ...payload: PayloadOf<Events[Event]>
  ): boolean {
    if (event === KEvents.ERROR && this.listenerCount(event) === 0) return false;
    return this.emitter.emit(event, ...payload);
  }
}
