import type { Destroyable } from "./destroyable.ts";
import { KEvents } from "./events.ts";
import { type HearingPart, hearingOrder } from "./hearing-order.ts";
import { ListenerLists } from "./listener-lists.ts";

type Listening<Events extends object> = Pick<EngineEmitter<Events>, "on">;

/**
 * The bus of one player kernel or worker. `Events` lists the payload of each event; an emitter that
 * knows more events serves wherever one with fewer is asked for. Events without a payload have
 * `undefined`.
 */
export class EngineEmitter<out Events extends object> {
  private readonly lists = new ListenerLists<Events>();
  private isClosed = false;

  /** Destroying the answer removes the listener. */
  on<Event extends keyof Events & string>(
    event: Event,
    listener: (payload: Events[Event]) => void,
  ): Destroyable {
    return this.as("kernel").on(event, listener);
  }

  /** Lets a part of the player listen at its place in the order. */
  as(part: HearingPart): Listening<Events> {
    const rank = hearingOrder.indexOf(part);
    return {
      on: (event, listener) => ({ destroy: this.lists.add(event, listener, { rank }) }),
    };
  }

  /** Like `on`, in front of the listeners that are there. */
  prependListener<Event extends keyof Events & string>(
    event: Event,
    listener: (payload: Events[Event]) => void,
  ): Destroyable {
    const rank = this.lists.rankInFront(event);
    return { destroy: this.lists.add(event, listener, { rank }) };
  }

  off<Event extends keyof Events & string>(
    event: Event,
    listener: (payload: Events[Event]) => void,
  ): void {
    this.lists.remove(event, listener);
  }

  removeAllListeners(event?: keyof Events & string): void {
    this.lists.removeAll(event);
  }

  /** All listeners go. Errors that come late have nobody to reach, and are dropped. */
  close(): void {
    this.isClosed = true;
    this.lists.removeAll();
  }

  /** Answers whether anybody listens. An error that nobody listens for is thrown. */
  emit<Event extends keyof Events & string>(event: Event, payload: Events[Event]): boolean {
    const isHeard = this.lists.tell(event, payload);
    if (!isHeard && event === KEvents.ERROR && !this.isClosed) throw payload;
    return isHeard;
  }

  listeners(event: keyof Events & string): ((payload: never) => void)[] {
    return this.lists.of(event).map(({ listener }) => listener);
  }

  listenerCount(event: keyof Events & string): number {
    return this.lists.of(event).length;
  }
}
