import type EventEmitter from "eventemitter3";
import type { Listeners } from "../util/emitter.ts";
import type { KEventPayloads } from "../vocabulary/events.ts";

export type KEventName = keyof KEventPayloads;

/** Tells the page of an event. */
export type TellPage = <Event extends KEventName>(
  event: Event,
  ...payload: EventEmitter.EventArgs<Listeners<KEventPayloads>, Event>
) => void;
