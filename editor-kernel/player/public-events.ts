import type EventEmitter from "eventemitter3";
import type { Listeners } from "../util/emitter.ts";
import type { KEventPayloads } from "../vocabulary/events.ts";

type Events = Listeners<KEventPayloads>;

export type KEventName = keyof KEventPayloads;
export type KEventListener<Event extends KEventName> = EventEmitter.EventListener<Events, Event>;
/** The payload of an event, or nothing. */
export type KEventArguments<Event extends KEventName> = EventEmitter.EventArgs<Events, Event>;

/** Tells the page of an event. */
export type TellPage = <Event extends KEventName>(
  event: Event,
  ...payload: KEventArguments<Event>
) => void;
