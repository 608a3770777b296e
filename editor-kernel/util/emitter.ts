import EventEmitter from "eventemitter3";
import type { InternalEventPayloads } from "../vocabulary/events.ts";

/** The listener of each event in a table of payloads. */
export type Listeners<Payloads> = {
  [Event in keyof Payloads]: Payloads[Event] extends undefined
    ? () => void
    : (payload: Payloads[Event]) => void;
};

/** The emitter on which the parts of a player talk. The table gives each event its one payload. */
export class InternalEventEmitter<
  Payloads extends object = InternalEventPayloads,
> extends EventEmitter<Listeners<Payloads>> {}

type PlayerListeners = {
  [Event in keyof InternalEventPayloads]?: EventEmitter.EventListener<
    Listeners<InternalEventPayloads>,
    Event
  >;
};

/** Adds a listener for each event; calling the answer removes them all. */
export function listen(events: InternalEventEmitter, listeners: PlayerListeners): () => void {
  const change = <Event extends keyof PlayerListeners>(how: "on" | "off", event: Event) => {
    const listener: PlayerListeners[Event] = listeners[event];
    if (listener) events[how](event, listener);
  };
  let event: keyof PlayerListeners;
  for (event in listeners) change("on", event);
  return () => {
    for (event in listeners) change("off", event);
  };
}
