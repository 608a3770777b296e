import type { Logger } from "#logging";
import { AbstractDestroyable, type PayloadOf } from "#player/base";
import {
  PublicEmitter,
  type PublicEvent,
  type PublicEvents,
  type PublicListener,
} from "./public-events.ts";

const TAG = "kernel";

/** The half of a kernel that its callers listen to. */
export abstract class EmittingKernel extends AbstractDestroyable {
  protected readonly callers = new PublicEmitter();
  protected abstract readonly logger: Logger;

  on<Event extends PublicEvent>(event: Event, listener: PublicListener<Event>): this {
    this.logCall("on", event);
    this.callers.on(event, listener);
    return this;
  }

  once<Event extends PublicEvent>(event: Event, listener: PublicListener<Event>): this {
    this.logCall("once", event);
    this.callers.once(event, listener);
    return this;
  }

  off<Event extends PublicEvent>(event: Event, listener: PublicListener<Event>): this {
    this.logCall("off", event);
    this.callers.off(event, listener);
    return this;
  }

  removeAllListeners(event?: PublicEvent): this {
    this.logCall("removeAllListeners", event);
    this.callers.removeAllListeners(event);
    return this;
  }

  prependListener<Event extends PublicEvent>(event: Event, listener: PublicListener<Event>): this {
    this.callers.prependListener(event, listener);
    return this;
  }

  prependOnceListener<Event extends PublicEvent>(
    event: Event,
    listener: PublicListener<Event>,
  ): this {
    this.callers.prependOnceListener(event, listener);
    return this;
  }

  listeners(event: PublicEvent) {
    return this.callers.listeners(event);
  }

  listenerCount(event: PublicEvent): number {
    return this.callers.listenerCount(event);
  }

  emit<Event extends PublicEvent>(
    event: Event,
    ...payload: PayloadOf<PublicEvents[Event]>
  ): boolean {
    return this.callers.emit(event, ...payload);
  }

  protected logCall(name: string, ...values: unknown[]): void {
    this.logger.i(TAG, `call ${name}`, ...values);
  }
}
