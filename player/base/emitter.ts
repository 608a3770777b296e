import { EventEmitter } from "events";
import type { Destroyable } from "./destroyable.ts";
import { KEvents } from "./events.ts";

/**
 * The bus of one player kernel or worker. `Events` lists the payload of each event; an emitter that
 * knows more events serves wherever one with fewer is asked for. Events without a payload have
 * `undefined`.
 */
export class EngineEmitter<out Events extends object> {
  private readonly bus = new EventEmitter().setMaxListeners(0);
  private isClosed = false;

  /** Destroying the answer removes the listener. */
  on<Event extends keyof Events & string>(
    event: Event,
    listener: (payload: Events[Event]) => void,
  ): Destroyable {
    this.bus.on(event, listener);
    return once(() => this.bus.off(event, listener));
  }

  /** Like `on`, in front of the listeners that are there. */
  prependListener<Event extends keyof Events & string>(
    event: Event,
    listener: (payload: Events[Event]) => void,
  ): Destroyable {
    this.bus.prependListener(event, listener);
    return once(() => this.bus.off(event, listener));
  }

  off<Event extends keyof Events & string>(
    event: Event,
    listener: (payload: Events[Event]) => void,
  ): void {
    this.bus.off(event, listener);
  }

  removeAllListeners(event?: keyof Events & string): void {
    if (event === undefined) this.bus.removeAllListeners();
    else this.bus.removeAllListeners(event);
  }

  /** All listeners go. Errors that come late have nobody to reach, and are dropped. */
  close(): void {
    this.isClosed = true;
    this.bus.removeAllListeners();
  }

  /** Answers whether anybody listens. An error that nobody listens for is thrown. */
  emit<Event extends keyof Events & string>(event: Event, payload: Events[Event]): boolean {
    if (event === KEvents.ERROR && this.bus.listenerCount(event) === 0) {
      if (this.isClosed) return false;
      throw payload;
    }
    return this.bus.emit(event, payload);
  }

  listeners(event: keyof Events & string) {
    return this.bus.listeners(event);
  }

  listenerCount(event: keyof Events & string): number {
    return this.bus.listenerCount(event);
  }
}

/** The bus removes one listener a call, so a second `destroy` must not reach somebody else's. */
function once(remove: () => void): Destroyable {
  let added = true;
  return {
    destroy() {
      if (added) remove();
      added = false;
    },
  };
}
