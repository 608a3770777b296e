/*
 * Turns a partial table of handlers into subscriptions on a player, with one function to undo
 * them.
 */
import {
  type PlayerEmitter,
  type PlayerEvent,
  type PlayerEventPayloads,
  PlayerEvents,
} from "../base/events.ts";

type PlayerListeners = {
  [Event in PlayerEvent]?: (payload: PlayerEventPayloads[Event]) => void;
};

/** Adds a listener for each event; calling the answer removes them all. */
export function listen(player: PlayerEmitter, listeners: PlayerListeners): () => void {
  const events = Object.values(PlayerEvents).filter((event) => listeners[event]);
  const change = <Event extends PlayerEvent>(how: "on" | "off", event: Event) => {
    // The handler is looked up again at removal, so the table must hold the same functions then as
    // it did at `on`.
    const listener: PlayerListeners[Event] = listeners[event];
    if (listener) player[how](event, listener);
  };
  for (const event of events) change("on", event);
  return () => {
    for (const event of events) change("off", event);
  };
}
