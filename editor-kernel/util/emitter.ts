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
